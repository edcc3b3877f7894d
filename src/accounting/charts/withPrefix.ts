import { formatFilter } from '../../core/api/query'
import type { QueryOperation } from '../../core/types'

/**
 * Turns a query that was saved for some kind of record into one for rows that lead to such a record: "asset" is the path
 * there, and "Asset" the name under which it comes along. Changes the query in place.
 */
export function withPrefix(query: QueryOperation, path: string, relation: string) {
  const isPrefixed = (name: string) => new RegExp(`^(${path}|${relation})[._]`, 'i').test(name)
  // A name with underscores in place of dots may be a column, whose path its schema tells later.
  const separator = (name: string) => (name.includes('_') && !name.includes('.') ? '_' : '.')
  const prefixed = (name: string, prefix: string) => (isPrefixed(name) ? name : prefix + separator(name) + name)

  for (const expand of query.expands ?? []) expand.name = prefixed(expand.name, relation)
  for (const sort of query.orderBy ?? []) sort.field = prefixed(sort.field, path)
  if (query.filter?.filters) {
    formatFilter(query.filter, (condition) => {
      if (condition.field) condition.field = prefixed(condition.field, path)
      if (condition.alternateField) condition.alternateField = prefixed(condition.alternateField, path)
    })
  }
  // The points have groups and totals of their own.
  delete query.aggregates
  return query
}
