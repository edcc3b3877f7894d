import { type Kind, lowerFirst, upperFirst } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

export const templateId = ({ all }: Records, name: string) =>
  all('Template').find(({ templateName }) => templateName === name)?.templateId ?? null

export const isTemplated = ({ templates }: Kind) => Object.keys(templates).length > 0

/** A record that names none goes by the base template of its kind. */
export const templateOf = ({ all, find }: Records, { entityId }: Kind, { templateId }: Row) =>
  find('Template', templateId) ?? all('Template').find((one) => one.entityId === entityId && !one.parentTemplateId)

/** The service keeps texts: those of people as they are, everything else as JSON. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))

/**
 * Which custom fields the records of a template have, in their order. A template without any of its own has those of the
 * nearest one above it.
 */
export const customLinks = (records: Records, template?: Row): Row[] => {
  if (!template) return []
  const own = records.all('TemplateCustomField').filter((link) => link.templateId === template.templateId)
  if (!own.length) return customLinks(records, records.find('Template', template.parentTemplateId))
  return own.toSorted((one, other) => Number(one.ordinal) - Number(other.ordinal))
}

/** Names a field of records: one of their own, or one that the fleet has added. */
export interface FieldKey {
  isCustomField: boolean
  fieldId: unknown
}

export const hiddenMark = ({ all }: Records, templateId: unknown, { isCustomField, fieldId }: FieldKey) =>
  all('HiddenField').find(
    (hidden) =>
      hidden.templateId === templateId && hidden[isCustomField ? 'customFieldId' : 'entityPropertyId'] === fieldId,
  )

export const templateRules = ({ all }: Records, templateId: unknown, { isCustomField, fieldId }: FieldKey) =>
  all('ValidationRule').filter(
    (rule) => rule.templateId === templateId && rule.isCustomField === isCustomField && rule.fieldId === fieldId,
  )

export const customValueName = ({ customFieldName }: Row) => `CustomField:${customFieldName}`

export const defaultValue = ({ all }: Records, templateId: unknown, name: string) =>
  all('TemplateValue').find(
    (value) => value.templateId === templateId && String(value.templateValueName).toLowerCase() === name.toLowerCase(),
  )

export const propertyOf = ({ all }: Records, { entityId }: Kind, field: string) =>
  all('EntityProperty').find((one) => one.entityId === entityId && one.entityPropertyName === upperFirst(field))

/** The value of a field that a text stands for. */
const valueFrom = ({ fields, references }: Kind, name: string, text: unknown) => {
  const type = name in references ? 'number' : fields[name]?.type
  if (type === 'boolean') return String(text).toLowerCase() === 'true'
  return type === 'number' ? Number(text) : text
}

const codeLevels = ['systemCodeId', 'assemblyCodeId', 'componentCodeId']

/** What a default value makes of a record. All levels of a maintenance code can come under the last of them. */
export const fieldsFrom = (kind: Kind, valueName: unknown, text: unknown): Row => {
  const name = lowerFirst(String(valueName))
  if (name !== 'componentCodeId' || !String(text).startsWith('[')) return { [name]: valueFrom(kind, name, text) }
  const levels: unknown[] = JSON.parse(String(text))
  return Object.fromEntries(codeLevels.map((level, index) => [level, levels[index] ?? null]))
}

/** What the template lays down for the fields of a new record. */
export const templateDefaults = (records: Records, kind: Kind, row: Row): Row => {
  const template = templateOf(records, kind, row)
  const values = records.all('TemplateValue').filter(({ templateId }) => templateId === template?.templateId)
  const own = values.filter(({ templateValueName }) => !String(templateValueName).startsWith('CustomField:'))
  return Object.assign({}, ...own.map(({ templateValueName, value }) => fieldsFrom(kind, templateValueName, value)))
}

/** The records of that list which the template brings along, each with what it starts with. */
export const templateRows = ({ all }: Records, templateId: unknown, list: string): Row[] =>
  all('TemplateRow')
    .filter((row) => row.templateId === templateId && row.list === list)
    .map(({ item }) => JSON.parse(String(item)))
