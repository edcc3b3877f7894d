/*
 * Puts an opened query into words, one text for each part with a line per entry. It relies on
 * openOperation having filled in absent parts; an empty part gives an empty text.
 */
import type { Schema } from '../../core/schema'
import type { QuerySort } from '../../core/types'
import { fieldTitle } from './filterFields'
import { describe } from './filterRows'
import type { openOperation } from './operationPanes'

/** Each part of a query in words, for whoever can't change it. */
export function operationWords(
  { filter, orderBy, groupBy, aggregates }: ReturnType<typeof openOperation>,
  schema: Schema,
) {
  // Two conditions under "and" read as the first, a line break, then "and" and the second.
  const logic = filter.logic === 'or' ? 'or' : 'and'
  const sortWords = ({ field, dir }: QuerySort) =>
    `${fieldTitle(schema, field)}, ${dir === 'desc' ? 'descending' : 'ascending'}`
  return {
    filter: filter.filters.map((entry) => describe(entry, schema)).join(`\n${logic} `),
    orderBy: orderBy.map(sortWords).join('\n'),
    groupBy: groupBy.map(sortWords).join('\n'),
    aggregates: aggregates
      .map(({ title, aggregate, field }) => title || `${aggregate} ${fieldTitle(schema, field)}`)
      .join('\n'),
  }
}
