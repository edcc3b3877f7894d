import { constants } from './constants'
import { useDataTypes } from './stores/dataTypes'
import type { DataType, DataValue } from './types'

const { BARCODE, STRING } = constants.DataTypes.DataTypeNames

/**
 * The value of a custom field as screens use it; the service stores JSON text. The data type may be given itself: the
 * list of data types can still be on its way when the first record shows.
 */
export function getObjectValueFromApi(stored: DataValue, type: DataType | number | null = null): DataValue {
  const dataType = typeof type === 'number' ? useDataTypes().dataType(type) : type
  const isText = dataType?.dataTypeName === STRING || dataType?.dataTypeName === BARCODE
  if (isText || typeof stored !== 'string') return stored
  try {
    return JSON.parse(stored)
  } catch {
    return stored
  }
}

/** The text in which the service stores a custom field's value. */
export function setStringValueForApi(value: DataValue): DataValue {
  if (!value || typeof value === 'string') return value
  return Array.isArray(value) && value.length === 0 ? '' : JSON.stringify(value)
}
