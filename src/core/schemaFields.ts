/*
 * Translates between the ways in which fields are described: a schema's properties become edit
 * metadata, and a data type becomes the control that edits it or the format of its column. For
 * edit metadata, the control's name gives the name of a data type, which is then looked up in the
 * store of data types. The look-ups for controls and columns are fixed tables keyed by the shared
 * constants; what they don't know is logged and gets a plain default, so that a screen can still
 * be drawn.
 */
import { constants } from './constants'
import type { EditMetadataEntry, Schema, SchemaProperty } from './schema'
import { useDataTypes } from './stores/dataTypes'
import { pascalCase } from './text'
import type { DataType } from './types'

const { DataTypeNames, TypeDescriptions } = constants.DataTypes

/** Edit metadata for records that come without any: what the schema says of each field is all that holds. */
export function schemaToEditMetadata(schema: Schema): EditMetadataEntry[] {
  // Lower case on both sides, since the list may say "Quantity" where the property is "quantity".
  // Without a list the set is empty and no field is required.
  const required = new Set(schema.required?.map((field) => field.toLowerCase()))
  return Object.entries(schema.properties)
    .filter(([, { detailVisible }]) => detailVisible === true)
    .map(([field, property]) => {
      // Taken once, because the entry carries the id as well as the whole data type.
      const dataType = dataTypeOf(property)
      // A custom field keeps its own name, as "Bin_Color"; others go into Pascal case, as
      // "quantity" into "Quantity". `readonly` and `custom` stay undefined where the property
      // doesn't set them.
      return {
        fieldName: property.isCustomField ? field : pascalCase(field),
        visible: true,
        readonly: property.readonly,
        required: required.has(field.toLowerCase()),
        custom: property.isCustomField,
        fieldType: { dataTypeId: dataType.dataTypeId, dataType },
        validationRules: [],
      }
    })
}

/**
 * Yields a data type in every case, so that callers can read its id without a check. An id of 0
 * marks one that wasn't found in the list.
 */
function dataTypeOf(property: SchemaProperty): DataType {
  // The look-up by name below stops at the first match, so a barcode field that brings its own
  // data type keeps exactly that one.
  if (property.inputType === 'InputBarcode' && property.fieldType?.dataType) return property.fieldType.dataType

  const dataTypeName = dataTypeNameOf(property)
  // Reads the store at the time of the call: metadata made before the list has come keeps the id 0
  // until it is made again.
  const known = useDataTypes().items?.find((type) => type.dataTypeName === dataTypeName)
  // The list may still be on its way. The name is what validation goes by.
  return known ?? { dataTypeId: 0, dataTypeName, typeDescription: '' }
}

/**
 * Goes by the control first. `type` counts just where the control alone doesn't settle it: for
 * drop-downs and for controls not named here, such as a button group.
 */
function dataTypeNameOf({ inputType, type }: SchemaProperty): string {
  switch (inputType) {
    case 'InputString':
    case 'InputLabel':
    case 'InputText':
      return DataTypeNames.STRING
    case 'InputBoolean':
      return DataTypeNames.BOOLEAN
    case 'InputDate':
    case 'InputDateTime':
    case 'InputTime':
      return DataTypeNames.DATETIME
    case 'InputDropDown':
      // Without a type of "string", the value of a drop-down is taken for a number.
      return type === 'string' ? DataTypeNames.STRING : DataTypeNames.DOUBLE
    case 'InputNumber':
    case 'InputState':
    case 'InputAssetPart':
    case 'InputMeasure':
    case 'InputNineDigit':
      return DataTypeNames.DOUBLE
    case 'InputCurrency':
      return DataTypeNames.DECIMAL
    case 'InputBarcode':
      return DataTypeNames.BARCODE
    default:
      return type === 'boolean' ? DataTypeNames.BOOLEAN : DataTypeNames.STRING
  }
}

/** Collections of child records whose schemas are not named after them. */
const schemaOfCollection: Record<string, string> = {
  'persons-asset': 'driver-assignment',
  'asset-gl-spec-value': 'asset-gl-spec-values',
  'to-do-list': 'todo-list-item',
  'pm-standard-repair-mapping': 'preventative-maintenance-standard-repair',
}
/**
 * Derived, so that both directions agree. Two collections with the same schema would collide here,
 * and the later one would win.
 */
const collectionOfSchema = Object.fromEntries(
  Object.entries(schemaOfCollection).map(([collection, schema]) => [schema, collection]),
)

/** The schema's name for a collection of child records, or with `toCollection` the other way round. */
export function templateMetadataSchema(name: string, toCollection = false) {
  // Names outside the table stand for themselves: "task" stays "task" in both directions, while
  // "persons-asset" becomes "driver-assignment".
  return (toCollection ? collectionOfSchema : schemaOfCollection)[name] ?? name
}

/**
 * Several descriptions share a control, so the control doesn't tell which of them a field has.
 */
const inputsByDescription: Record<string, string> = {
  [TypeDescriptions.PLAIN_TEXT]: 'InputText',
  [TypeDescriptions.DATE_TIME]: 'InputDateTime',
  [TypeDescriptions.NUMERIC]: 'InputNumber',
  [TypeDescriptions.BOOLEAN]: 'InputBoolean',
  [TypeDescriptions.COST_OR_RATE]: 'InputCurrency',
  [TypeDescriptions.DROP_DOWN]: 'InputCustomSpecDropDown',
  [TypeDescriptions.MULTIPLE_SELECT]: 'InputCustomSpecDropDown',
  [TypeDescriptions.CODE_39_BARCODE]: 'InputBarcode',
  [TypeDescriptions.CODE_128_BARCODE]: 'InputBarcode',
  [TypeDescriptions.DATA_MATRIX_BARCODE]: 'InputBarcode',
  [TypeDescriptions.ITF_BARCODE]: 'InputBarcode',
  [TypeDescriptions.PDF_417_BARCODE]: 'InputBarcode',
  [TypeDescriptions.QR_CODE]: 'InputBarcode',
  [TypeDescriptions.UPCA_BARCODE]: 'InputBarcode',
  [TypeDescriptions.UPCE_BARCODE]: 'InputBarcode',
}

/** The control that edits a custom field of the data type. */
export function resolveInputType(dataType?: Pick<DataType, 'typeDescription'>) {
  // The description must match a constant exactly, including its case. An unknown one is logged
  // but doesn't throw, and the field is edited as plain text.
  const inputType = inputsByDescription[dataType?.typeDescription ?? '']
  if (!inputType) console.error(`Invalid TypeDescription "${dataType?.typeDescription}"`)
  return inputType ?? 'InputText'
}

interface ColumnFormat {
  type: string | null
  format: string | null
}

/**
 * Entities and objects have no format either, but stand here so that they aren't reported as
 * invalid names.
 */
const columnFormats: Record<string, ColumnFormat> = {
  [DataTypeNames.BOOLEAN]: { type: 'boolean', format: null },
  [DataTypeNames.COLLECTION]: { type: 'array', format: null },
  [DataTypeNames.DATETIME]: { type: 'date', format: 'g' },
  [DataTypeNames.TIMESPAN]: { type: 'date', format: 'g' },
  [DataTypeNames.DECIMAL]: { type: 'number', format: 'c2' },
  [DataTypeNames.DOUBLE]: { type: 'number', format: 'n' },
  [DataTypeNames.STRING]: { type: 'string', format: null },
  [DataTypeNames.BARCODE]: { type: 'barcode', format: null },
  [DataTypeNames.VANTREL_ENTITY]: { type: null, format: null },
  [DataTypeNames.OBJECT]: { type: null, format: null },
}

/** How lists show a column of the data type. */
export function resolveTypeAndFormat(dataType?: Pick<DataType, 'dataTypeName'>): ColumnFormat {
  // The result for a known name is the table's own object, shared by all callers: changing it
  // would change every later column of that type.
  const column = columnFormats[dataType?.dataTypeName ?? '']
  if (!column) console.error(`Invalid dataTypeName "${dataType?.dataTypeName}"`)
  return column ?? { type: null, format: null }
}
