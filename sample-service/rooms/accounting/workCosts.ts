import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo, type Sources } from '../../definitions/kind.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { hourlyRate } from './figures.ts'

/** For what is too small to be counted: rags, grease, cleaner. */
const suppliesShare = 0.03

export const sum = (rows: Row[], field: string) => inCents(rows.reduce((total, row) => total + Number(row[field]), 0))

/** The work order of a task. */
export const orderOf = ({ find }: Sources, taskId: unknown) =>
  find('WorkOrder', find('WorkRequest', find('Task', taskId)?.workRequestId)?.workOrderId)

export const nameOf = ({ find }: Sources, kind: string, id: unknown, field: string) => find(kind, id)?.[field]
const dispositionOf = (records: Sources, row?: Row) =>
  nameOf(records, 'Disposition', row?.dispositionId, 'dispositionName')
/** Whether the work is over, and how far it has come. */
export const stateOf = (records: Sources, row?: Row) => {
  const statusId = nameOf(records, 'Disposition', row?.dispositionId, 'statusId')
  return { status: nameOf(records, 'Status', statusId, 'name'), disposition: dispositionOf(records, row) }
}

/** What each finished stretch of work on a task has cost. */
export const laborWithCost = ({ all, find }: Sources) =>
  all('TimeSegment')
    .filter(({ taskId, endTime }) => taskId && endTime)
    .map(({ timeSegmentId, timeManagerId, taskId, startTime, endTime, duration }) => {
      const person = find('Person', find('TimeManager', timeManagerId)?.personId)
      const total = inCents((Number(duration) / 60) * hourlyRate)
      return {
        laborWithCostId: timeSegmentId,
        timeSegmentId,
        taskId,
        employeeNumber: person?.employeeNumber,
        firstName: person?.firstName,
        lastName: person?.lastName,
        startTime,
        endTime,
        rate: hourlyRate,
        total,
        taxCost: 0,
        feeCost: inCents(total * suppliesShare),
        otherCost: 0,
      }
    })

/** What work has cost, always as its parts, labor and vendor lines add up. */
export const workCosts: Feature = {
  kinds: [kind('LaborWithCost', 'analytics', 'laborWithCost', { figures: laborWithCost, references: referTo('Task') })],
}
