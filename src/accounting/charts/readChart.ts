import { ApiService } from '../../core/api/ApiService'
import { equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import { valueText } from '../../core/formats'
import { camelCase } from '../../core/text'
import type { DataRecord, DataValue, QueryOperation } from '../../core/types'
import { deepCopy, flattenArrayItems } from '../../core/values'
import type { ChartDefinition, DrawnChart, DrawnPoint } from './chartDefinition'

const labelOf = (value: DataValue) => String(valueText(value ?? 'None', { type: value instanceof Date ? 'date' : '' }))

/** One point for each value of the field, in the order in which they first occur. */
function aggregated(rows: DataRecord[], { series }: ChartDefinition) {
  const { aggregate = '', field = '' } = series.aggregate ?? {}
  if (!['count', 'sum'].includes(aggregate)) throw new Error(`Aggregate ${aggregate} not supported`)
  const points = new Map<string, { category: DataValue; value: number }>()
  for (const row of rows) {
    const category = row[field] ?? null
    const point = points.get(String(category)) ?? { category, value: 0 }
    point.value += aggregate === 'count' ? 1 : Number(row[series.field]) || 0
    points.set(String(category), point)
  }
  return [...points.values()]
}

/** What rows show when each of them is a point, or each group of them. */
export function pointsOf(rows: DataRecord[], view: ChartDefinition): DrawnPoint[] {
  const { series, category = { field: 'category' }, details, entityPrefix } = view
  const single = (row: DataRecord) => ({ category: row[category.field], value: row[series.field], color: row.color })
  const points: { category: DataValue; value: number | null; color?: string }[] = series.aggregate
    ? aggregated(rows, view)
    : rows.map(single)
  const shared = details?.filterProperty && [entityPrefix, details.filterProperty].filter(Boolean).join('.')
  return points.map(({ category, value, color }, index) => ({
    category: labelOf(category),
    value: value ?? null,
    color: color ?? series.colors?.[index],
    conditions: shared ? [equals(shared, category)] : [],
  }))
}

/** Analytics answer rows of today's year or month, as the view says, and add that condition to the query. */
async function fetchRows({ data, parameters }: ChartDefinition, query: QueryOperation) {
  const { service = '', resource = '' } = data ?? {}
  const answer = await (service === 'analytics'
    ? ApiService.fetchItemAnalyticsCurrent<DataRecord[]>(resource, query, parameters)
    : ApiService.fetchItemList<DataRecord[]>(service, resource, query))
  return answer.data
}

export async function readChart(query: QueryOperation, view: ChartDefinition): Promise<DrawnChart> {
  // Some definitions bring their rows along.
  if (Array.isArray(view.data)) return { points: pointsOf(view.data, view), asked: query }
  // The next read may be in another month.
  const asked = deepCopy(query)
  const rows = await fetchRows(view, asked)
  return { points: pointsOf(flattenArrayItems(rows), view), asked }
}

export const monthNames: string[] = constants.Strings.Months.FULL.map((name) => name.slice(0, 3))

/** The years up to now, where the query asks for something at all and names no choice of its own. */
function withYears(query: QueryOperation, { parameters = {} }: ChartDefinition): QueryOperation {
  const { currentYear, yearsBack = 0 } = parameters
  const entries = query.filter?.filters ?? []
  const hasChoice = entries.some(({ logic }) => logic === 'or')
  if (!(currentYear || yearsBack) || !entries.length || hasChoice) return query

  const today = new Date().getFullYear()
  const back = Array.from({ length: yearsBack }, (_, index) => today - index - 1)
  const years = [...(currentYear ? [today] : []), ...back].map((year) => equals('year', year))
  return { ...query, filter: { logic: 'and', filters: [...entries, { logic: 'or', filters: years }] } }
}

function withMonths({ data, series }: ChartDefinition, query: QueryOperation): QueryOperation {
  const own = data?.operation?.groupBy ?? []
  if (own.some(({ field }) => ['year', 'month'].includes(field))) return { ...query, groupBy: own }
  const { field } = series
  const aggregates = [{ operation: `Sum(${field})`, fieldName: field, friendlyName: field }]
  const months = [
    { field: 'year', dir: 'asc' },
    { field: 'month', dir: 'asc', aggregates },
  ]
  return { ...query, groupBy: [...months, ...own] }
}

/** The sums of the months, with a line for each year. */
export async function readYears(query: QueryOperation, view: ChartDefinition): Promise<DrawnChart> {
  const { service = '', resource = '' } = view.data ?? {}
  const { field, secondaryField } = view.series
  const ofYears = withYears(query, view)
  const asked = { ...withMonths(view, ofYears), amount: 1000 }
  const { data } = await ApiService.fetchItemAnalyticsHistorical<DataRecord[]>(service, resource, asked)
  const groups = data.map(({ key, aggregates }) => {
    const keys = Object.entries(key ?? {}).map(([name, value]): [string, DataValue] => [camelCase(name), value])
    const row: DataRecord = { ...Object.fromEntries(keys), [field]: aggregates?.[field] }
    return { row, conditions: keys.map(([name, value]) => equals(name, value)) }
  })
  if (!secondaryField) {
    const points = pointsOf(
      groups.map(({ row }) => row),
      view,
    )
    // Where each group is a point of its own, the point opens the records of its group alone.
    const own = points.map((point, index) => ({ ...point, conditions: groups[index].conditions }))
    return { points: view.series.aggregate ? points : own, asked: ofYears }
  }

  const points = groups.map(({ row, conditions }) => ({
    series: labelOf(row[secondaryField]),
    category: monthNames[row.month - 1],
    value: row[field] ?? null,
    conditions,
  }))
  return { points, asked: query }
}

/** Each group of the answer is a line, and each of its rows a point there. */
export async function readGroups(query: QueryOperation, view: ChartDefinition): Promise<DrawnChart> {
  const groupBy = view.data?.operation?.groupBy ?? []
  const asked = deepCopy({ ...query, groupBy })
  const groups = await fetchRows(view, asked)
  const points = groups.flatMap(({ key, items }) => {
    const shared = groupBy.map(({ field }) => equals(field, items[0]?.[field]))
    const series = Object.values(key ?? {})
      .map(labelOf)
      .join(' ')
    return pointsOf(flattenArrayItems(items), view).map((point) => ({
      ...point,
      series,
      conditions: [...shared, ...point.conditions],
    }))
  })
  return { points, asked: { ...asked, groupBy: undefined } }
}
