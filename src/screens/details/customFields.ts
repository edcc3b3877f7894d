import { constants } from '../../core/constants'
import { getObjectValueFromApi, setStringValueForApi } from '../../core/fieldValues'
import type { EditMetadataEntry, Schema, SchemaProperty } from '../../core/schema'
import { resolveInputType } from '../../core/schemaFields'
import { useDataTypes } from '../../core/stores/dataTypes'
import { useFieldTypes } from '../../core/stores/fieldTypes'
import { camelCase } from '../../core/text'
import type { CustomFieldValue, DataRecord, DataValue, EntityCustomFieldValue } from '../../core/types'
import { deepCopy } from '../../core/values'

/** Where the record on the screen holds the value. */
export const customFieldKey = ({ customField }: EntityCustomFieldValue) =>
  customField.customFieldName.replaceAll(' ', '_')

async function completeFieldType({ fieldTypeId, fieldType }: EntityCustomFieldValue['customField']) {
  const found = fieldType ?? (await useFieldTypes().fetchFieldType(fieldTypeId))
  return { ...found, dataType: found.dataType ?? useDataTypes().dataType(found.dataTypeId) }
}

/** Reading the answer has made dates of the texts that look like one. */
const storedText = (value: DataValue) => (value instanceof Date ? value.toISOString() : value)

async function readValue(entry: EntityCustomFieldValue): Promise<CustomFieldValue> {
  const fieldType = await completeFieldType(entry.customField)
  const storedValue = storedText(entry.value)
  const isDate = fieldType.dataType?.dataTypeName === constants.DataTypes.DataTypeNames.DATETIME
  const value = getObjectValueFromApi(isDate ? entry.value : storedValue, fieldType.dataType)
  return { ...entry, customField: { ...entry.customField, fieldType }, value, storedValue }
}

export const readCustomFields = (content: EntityCustomFieldValue[]) => Promise.all(content.map(readValue))

/** The members that hold the values while the record is on the screen. */
export const customFieldMembers = (fields: CustomFieldValue[], keyOf = customFieldKey): DataRecord =>
  Object.fromEntries(fields.map((field) => [keyOf(field), deepCopy(field.value)]))

/** Leaves out a custom field that is named like a field of the record itself: it never takes its place. */
export const isAdded = (schema: Schema, editMetadata: EditMetadataEntry[]) => (field: CustomFieldValue) => {
  const name = customFieldKey(field)
  const property = schema.properties[name]
  const isOwnField = editMetadata.some(({ custom, fieldName }) => !custom && camelCase(fieldName) === name)
  return !isOwnField && (!property || !!property.isCustomField)
}

function propertyFor({ customField }: CustomFieldValue): SchemaProperty {
  const { customFieldName, fieldTypeId, fieldType } = customField
  return {
    isCustomField: true,
    title: customFieldName,
    inputType: resolveInputType(fieldType?.dataType),
    fieldTypeId,
    fieldType,
    listVisible: true,
    detailVisible: true,
    width: 150,
  }
}

/** Lets the form show the custom fields. */
export function addCustomFields({ properties }: Schema, fields: CustomFieldValue[]) {
  for (const field of fields) properties[customFieldKey(field)] ??= propertyFor(field)
}

/** What the service stores for the record. A value that nobody changed goes back exactly as it came. */
export function customFieldsForApi(
  fields: CustomFieldValue[],
  item: DataRecord,
  referencedEntityId: number,
  keyOf = customFieldKey,
) {
  return fields.map((field) => {
    const value = item[keyOf(field)]
    const isUnchanged = JSON.stringify(value) === JSON.stringify(field.value)
    const sent: DataRecord = { ...field, referencedEntityId }
    sent.value = isUnchanged ? field.storedValue : setStringValueForApi(value)
    delete sent.storedValue
    delete sent.customField
    if (field.availableCustomFieldValueId) {
      delete sent.availableCustomFieldValueId
      delete sent.availableCustomFieldValue
    }
    return sent
  })
}
