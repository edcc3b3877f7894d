import { allOf, equals, requiredEntries } from '../core/api/query'
import { conditionsOf } from '../core/api/recordFilter'
import type { CardParameters, QueryFilter } from '../core/types'
import type { AnalyticsDefinition } from '../core/views'
import type { StartQuery } from './savedQueries/startQuery'

type Entry = QueryFilter['filters'][number]

const fieldsOf = (entry: Entry) => conditionsOf(allOf(entry)).map(({ field }) => field)
const isPeriod = (entry: Entry) => fieldsOf(entry).every((field) => field === 'year' || field === 'month')

export interface AnalyticsQuery extends StartQuery {
  /** What the card is about, whatever the filter. */
  fixedConditions: Entry[]
}

/** What a list of figures asks for: those of today's year and month, where it says so and its query names no other. */
export function analyticsQuery(
  view: AnalyticsDefinition,
  parameters: CardParameters | null | undefined,
  start: StartQuery,
): AnalyticsQuery {
  const entries = requiredEntries(start.defaultOperation.filter)
  const periods = view.currentYear ? entries.filter(isPeriod) : []
  const fixed = [...(parameters?.filters ?? []), ...periods]
  const named = [...fixed, ...entries].flatMap(fieldsOf)
  const today = new Date()
  const current = view.currentYear ? [equals('year', today.getFullYear())] : []
  if (view.currentYear && view.currentMonth) current.push(equals('month', today.getMonth() + 1))

  const others = allOf(...entries.filter((entry) => !periods.includes(entry)))
  const defaultOperation = { ...start.defaultOperation, filter: others }
  const isFiltered = start.startOperation !== start.defaultOperation
  return {
    ...start,
    defaultOperation,
    startOperation: isFiltered ? start.startOperation : defaultOperation,
    fixedConditions: [...fixed, ...current.filter(({ field }) => !named.includes(field))],
  }
}
