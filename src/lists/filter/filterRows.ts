import { isRow, schemaField, type FilterRow } from '../../core/api/queryBuilder'
import { valueText } from '../../core/formats'
import { isGroup } from '../../core/api/recordFilter'
import type { Schema, SchemaProperty } from '../../core/schema'
import type { DataValue, QueryCondition, QueryFilter } from '../../core/types'
import { months } from '../../inputs/months'
import { fieldTitle } from './filterFields'
import { filterOperator, operatorWords } from './filterOperators'

export type FilterEntry = QueryFilter | QueryCondition

export const newFilterRow = (): FilterRow => ({
  logic: 'or',
  field: null,
  alternateField: null,
  operator: null,
  value: [],
  alternateValue: [],
})

/** Queries can hold more than a row shows. That stays as it is: rewritten, it would find other records. */
export const isEditable = (entry: FilterEntry): entry is FilterRow =>
  isRow(entry) && !entry.sourceValue && (!entry.operator || Boolean(filterOperator(entry.operator)))

/** 0 and false are values like any other. */
export const isGiven = (value: unknown) =>
  value !== null && value !== undefined && value !== '' && !(Array.isArray(value) && value.length === 0)

export function isComplete(entry: FilterEntry) {
  if (!isEditable(entry)) return true
  const operator = filterOperator(entry.operator)
  if (!entry.field || !operator) return false
  return !operator.entry || (entry.value.length > 0 && entry.value.every(isGiven))
}

/** Conditions on what the schema doesn't describe belong to the screen. One that is faulty shows, so that it can be removed. */
export function isVisible(entry: FilterEntry, schema: Schema) {
  const isUnknown = !isGroup(entry) && entry.field && !schemaField(entry.field, schema)
  return !isUnknown || !isComplete(entry)
}

const monthName = (month: DataValue) => months.find(({ value }) => value === month)?.label ?? month

/** Some operators compare a date with the number of a year or a month, which must not be written as a date. */
function textOf(values: DataValue[], property?: SchemaProperty, operator?: string | null) {
  const entry = filterOperator(operator)?.entry
  if (entry === 'year') return values.join(', ')
  if (entry === 'month') return values.map(monthName).join(', ')
  return valueText(values, property)
}

/** The condition in words. */
export function describe(entry: FilterEntry, schema: Schema): string {
  if (isGroup(entry)) {
    const parts = entry.filters.map((part) => (isGroup(part) ? `(${describe(part, schema)})` : describe(part, schema)))
    return parts.join(entry.logic === 'or' ? ' or ' : ' and ')
  }
  const { field, operator, value, sourceValue } = entry
  const property = schema.properties[schemaField(field, schema) ?? '']
  const values = [value].flat(2).filter(isGiven)
  const text = sourceValue ? fieldTitle(schema, sourceValue) : textOf(values, property, operator)
  return [fieldTitle(schema, field), operatorWords(operator ?? '', property), text].filter(Boolean).join(' ')
}

/** One value of a row, with the id of the record that it names. */
export interface FilterValue {
  value: unknown
  alternateValue: unknown
  /** Chosen just now; what its record is called is still being read. */
  pickedId?: unknown
}
