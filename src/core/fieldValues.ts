import { constants } from './constants'
import { convertToDateObject } from './dates'
import { useDataTypes } from './stores/dataTypes'
import type { DataType, DataValue } from './types'
import { deepCopy } from './values'

const { BARCODE, BOOLEAN, COLLECTION, DATETIME, DECIMAL, DOUBLE, OBJECT, STRING, TIMESPAN, VANTREL_ENTITY } =
  constants.DataTypes.DataTypeNames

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

export function stringToEntityDataType(text: DataValue, dataTypeName?: string): DataValue {
  switch (dataTypeName) {
    case BOOLEAN:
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
      return deepCopy(text)
    default:
      return text
  }
}
