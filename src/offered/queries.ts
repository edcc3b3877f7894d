/*
 * Changes query operations and filters in place, and gathers these helpers with those of the core
 * in one object.
 */
import { addFilter, addFilters, buildFilter, createDefaultFilter, formatFilter, removeFilter } from '../core/api/query'
import type { QueryFilter, QueryOperation, QuerySort } from '../core/types'

export const createDefaultOperation = (): QueryOperation => ({ page: 1, amount: 10, groupBy: [], orderBy: [] })

export function addSort(operation: QueryOperation, field: string, dir: string) {
  // A field that is already sorted by loses its old place and direction and goes to the end.
  operation.orderBy = [...(operation.orderBy ?? []).filter((sort) => sort.field !== field), { field, dir }]
  return operation
}

export function addPrefix(filter: QueryFilter | QueryFilter['filters'], prefix: string) {
  // A bare list is wrapped to pass as a filter. Its conditions are changed themselves, so a second
  // call would give asset.asset.name.
  formatFilter(Array.isArray(filter) ? { filters: filter } : filter, (condition) => {
    condition.field = `${prefix}.${condition.field}`
  })
}

export const formatOrderBy = <Result>(orderBy: QuerySort[], format: (sort: QuerySort) => Result) =>
  orderBy.map((sort) => format(sort))

export const operations = {
  buildFilter,
  createDefaultOperation,
  createDefaultFilter,
  addFilter,
  addFilters,
  removeFilter,
  addSort,
  addPrefix,
  formatFilter,
  formatOrderBy,
}
