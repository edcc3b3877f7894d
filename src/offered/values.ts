/*
 * Converts values between the text the service stores, the types its entities declare and what the
 * form controls edit, and compares or blanks whole records. Two separate keys choose the
 * conversion: stringToEntityDataType goes by the data type's name, while initialValue and
 * resolveValueFromInputType go by the control's name. A new control therefore needs a look at both
 * of the latter.
 */
import { constants } from '../core/constants'
import { convertToDateObject } from '../core/dates'
import { date, dateTime } from '../core/formats'
import { canCreate, canDelete, canRead, canUpdate, hasPermission } from '../core/permissions'
import type { Schema } from '../core/schema'
import { camelCase, pascalCase } from '../core/text'
import type { DataRecord, DataValue } from '../core/types'
import { deepCopy } from '../core/values'

const { BOOLEAN, COLLECTION, DATETIME, DECIMAL, DOUBLE, OBJECT, TIMESPAN, VANTREL_ENTITY } =
  constants.DataTypes.DataTypeNames

export const formatDate = (value: DataValue) => date(value)
export const formatDateTime = (value: DataValue) => dateTime(value)
export const formatCamelCase = (text?: string) => camelCase(text)
export const formatPascalCase = (text?: string) => pascalCase(text)

export const permissionHelper = { hasPermission, canCreate, canRead, canUpdate, canDelete }

/**
 * Whether the second value matches every member of the first; what only the second has is not looked at. Dates count
 * as equal, and with `shallow` so do all records and lists.
 */
export function isEqual(first: DataValue, second: DataValue, shallow = false): boolean {
  // Null or undefined as the first value has no members to check, so the result is true.
  return Object.keys(first ?? {}).every((name) => {
    const one = first[name]
    const other = second?.[name]
    // typeof null is 'object' too, so { b: 1 } against null goes one level down, where 1 meets
    // undefined and the result is false. Dates have no members of their own to compare, hence they
    // match.
    if (typeof one === 'object' && typeof other === 'object') return shallow || isEqual(one, other)
    return one === other
  })
}

export function addMinutes(minutes: number, date = new Date()) {
  // Makes a new date and leaves the given one alone. Twenty minutes add 1,200,000 milliseconds,
  // and a negative number goes back in time.
  return new Date(date.getTime() + minutes * 60_000)
}

export function removeItemsByField<Item extends DataRecord>(list: Item[], field: keyof Item, value: unknown) {
  // Compares strictly, so the text '1' does not remove a row whose id is 1. The given list stays
  // unchanged.
  return list.filter((item) => item[field] !== value)
}

export function stringToEntityDataType(text: DataValue, dataTypeName?: string): DataValue {
  switch (dataTypeName) {
    case BOOLEAN:
      // 'True' and 'TRUE' count as well; other input, null included, gives false.
      return String(text).toLowerCase() === 'true'
    case DATETIME:
    case TIMESPAN:
      return convertToDateObject(text)
    case DOUBLE:
    case DECIMAL:
      return Number(text)
    case OBJECT:
    case VANTREL_ENTITY:
    case COLLECTION:
      // A copy, so that editing the result leaves the source value untouched.
      return deepCopy(text)
    default:
      return text
  }
}

/** A blank record for screens that ask the service for none. */
export function createNewItemFromSchema({ properties }: Schema): DataRecord {
  if (!properties) throw new Error(`Schema properties are ${properties === undefined ? 'undefined' : 'not defined'}`)
  return Object.fromEntries(
    Object.entries(properties).map(([field, { inputType }]) => [field, initialValue(inputType)]),
  )
}

/**
 * Lists and the filter operation are made afresh on each call, so two new records never share one.
 * Controls not named here begin with null.
 */
function initialValue(inputType?: string): DataValue {
  switch (inputType) {
    case 'InputDate':
      return new Date()
    case 'InputAdvancedFilter':
      return { operation: { filter: { filters: [], logic: 'and' }, groupBy: [], orderBy: [], aggregates: [] } }
    case 'InputMultiSelect':
    case 'InputNineDigitOptional':
      return []
    default:
      return null
  }
}

/** A value that is stored as text, as the control edits it. */
export function resolveValueFromInputType(value: DataValue, inputType: string): DataValue {
  // Stands before the check for empty values because a checkbox needs true or false: null becomes
  // false here instead of staying null.
  if (inputType === 'InputBoolean') return Boolean(value)
  // No value is neither the text "null" nor the number 0.
  if (value === null || value === undefined || value === '') return value

  switch (inputType) {
    case 'InputText':
    case 'InputString':
    case 'InputBarcode':
      return String(value)
    case 'InputNumber':
    case 'InputState':
    case 'InputCurrency':
      return Number(value)
    case 'InputCustomSpecDropDown':
      // '[3,5]' becomes the list [3, 5]; text that is not valid JSON throws.
      return JSON.parse(String(value))
    case 'InputNineDigitOptional':
      if (typeof value !== 'string') return value
      // A bracket tells the ids of the levels from a lone id: '[1,null,null]' becomes a list, '12'
      // the number 12. fetchMaintenanceCode accepts both forms.
      return value.includes('[') ? JSON.parse(value) : Number(value)
    case 'InputDate':
    case 'InputTime':
    case 'InputDateTime':
      return value
    default:
      // An unknown control is reported, but its value is passed on unchanged.
      console.error(`Invalid inputType "${inputType}"`)
      return value
  }
}
