import type { Schema } from '../schema'
import type { QueryCondition, QueryExpansion, QueryFilter, QueryOperation, QuerySort } from '../types'
import { isEmpty, deepCopy, stringToType } from '../values'
import { conditionsOf, isGroup } from './recordFilter'

type ValueType = 'string' | 'number' | 'boolean'
/** A group, or a condition as text under the type of its value: `{ number: 'assetId eq 12' }`. */
type FilterEntry = QueryFilter | Partial<Record<ValueType, string>>
type SortPair = [field: string, dir?: string]

/** A row of the filter editor: one condition for each of its values. */
export interface FilterRow extends QueryCondition {
  logic: string
  value: unknown[]
}

interface OperationParts {
  page?: number
  amount?: number
  filter?: FilterEntry[] | { logic?: string; filters: FilterEntry[] }
  groupBy?: SortPair[]
  expands?: string[]
}

function buildFilter(text: string, type = 'string'): QueryCondition {
  const [field, operator, ...value] = text.split(' ')
  if (value.length === 0) {
    console.error('Filter string must contain a field, operator, and value')
    return { field: null, operator: null, value: null }
  }
  return { field, operator, value: readValue(value.join(' '), type) }
}

/** Readers of barcodes may put a code between quotation marks, which are no part of it. */
function readValue(text: string, type: string) {
  const value = stringToType(text, type)
  return typeof value === 'string' ? value.replace(/^"/, '').replace(/"$/, '') : value
}

function buildFilters(entries: FilterEntry[], logic = 'and'): QueryFilter {
  // An "or" without entries would hold for no record.
  if (entries.length === 0) return { logic: 'and', filters: [] }
  return { logic, filters: entries.map(buildEntry) }
}

function buildEntry(entry: FilterEntry) {
  if (isGroup(entry)) return entry
  const [[type, text]] = Object.entries(entry)
  return buildFilter(text, type)
}

const buildExpands = (paths: string[]): QueryExpansion[] => paths.map((name) => ({ name }))

const buildOrderBy = (pairs: SortPair[]): QuerySort[] => pairs.map(([field, dir = 'asc']) => ({ field, dir }))

const buildGroupBy = buildOrderBy

function build({ page = 1, amount = 1000, filter = [], groupBy = [], expands = [] }: OperationParts): QueryOperation {
  return {
    page,
    amount,
    filter: Array.isArray(filter) ? buildFilters(filter) : buildFilters(filter.filters, filter.logic),
    expands: buildExpands(expands),
    groupBy: buildGroupBy(groupBy),
  }
}

function buildFilterFromProp(field: string, value: unknown): QueryCondition | QueryFilter {
  const condition = (one: unknown): QueryCondition => ({ field, operator: 'eq', value: one })
  return Array.isArray(value) ? { logic: 'or', filters: value.map(condition) } : condition(value)
}

/** The name of a path among the columns of tables, groups and totals. */
export const columnName = (path: string) => path.replaceAll('.', '_')

/**
 * The path that a column stands for. Only the schema tells it from the name of a custom field, which may hold a "_": what
 * has dots is a path already.
 */
export function fieldPath<Name extends string | null | undefined>(name: Name, schema?: Partial<Schema>): Name
export function fieldPath(name?: string | null, schema: Partial<Schema> = {}) {
  const known = schemaField(name, schema) ?? relatedCustomField(name, schema)
  return known ?? (name?.includes('.') ? name : name?.replaceAll('_', '.')) ?? name
}

/** "asset.Fuel_Type" is a custom field of the asset that a row of figures is about. */
function relatedCustomField(name: string | null | undefined, { properties = {} }: Partial<Schema>) {
  const field = Object.keys(properties).find((field) => {
    return properties[field].customField && columnName(name ?? '').endsWith(`_${field}`)
  })
  return field && name && name.slice(0, -field.length).replaceAll('_', '.') + field
}

/** The schema's own name for a field. A query may write "_" in place of ".", and the other way round. */
export function schemaField(name: string | null | undefined, { properties = {} }: Partial<Schema>) {
  if (!name || Object.hasOwn(properties, name)) return name || undefined
  const column = columnName(name)
  return Object.keys(properties).find((field) => columnName(field) === column)
}

/** Turns what the filter editor works on into the form that the service takes. */
function formatOperationForApi(operation: QueryOperation, schema: Partial<Schema> = {}): QueryOperation {
  const copy = deepCopy(operation)
  if (isEmpty(copy)) return copy

  if (copy.filter?.filters) copy.filter.filters = copy.filter.filters.flatMap(expandEntry)
  const sorts = copy.orderBy?.map((sort) => ({ ...sort, field: schemaField(sort.field, schema) ?? sort.field }))
  const groupSorts = copy.groupBy?.map(({ title = null, field, dir }) => {
    return { title, field: schemaField(field, schema) ?? field, dir }
  })
  if (groupSorts?.length) copy.orderBy = sortGroupsFirst(groupSorts, sorts)
  else if (sorts) copy.orderBy = sorts
  return copy
}

/** Several values mean "one of these", and where the operator excludes them, "none of these". */
const logicOf = ({ operator }: QueryCondition) => (operator === 'neq' || operator === 'doesnotcontain' ? 'and' : 'or')

/** The editor's row holds a list of values: one condition for each. Rows without values and empty groups go. */
function expandEntry(entry: QueryFilter | QueryCondition): (QueryFilter | QueryCondition)[] {
  if (isGroup(entry)) {
    const filters = entry.filters.flatMap(expandEntry)
    return filters.length > 0 ? [{ ...entry, filters }] : []
  }
  if (!isRow(entry)) return [entry]

  const alternateValues = [entry.alternateValue].flat()
  const conditions = entry.value.map((value, index) => {
    const condition: QueryCondition = { ...entry, value, alternateValue: alternateValues[index] }
    delete condition.logic
    if (!condition.alternateField) {
      delete condition.alternateField
      delete condition.alternateValue
    }
    return condition
  })
  return conditions.length > 1 ? [{ logic: logicOf(entry), filters: conditions }] : conditions
}

const sortGroupsFirst = (groups: QuerySort[], sorts: QuerySort[] = []) => [
  ...groups,
  ...sorts.filter((sort) => !groups.some((group) => group.field === sort.field)),
]

/** Turns the operation's filter into the rows of the filter editor, in place. */
function collapseFilters(operation: QueryOperation) {
  const { filter } = operation
  if (!filter?.filters) {
    operation.filter = { logic: 'and', filters: [{ logic: 'or', filters: [] }] }
    return
  }
  filter.logic ??= 'and'
  filter.filters = filter.filters.map((entry) => (isGroup(entry) ? collapseGroup(entry) : toRow([entry])))
}

/** Only the rows of the editor have a logic beside their values. */
export const isRow = (entry: QueryFilter | QueryCondition): entry is FilterRow =>
  !isGroup(entry) && Boolean(entry.logic) && Array.isArray(entry.value)

/** What a row of the editor has once, beside its list of values. */
const sharedByRow = ['field', 'operator', 'alternateField', 'sourceValue'] as const

/** Only "one of these" or "none of these" fits into a row; any other group would come back as another query. */
function collapseGroup(group: QueryFilter): QueryFilter | QueryCondition {
  const conditions = conditionsOf(group)
  const [first] = conditions
  const isOneRow =
    conditions.length > 0 &&
    group.logic === logicOf(first) &&
    !group.filters.some(isGroup) &&
    conditions.every((condition) => sharedByRow.every((name) => condition[name] === first[name]))
  return isOneRow ? toRow(conditions) : group
}

function toRow(conditions: QueryCondition[]): FilterRow {
  const [first] = conditions
  // Some queries were stored as rows.
  if (isRow(first)) return first

  const row = { ...first, value: conditions.map(({ value }) => value), logic: 'or' }
  if (first.alternateField) row.alternateValue = conditions.map(({ alternateValue }) => alternateValue)
  return row
}

export const QueryBuilder = {
  buildFilter,
  buildFilters,
  buildExpands,
  buildOrderBy,
  buildGroupBy,
  build,
  buildFilterFromProp,
  formatOperationForApi,
  collapseFilters,
}
