import { equals } from '../../core/api/query'
import type { CardParameters, DataRecord, QueryCondition } from '../../core/types'
import { sum } from '../../core/values'
import type { ChartPoint } from '../../widgets/chart/chartPoint'
import { monthNames } from '../charts/readChart'
import type { CostSummaryChart } from './costSummaryView'

/** Slices that can be told apart; what is left makes up one more. */
const LARGEST = 9

export interface CostPoint extends ChartPoint {
  /** What its costs have in common, and what it is called, field by field. Missing where it stands for many others. */
  filterData?: QueryCondition[]
  displayData?: CardParameters['displayData']
}

function slicesOf({ data, total }: DataRecord, { displayId = '', display = [] }: CostSummaryChart): CostPoint[] {
  const largest: DataRecord[] = data.slice(0, LARGEST)
  const slices = largest.map((row) => ({
    category: display.map((field) => row[field] ?? '').join(' '),
    value: row.cost,
    filterData: [equals(displayId, row[displayId])],
    displayData: display.map((field) => ({ field, value: row[field] })),
  }))
  const rest = Number((total - sum(largest.map(({ cost }) => cost))).toFixed(4))
  return rest < 0.01 ? slices : [...slices, { category: 'Other Operational', value: rest }]
}

const monthsOf = ({ data }: DataRecord): CostPoint[] =>
  data.map(({ year, month, cost }: DataRecord) => ({
    series: String(year),
    category: monthNames[month - 1],
    value: cost,
  }))

/** What the answer of a chart's resource shows. */
export function pointsOf(answer: DataRecord, chart: CostSummaryChart) {
  if (chart.type === 'pie') return slicesOf(answer, chart)
  if (chart.type === 'line') return monthsOf(answer)
  throw new Error(`There is no chart of the type "${chart.type}".`)
}
