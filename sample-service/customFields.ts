import { toUtc } from './conditions.ts'
import type { Kind } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** The name of a custom field inside a record. */
const columnOf = ({ customFieldName }: Row) => String(customFieldName).replaceAll(' ', '_')

/** The fields that a fleet has added to a kind of record. */
export const customFieldsOf = ({ entityId }: Kind, { all, present }: Records) =>
  all('CustomField')
    .filter((field) => field.entityId === entityId)
    .map((field) => ({ field: present('CustomField', field, 'FieldType.DataType'), column: columnOf(field) }))

export const customMetadataOf = (kind: Kind, records: Records) =>
  customFieldsOf(kind, records).map(({ field: { customFieldName, fieldType }, column }) => ({
    fieldName: customFieldName,
    visible: true,
    readonly: false,
    required: kind.fields[column]?.required ?? false,
    custom: true,
    fieldType,
    validationRules: [],
  }))

const customValueOf = ({ all }: Records, customFieldId: unknown, recordId: unknown) =>
  all('EntityCustomFieldValue').find(
    (one) => one.customFieldId === customFieldId && String(one.referencedEntityId) === String(recordId),
  )

const textOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))

/** One entry for each custom field; one that has no value yet has the key 0. */
export const customValuesOf = (kind: Kind, row: Row, records: Records) =>
  customFieldsOf(kind, records).map(({ field, column }) => {
    const initially = kind.fields[column]?.initially
    return {
      entityCustomFieldValueId: 0,
      customFieldId: field.customFieldId,
      referencedEntityId: row[kind.key],
      value: initially ? textOf(initially({})) : null,
      ...customValueOf(records, field.customFieldId, row[kind.key]),
      customField: field,
    }
  })

/** The service keeps texts: those of texts and barcodes as they are, everything else as JSON. */
const valueOf = (text: unknown, dataTypeName: unknown): unknown => {
  if (typeof text !== 'string' || /String|Barcode/.test(String(dataTypeName))) return text
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** A custom field with the record that has a value of it. */
export const placeOf = ({ kinds, find }: Records, customFieldId: unknown, recordId: unknown) => {
  const field = find('CustomField', customFieldId)
  const kind = kinds.find(({ entityId }) => entityId && entityId === field?.entityId)
  const record = kind && find(kind.name, recordId)
  return field && kind && record && { field, kind, record }
}

/** A record has one value of each custom field. Lists look for it in the record itself. */
export const keepCustomValue = (records: Records, customFieldId: unknown, recordId: unknown, sent: unknown) => {
  const value = toUtc(sent)
  const { find, add } = records
  const place = placeOf(records, customFieldId, recordId)
  if (!place) return undefined
  const { field, record } = place

  const type = find('DataType', find('FieldType', field.fieldTypeId)?.dataTypeId)
  record[columnOf(field)] = valueOf(value, type?.dataTypeName)
  const stored = customValueOf(records, customFieldId, recordId)
  return stored
    ? Object.assign(stored, { value })
    : add('EntityCustomFieldValue', { customFieldId, referencedEntityId: recordId, value })
}

/** Leaves the record without this value. */
export const forgetCustomValue = (records: Records, stored: Row) => {
  const place = placeOf(records, stored.customFieldId, stored.referencedEntityId)
  if (place) place.record[columnOf(place.field)] = null
  records.remove('EntityCustomFieldValue', stored.entityCustomFieldValueId)
}

/** Fills in custom fields by their names. */
export const keepCustomValues = (records: Records, { entityId }: Kind, recordId: unknown, values: Row) => {
  for (const [name, value] of Object.entries(values)) {
    const field = records.all('CustomField').find((one) => one.entityId === entityId && one.customFieldName === name)
    keepCustomValue(records, field?.customFieldId, recordId, textOf(value))
  }
}
