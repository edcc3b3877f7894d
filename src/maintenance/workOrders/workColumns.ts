/*
 * Builds report columns, each a title with a function from a row to its text. The code columns ask
 * of a row just that it carries a `task`, as the rows from `fetchForTasks` do.
 */
import { currency } from '../../core/formats'
import type { ReportColumn } from '../../widgets/reportColumn'
import { type Amount } from './amounts'
import { codeText, maintenanceCodeText, type WorkTask } from './workTask'

type OfTask = ReportColumn<{ task: WorkTask }>

/** Columns that several tables of a work order's report have. */
export const maintenanceCode: OfTask = { title: 'Maintenance Code', text: ({ task }) => maintenanceCodeText(task) }
export const failureCode: OfTask = { title: 'Failure Code', text: ({ task }) => codeText(task.failureCode) }
export const workAccomplishedCode: OfTask = {
  title: 'Work Accomplished Code',
  text: ({ task }) => codeText(task.workAccomplishedCode),
}

/**
 * The caller says how to get the amount, so a column can show a stored figure as well as a
 * calculated one.
 */
export const amountColumn = <Row>(title: string, amount: (row: Row) => Amount): ReportColumn<Row> => ({
  title,
  text: (row) => currency(amount(row)),
  isFigure: true,
})
