import { wordCase, capitalize } from '../../core/text'
import type { DataRecord } from '../../core/types'
import type { ChartPoint } from '../../widgets/chart/chartPoint'
import { monthNames } from '../charts/readChart'

const statusColors: Record<string, string> = {
  'Completed Early': '#fffd04',
  'Completed On Time': '#218000',
  'Completed Late': '#fba501',
  'Not Completed': '#f80003',
}

const monthNumber = ({ year, month }: DataRecord) => year * 12 + month
const periodOf = ({ year, month }: DataRecord) => `${monthNames[month - 1]}-${year}`

/** Some answers hold a row for what has no date. */
const inOrder = (rows: DataRecord[]) =>
  rows.filter(({ year, month }) => year && month).sort((one, other) => monthNumber(one) - monthNumber(other))

/** How much work was done early, on time, late or not at all, month by month. */
export function statusPoints(rows: DataRecord[]): ChartPoint[] {
  const points = new Map<string, ChartPoint & { value: number }>()
  for (const row of inOrder(rows)) {
    for (const [field, count] of Object.entries(row)) {
      const status = /^(completed.*|notCompleted)Count$/.exec(field)?.[1]
      if (!status) continue
      const series = capitalize(wordCase(status))
      const category = periodOf(row)
      const point = points.get(category + series) ?? { category, series, value: 0, color: statusColors[series] }
      point.value += count
      points.set(category + series, point)
    }
  }
  return [...points.values()]
}

/** The part of each month's rows that kept their dates: all that were kept, out of all. */
export function complianceByMonth(rows: DataRecord[], kept: string, missed: string) {
  const months = new Map<string, { kept: number; all: number }>()
  for (const row of inOrder(rows)) {
    const total = months.get(periodOf(row)) ?? { kept: 0, all: 0 }
    months.set(periodOf(row), { kept: total.kept + row[kept], all: total.all + row[kept] + row[missed] })
  }
  return [...months].map(([period, { kept, all }]) => ({ period, share: all ? kept / all : null }))
}

/** A row for each site, with its part of each month. */
export function complianceBySite(rows: DataRecord[]) {
  const sites = new Map<number, DataRecord>()
  const periods = new Set<string>()
  for (const row of inOrder(rows)) {
    const site = sites.get(row.siteId) ?? { siteName: row.siteName }
    sites.set(row.siteId, { ...site, [periodOf(row)]: row.percentageCompliant })
    periods.add(periodOf(row))
  }
  return { rows: [...sites.values()], periods: [...periods] }
}
