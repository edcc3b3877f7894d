import type { Schema } from '../schema'
import type { CurrentUser, DataRecord, QueryCondition, QueryFilter, QueryOperation } from '../types'
import { deepCopy } from '../values'
import { fieldPath, QueryBuilder } from './queryBuilder'
import { conditionsOf, FilterHelper, isGroup } from './recordFilter'

type Entries = QueryFilter['filters']

export const { buildFilter } = QueryBuilder

export const equals = (field: string, value: unknown): QueryCondition => ({ field, operator: 'eq', value })

/** What a record must hold to be found: each of these. */
export const allOf = (...filters: Entries): QueryFilter => ({ logic: 'and', filters })

/** What somebody looks for, word by word. What parts two fields where they are shown, as in "Filter, oil", stands in neither. */
export function soughtWords(text: string) {
  const words = text.trim().split(/\s+/)
  const plain = words.length > 1 ? words.map((word) => word.replace(/^[,;:(–-]+|[,;:)–-]+$/g, '')) : words
  return plain.filter(Boolean)
}

/** People type what they see, which may come from several fields: each word must stand in one of them. */
export const searchFilters = (text: string, fields: string[]): QueryFilter[] =>
  soughtWords(text).map((word) => ({
    logic: 'or',
    filters: fields.map((field) => ({ field, operator: 'contains', value: word })),
  }))

export const createDefaultFilter = () => allOf()

/** What every record must hold. A choice becomes one entry, or what is added would widen the result. */
export function requiredEntries(filter?: QueryFilter | null): Entries {
  if (!filter?.filters) return []
  const isChoice = (filter.logic ?? 'and') !== 'and' && filter.filters.length > 0
  return isChoice ? [filter] : filter.filters
}

/** A new operation that also asks for these conditions; the given one may be shared and stays as it is. */
export function narrow(operation: QueryOperation | null | undefined, conditions: Entries): QueryOperation {
  return { ...operation, filter: allOf(...requiredEntries(operation?.filter), ...conditions) }
}

/** A query that was stored or handed over may not name all related records that the rows show. */
export function withExpands(query: QueryOperation, own?: QueryOperation): QueryOperation {
  if (!query.expands?.length) return { ...query, expands: own?.expands }
  const named = query.expands.map(({ name }) => name)
  const missing = own?.expands?.filter(({ name }) => !named.includes(name)) ?? []
  return { ...query, expands: [...query.expands, ...missing] }
}

/** For a query that says which records a list shows, but perhaps not in which order. */
export function asListed(query: QueryOperation, own: QueryOperation = {}): QueryOperation {
  return withExpands({ ...query, orderBy: query.orderBy?.length ? query.orderBy : own.orderBy }, own)
}

/** Replaces the conditions on that field, in place. */
export function addFilter(operation: QueryOperation, field: string, operator: string, value?: unknown) {
  return addFilters(operation, [{ field, operator, value }])
}

export function addFilters(operation: QueryOperation, conditions: QueryCondition[]) {
  const fields = conditions.map(({ field }) => field)
  const kept = requiredEntries(operation.filter).filter((entry) => isGroup(entry) || !fields.includes(entry.field))
  operation.filter = allOf(...kept, ...conditions)
  return operation
}

/** Removes the conditions on that field at every depth, and the groups that are then empty. */
export function removeFilter(operation: QueryOperation, field: string) {
  if (operation.filter?.filters) operation.filter.filters = withoutField(operation.filter.filters, field)
  return operation
}

function withoutField(entries: Entries, field: string): Entries {
  return entries.flatMap((entry) => {
    if (!isGroup(entry)) return entry.field === field ? [] : [entry]
    const filters = withoutField(entry.filters, field)
    return filters.length > 0 ? [{ ...entry, filters }] : []
  })
}

export function formatFilter(filter: QueryFilter, format: (condition: QueryCondition) => void) {
  for (const condition of conditionsOf(filter)) format(condition)
  return filter
}

/** A copy with paths in place of the names of columns. The schema tells custom fields, whose names may hold a "_". */
export function withFieldPaths(operation: QueryOperation, schema?: Partial<Schema>): QueryOperation {
  const copy = deepCopy(operation)
  const sorts = [...(copy.orderBy ?? []), ...(copy.groupBy ?? [])]
  const totals = [...(copy.aggregates ?? []), ...sorts.flatMap(({ aggregates }) => aggregates ?? [])]
  for (const entry of [...sorts, ...totals]) entry.field = fieldPath(entry.field, schema)
  if (copy.filter?.filters) {
    formatFilter(copy.filter, (condition) => {
      condition.field = fieldPath(condition.field, schema)
      if (condition.alternateField) condition.alternateField = fieldPath(condition.alternateField, schema)
    })
  }
  return copy
}

/**
 * The query that a definition or a stored query means for the record on the screen and the person who looks at it. To
 * be narrowed afterwards, never before.
 */
export function resolveOperation(
  operation: QueryOperation | null | undefined,
  item: DataRecord | null | undefined,
  relatedItem: DataRecord | null | undefined,
  user: CurrentUser | null | undefined,
  schema?: Partial<Schema>,
): QueryOperation {
  return fillValues(withFieldPaths(operation ?? {}, schema), item, relatedItem, user)
}

/** Fills the values of an operation of the caller's own, which has paths already. */
export function fillValues(
  operation: QueryOperation,
  item: DataRecord | null | undefined,
  relatedItem: DataRecord | null | undefined,
  user: CurrentUser | null | undefined,
) {
  if (!operation.filter?.filters) return operation
  if (item) operation.filter = FilterHelper.updateFilterSourceValues(operation.filter, item, relatedItem)
  formatFilter(operation.filter, (condition) => {
    if (condition.value === '@personId') condition.value = user?.personId ?? null
  })
  return operation
}
