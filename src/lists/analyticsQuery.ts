import { allOf, equals, requiredEntries, withExpands } from '../core/api/query'
import { conditionsOf } from '../core/api/recordFilter'
import type { CardParameters, QueryFilter, QueryOperation } from '../core/types'
import type { ViewDefinition } from '../core/views'

type Entry = QueryFilter['filters'][number]

const fieldsOf = (entry: Entry) => conditionsOf(allOf(entry)).map(({ field }) => field)
const isPeriod = (entry: Entry) => fieldsOf(entry).every((field) => field === 'year' || field === 'month')

interface AnalyticsQuery {
  /** What a filter takes the place of. */
  defaultOperation: QueryOperation
  startOperation: QueryOperation
  /** What the card is about, whatever the filter. */
  fixedConditions: Entry[]
}

/** What a list of figures asks for: those of today's year and month, where it says so and its query names no other. */
export function analyticsQuery(view: ViewDefinition, parameters?: CardParameters | null): AnalyticsQuery {
  const own = view.data?.operation ?? {}
  const given = withExpands(parameters?.operation ?? own, own)
  // A saved query is a filter like any other. What else the card was opened with is its own query.
  const isSaved = Boolean(parameters?.queryId)
  const query = isSaved ? own : given

  const entries = requiredEntries(query.filter)
  const periods = view.currentYear ? entries.filter(isPeriod) : []
  const fixed = [...(parameters?.filters ?? []), ...periods]
  const named = [...fixed, ...entries].flatMap(fieldsOf)
  const today = new Date()
  const current = view.currentYear ? [equals('year', today.getFullYear())] : []
  if (view.currentYear && view.currentMonth) current.push(equals('month', today.getMonth() + 1))

  const defaultOperation = { ...query, filter: allOf(...entries.filter((entry) => !periods.includes(entry))) }
  return {
    defaultOperation,
    startOperation: isSaved ? given : defaultOperation,
    fixedConditions: [...fixed, ...current.filter(({ field }) => !named.includes(field))],
  }
}
