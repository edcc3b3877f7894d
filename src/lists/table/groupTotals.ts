import type { RecordGroup } from '../../core/api/getList'
import { columnName, schemaField } from '../../core/api/queryBuilder'
import { valueText } from '../../core/formats'
import type { Schema } from '../../core/schema'
import type { QuerySort } from '../../core/types'
import { isRecord } from '../../core/values'

/** What the group adds up to, under the column that the query chose for each figure. */
export function groupTotals({ aggregates }: RecordGroup, groupBy: QuerySort[], schema: Schema) {
  const totals: Record<string, string> = {}
  for (const asked of groupBy.flatMap((group) => group.aggregates ?? []).filter(isRecord)) {
    const { title, aggregate, field, column } = asked
    // The filter editor lets totals pass that nobody has finished. Only a count needs no field.
    if (!column || !aggregate || (!field && aggregate !== 'count')) continue
    const path = schemaField(field, schema) ?? ''
    // Not every figure is of the kind of its column: a count under costs is no money.
    const text = valueText(aggregates?.[title || column], schema.properties[path])
    const label = title || (aggregate === 'sum' ? '' : aggregate)
    const place = columnName(column)
    totals[place] = [totals[place], `${label} ${text}`.trim()].filter(Boolean).join(', ')
  }
  return totals
}
