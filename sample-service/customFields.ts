import type { Kind } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** The fields that a fleet has added to a kind of record, each with the name it has inside the record. */
export const customFieldsOf = ({ entityId }: Kind, { all, present }: Records) =>
  all('CustomField')
    .filter((field) => field.entityId === entityId)
    .map((field) => ({
      field: present('CustomField', field, 'FieldType.DataType'),
      column: String(field.customFieldName).replaceAll(' ', '_'),
    }))

export const customMetadataOf = (kind: Kind, records: Records) =>
  customFieldsOf(kind, records).map(({ field: { customFieldName, fieldType } }) => ({
    fieldName: customFieldName,
    visible: true,
    readonly: false,
    required: false,
    custom: true,
    fieldType,
    validationRules: [],
  }))

export const customValueOf = ({ all }: Records, customFieldId: unknown, recordId: unknown) =>
  all('EntityCustomFieldValue').find(
    (one) => one.customFieldId === customFieldId && String(one.referencedEntityId) === String(recordId),
  )

/** One entry for each custom field; one that has no value yet has the key 0. */
export const customValuesOf = (kind: Kind, row: Row, records: Records) =>
  customFieldsOf(kind, records).map(({ field }) => ({
    entityCustomFieldValueId: 0,
    customFieldId: field.customFieldId,
    referencedEntityId: row[kind.key],
    value: null,
    ...customValueOf(records, field.customFieldId, row[kind.key]),
    customField: field,
  }))
