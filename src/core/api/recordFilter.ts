import { convertToDateObject } from '../dates'
import type { DataRecord, DataValue, QueryCondition, QueryFilter } from '../types'
import { getObjectProperty, deepCopy } from '../values'

export const isGroup = (entry: object): entry is QueryFilter => 'filters' in entry

/** The conditions at every depth, in their order. */
export function conditionsOf(filter: QueryFilter): QueryCondition[] {
  return filter.filters.flatMap((entry) => (isGroup(entry) ? conditionsOf(entry) : [entry]))
}

/** Evaluates a filter on the device, for rules that show or hide parts of a screen. */
export function dataItemContains(item: DataRecord, filter: QueryFilter): boolean {
  const holds = (entry: QueryFilter | QueryCondition) =>
    isGroup(entry) ? dataItemContains(item, entry) : conditionHolds(item, entry)
  return (filter.logic ?? 'and') === 'and' ? filter.filters.every(holds) : filter.filters.some(holds)
}

function conditionHolds(item: DataRecord, { field, operator, value, property }: QueryCondition) {
  const path = field ?? ''
  const found = getObjectProperty(item, path)
  switch (operator) {
    // A member that is not there at all is neither null nor empty.
    case 'isnull':
      return found === null
    case 'isnotnull':
      return found !== null
    case 'eq':
      return found === value
    case 'neq':
      return found !== value
    case 'isbeforetoday':
      return Boolean(found) && asDate(found).getTime() <= Date.now()
    case 'contains':
      return typeof found === 'string' && found.includes(String(value))
    case 'eacharrayitemcontains': {
      const list = path.split('.').reduce<DataValue>((inner, name) => inner?.[name], item)
      return Array.isArray(list) && list.every((element) => getObjectProperty(element, property ?? '') === value)
    }
    default:
      return false
  }
}

const asDate = (value: DataValue) => (typeof value === 'string' ? convertToDateObject(value) : new Date(value))

export const FilterHelper = {
  /**
   * Fills the conditions whose value comes from the record on the screen, or else from the related record. A condition
   * whose source is empty keeps it, so that it can be filled later.
   */
  updateFilterSourceValues(filter: QueryFilter, item: DataRecord | null, relatedItem: DataRecord | null = {}) {
    if (item === null) {
      console.error('TypeError: Cannot update sourceValues of null')
      return filter
    }
    if (!conditionsOf(filter).some((condition) => 'sourceValue' in condition)) return filter

    const filled = deepCopy(filter)
    for (const condition of conditionsOf(filled)) {
      if (!condition.sourceValue || condition.value) continue
      const { sourceValue } = condition
      const value = getObjectProperty(item, sourceValue) ?? getObjectProperty(relatedItem, sourceValue)
      if (!value) continue
      condition.value = value
      delete condition.sourceValue
    }
    return filled
  },
}
