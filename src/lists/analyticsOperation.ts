import { equals, narrow, withExpands } from '../core/api/query'
import { conditionsOf } from '../core/api/recordFilter'
import type { CardParameters, QueryOperation } from '../core/types'
import type { ViewDefinition } from '../core/views'

/** What a list of figures starts with: those of today's year and month, where it says so and the query doesn't. */
export function analyticsOperation(view: ViewDefinition, parameters?: CardParameters | null): QueryOperation {
  const own = view.data?.operation
  const asked = narrow(withExpands(parameters?.operation ?? own ?? {}, own), parameters?.filters ?? [])
  const named = asked.filter ? conditionsOf(asked.filter).map(({ field }) => field) : []
  const today = new Date()
  const periods = view.currentYear ? [equals('year', today.getFullYear())] : []
  if (view.currentYear && view.currentMonth) periods.push(equals('month', today.getMonth() + 1))
  return narrow(
    asked,
    periods.filter(({ field }) => !named.includes(field)),
  )
}
