import { type Clock, toUtc } from './conditions.ts'
import { validationRule } from './definitions/describe.ts'
import type { Kind } from './definitions/kind.ts'
import { Refusal } from './http.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'
import {
  customLinks,
  customValueName,
  defaultValue,
  type FieldKey,
  hiddenMark,
  isTemplated,
  templateOf,
  textOf,
} from './templates.ts'
import { complaint, withTemplate } from './validation.ts'

/** The name of a custom field inside a record. */
const columnOf = ({ customFieldName }: Row) => String(customFieldName).replaceAll(' ', '_')

/** The fields that a fleet has added to a kind of record. */
export const customFieldsOf = ({ entityId }: Kind, { all, present }: Records) =>
  all('CustomField')
    .filter((field) => field.entityId === entityId)
    .map((field) => ({ field: present('CustomField', field, 'FieldType.DataType'), column: columnOf(field) }))

const keyOf = ({ customFieldId }: Row): FieldKey => ({ isCustomField: true, fieldId: customFieldId })

/** The custom fields that this record has, as its template says. */
const customFieldsIn = (kind: Kind, row: Row, records: Records) => {
  const all = customFieldsOf(kind, records)
  if (!isTemplated(kind)) return all
  return customLinks(records, templateOf(records, kind, row))
    .filter((link) => !hiddenMark(records, link.templateId, keyOf(link)))
    .flatMap((link) => all.filter(({ field }) => field.customFieldId === link.customFieldId))
}

const demandsOf = (kind: Kind, row: Row, records: Records, field: Row, column: string) => {
  const required = kind.fields[column]?.required ?? false
  const own = { title: String(field.customFieldName), isHidden: false, required, readonly: false, rules: [] }
  return withTemplate(records, templateOf(records, kind, row)?.templateId, keyOf(field), own)
}

export const customMetadataOf = (kind: Kind, row: Row, records: Records) =>
  customFieldsIn(kind, row, records).map(({ field, column }) => {
    const { required, readonly, rules } = demandsOf(kind, row, records, field, column)
    return {
      fieldName: String(field.customFieldName),
      visible: true,
      readonly,
      required,
      custom: true,
      fieldType: field.fieldType,
      validationRules: rules.map(validationRule),
    }
  })

/** What a record without a value begins with, as a text. */
const initialTextOf = (records: Records, kind: Kind, row: Row, field: Row) => {
  const laidDown = defaultValue(records, templateOf(records, kind, row)?.templateId, customValueName(field))
  const initially = kind.fields[columnOf(field)]?.initially
  return laidDown?.value ?? (initially ? textOf(initially({}, records)) : null)
}

const customValueOf = ({ all }: Records, customFieldId: unknown, recordId: unknown) =>
  all('EntityCustomFieldValue').find(
    (one) => one.customFieldId === customFieldId && String(one.referencedEntityId) === String(recordId),
  )

/** One entry for each custom field; one that has no value yet has the key 0. */
export const customValuesOf = (kind: Kind, row: Row, records: Records) =>
  customFieldsIn(kind, row, records).map(({ field }) => ({
    entityCustomFieldValueId: 0,
    customFieldId: field.customFieldId,
    referencedEntityId: row[kind.key],
    value: row[kind.key] ? null : initialTextOf(records, kind, row, field),
    ...customValueOf(records, field.customFieldId, row[kind.key]),
    customField: field,
  }))

/** The service keeps texts: those of texts and barcodes as they are, everything else as JSON. */
const valueOf = (text: unknown, dataTypeName: unknown): unknown => {
  if (typeof text !== 'string' || /String|Barcode/.test(String(dataTypeName))) return text
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

const typeOf = ({ find }: Records, { fieldTypeId }: Row) =>
  find('DataType', find('FieldType', fieldTypeId)?.dataTypeId)?.dataTypeName

/** A custom field with the record that has a value of it. */
export const placeOf = ({ kinds, find }: Records, customFieldId: unknown, recordId: unknown) => {
  const field = find('CustomField', customFieldId)
  const kind = kinds.find(({ entityId }) => entityId && entityId === field?.entityId)
  const record = kind && find(kind.name, recordId)
  return field && record && { kind, field, record }
}

/** Refuses what the template of the record forbids. */
export const requireCustomValue = (records: Records, sent: Row, clock: Clock) => {
  const place = placeOf(records, sent.customFieldId, sent.referencedEntityId)
  if (!place) throw new Refusal(400, 'There is no such record or custom field.')
  const { kind, field, record } = place
  const type = typeOf(records, field)
  const demands = demandsOf(kind, record, records, field, columnOf(field))
  const before = customValueOf(records, field.customFieldId, sent.referencedEntityId)
  const laidDown = valueOf(initialTextOf(records, kind, record, field), type)
  const value = valueOf(toUtc(sent.value), type)
  const text = complaint(demands, value, { stored: valueOf(before?.value, type), laidDown }, clock)
  if (text) throw new Refusal(400, { [columnOf(field)]: [text] })
}

/** A record has one value of each custom field. Lists look for it in the record itself. */
export const keepCustomValue = (records: Records, customFieldId: unknown, recordId: unknown, sent: unknown) => {
  const value = toUtc(sent)
  const { add } = records
  const place = placeOf(records, customFieldId, recordId)
  if (!place) return undefined
  const { field, record } = place

  record[columnOf(field)] = valueOf(value, typeOf(records, field))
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

/** Under its new name, lists and templates go on finding what there is of the field. */
export const renameCustomField = (records: Records, field: Row, customFieldName: unknown) => {
  const renamed = { ...field, customFieldName }
  const kind = records.kinds.find(({ entityId }) => entityId && entityId === field.entityId)
  for (const record of kind ? records.all(kind.name) : []) {
    const { [columnOf(field)]: value } = record
    if (value === undefined) continue
    delete record[columnOf(field)]
    record[columnOf(renamed)] = value
  }
  for (const value of defaultsOf(records, field)) value.templateValueName = customValueName(renamed)
}

/** What templates lay down for the field. */
const defaultsOf = (records: Records, field: Row) =>
  records.all('TemplateValue').filter((value) => {
    const isOfKind = records.find('Template', value.templateId)?.entityId === field.entityId
    return isOfKind && value.templateValueName === customValueName(field)
  })

/** No template gives new records a choice that is gone. */
export const forgetChoice = (records: Records, { customFieldId, availableCustomFieldValueId }: Row) => {
  for (const value of defaultsOf(records, records.find('CustomField', customFieldId) ?? {})) {
    const chosen = valueOf(value.value, undefined)
    const kept = [chosen].flat().filter((id) => id !== availableCustomFieldValueId)
    if (!kept.length) records.remove('TemplateValue', value.templateValueId)
    else if (Array.isArray(chosen)) value.value = textOf(kept)
  }
}

/** Takes along what there is of the field in records and templates. */
export const removeCustomField = (records: Records, field: Row) => {
  const { customFieldId } = field
  const drop = (name: string, isOfField: (row: Row) => boolean) => {
    const { key } = records.kindNamed(name)
    for (const row of records.all(name).filter(isOfField)) records.remove(name, row[key])
  }
  for (const value of records.all('EntityCustomFieldValue')) {
    if (value.customFieldId === customFieldId) forgetCustomValue(records, value)
  }
  for (const name of ['AvailableCustomFieldValue', 'TemplateCustomField', 'HiddenField']) {
    drop(name, (row) => row.customFieldId === customFieldId)
  }
  drop('ValidationRule', (rule) => Boolean(rule.isCustomField) && rule.fieldId === customFieldId)
  for (const { templateValueId } of defaultsOf(records, field)) records.remove('TemplateValue', templateValueId)
}

/** Fills in custom fields by their names. */
export const keepCustomValues = (records: Records, { entityId }: Kind, recordId: unknown, values: Row) => {
  for (const [name, value] of Object.entries(values)) {
    const field = records.all('CustomField').find((one) => one.entityId === entityId && one.customFieldName === name)
    keepCustomValue(records, field?.customFieldId, recordId, textOf(value))
  }
}
