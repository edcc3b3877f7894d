import { spaced, upperFirst } from '../../definitions/kind.ts'
import type { Row } from '../../query.ts'

const monthName = (month: unknown) =>
  new Date(Date.UTC(2000, Number(month) - 1)).toLocaleDateString('en-US', { month: 'long', timeZone: 'UTC' })
const amount = (cost: unknown) => Number(cost).toLocaleString('en-US', { minimumFractionDigits: 2 })

/** The costs of a chart in headed columns, for a font whose letters are all equally wide. */
export const chartTable = (rows: Row[], currency: unknown) => {
  const fields = new Set(rows.flatMap((row) => Object.keys(row)))
  // What has no name lacks the field.
  const names = [...fields].filter((field) => field !== 'cost' && !field.endsWith('Id'))
  const lines = [
    [...names.map((name) => spaced(upperFirst(name))), `Cost (${currency})`],
    ...rows.map((row) => [
      ...names.map((name) => (name === 'month' ? monthName(row.month) : String(row[name] ?? '-'))),
      amount(row.cost),
    ]),
  ]
  const widths = lines[0].map((_, column) => Math.max(...lines.map((line) => line[column].length)))
  return lines.map((line) =>
    line
      .map((text, column) => (column < names.length ? text.padEnd(widths[column]) : text.padStart(widths[column])))
      .join('  '),
  )
}
