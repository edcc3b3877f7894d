import { prepareItem } from '../../core/api/requestBody'
import { readDate } from '../../core/dates'
import { getObjectValueFromApi } from '../../core/fieldValues'
import type { Schema, SchemaProperty } from '../../core/schema'
import { templateMetadataSchema } from '../../core/schemaFields'
import { camelCase } from '../../core/text'
import type { DataRecord, DataValue, EntityProperty } from '../../core/types'
import { convertObjectProperties, deepCopy, stringToType } from '../../core/values'
import { collectionName, isCollection, type TemplateChildItem } from '../../screens/related/useTemplateChildren'
import { isSame } from '../../screens/saving/typedChanges'
import { customKey, propertyKey, type TemplateField } from './templateFields'
import {
  type CustomSpecification,
  type EntitySpecification,
  setValidationRules,
  type TemplateSettingsModel,
  type TemplateValue,
  type ValidationRuleRecord,
} from './templateSettingsService'

/** What a person changes of one field in a template. */
export interface FieldDraft {
  isHidden: boolean
  /** The place of a custom field among the others; null while it has none. */
  ordinal: number | null
  rules: ValidationRuleRecord[]
  /** What new records start with, as its control holds it. */
  value: DataValue
}

/** What a person changes of a template: all tabs of its panel edit this one record. */
export interface TemplateDraft {
  templateName: string
  allowEntityCreation: boolean
  fields: Record<string, FieldDraft>
  /** The records that a new one brings along. */
  rows: TemplateChildItem[]
}

/** What the service says of a template. */
export interface TemplateDescription {
  settings: TemplateSettingsModel
  fields: TemplateField[]
  /** The schemata of the records that a new one brings along. */
  schemata: Schema[]
}

/** 0 and "no" are no default values. Nor is a list in which nothing is chosen. */
export const isNoDefault = (value: DataValue): boolean => !value || (Array.isArray(value) && value.every(isNoDefault))

const isCode = ({ inputType }: SchemaProperty) => inputType === 'InputNineDigitOptional'

/** The service keeps default values as texts. */
function readDefault({ inputType, type, multiple }: SchemaProperty, stored: DataValue): DataValue {
  if (stored === null || stored === undefined || stored === '') return null
  if (inputType === 'InputBoolean') return String(stored).toLowerCase() !== 'false'
  if (inputType === 'InputCustomSpecDropDown' || multiple) return getObjectValueFromApi(stored)
  // Stored by itself, an instant is kept as JSON text.
  if (inputType === 'InputDateTime') return readDate(getObjectValueFromApi(stored))
  if (type === 'integer') return Number.parseInt(stored)
  if (type === 'float') return Number.parseFloat(stored)
  const isNumber = type === 'number' || ['InputNumber', 'InputCurrency', 'InputState'].includes(inputType ?? '')
  return isNumber ? Number(stored) : stored
}

const codeLevels = ['systemcodeid', 'assemblycodeid', 'componentcodeid']
const levelOf = ({ entityPropertyName }: EntitySpecification) => codeLevels.indexOf(entityPropertyName.toLowerCase())

/** One control chooses the maintenance code, of which a template keeps each level. The last may also hold all of them. */
function readCode({ entitySpecifications }: TemplateSettingsModel): (number | null)[] {
  const levels = codeLevels.map((_, level) => {
    const stored = entitySpecifications.find((specification) => levelOf(specification) === level)?.defaultValue?.value
    return getObjectValueFromApi(stored)
  })
  const whole = levels.find((level) => Array.isArray(level)) ?? levels
  return codeLevels.map((_, level) => Number(whole[level]) || null)
}

type Specification = EntitySpecification | CustomSpecification

const keyOf = (specification: Specification) =>
  'customFieldId' in specification
    ? customKey(specification.customFieldId)
    : propertyKey(specification.entityPropertyId)

/** What the template says of the field; nothing of a custom field that it lacks. */
export const specificationOf = (
  { entitySpecifications, customSpecifications }: TemplateSettingsModel,
  { key }: TemplateField,
): Specification | undefined =>
  [...entitySpecifications, ...customSpecifications].find((specification) => keyOf(specification) === key)

const listName = ({ entityPropertyName }: { entityPropertyName: string }) =>
  entityPropertyName.charAt(0).toLowerCase() + entityPropertyName.slice(1)

export const rowsOf = (
  { data }: TemplateSettingsModel['collectionDefaults'],
  property: Pick<EntityProperty, 'entityPropertyName'>,
) => data.flatMap((lists) => lists[listName(property)] ?? [])

/** The service may keep numbers and switches as texts. */
function withTypes(row: DataRecord, { properties = {} }: Partial<Schema> = {}): DataRecord {
  const typed = Object.entries(row).map(([name, value]) => {
    const { type = 'string' } = properties[name] ?? {}
    if (typeof value !== 'string' || type === 'string') return [name, value]
    return [name, value.trim() === '' ? null : stringToType(value, type)]
  })
  return Object.fromEntries(typed)
}

function readRows({ collectionDefaults }: TemplateSettingsModel, schemata: Schema[]): TemplateChildItem[] {
  return collectionDefaults.metadata.filter(isCollection).flatMap((property) => {
    const schemaName = collectionName(property)
    const schema = schemata.find(({ name }) => name === templateMetadataSchema(schemaName))
    return rowsOf(collectionDefaults, property).map((row, index) => ({
      schemaName,
      uuid: `${listName(property)} ${index}`,
      item: withTypes(convertObjectProperties(deepCopy(row), camelCase), schema),
    }))
  })
}

/** What the panel shows of a template's settings. A custom field that the template lacks counts as hidden. */
export function readDraft({ settings, fields, schemata }: TemplateDescription): TemplateDraft {
  const model = deepCopy(settings)
  setValidationRules(model.entitySpecifications, model.customSpecifications)
  const draftOf = (field: TemplateField): FieldDraft => {
    const specification = specificationOf(model, field)
    const { property } = field
    return {
      isHidden: specification?.isHidden ?? true,
      ordinal: specification && 'ordinal' in specification ? specification.ordinal : null,
      rules: specification?.validationRules ?? [],
      value: isCode(property) ? readCode(model) : readDefault(property, specification?.defaultValue?.value),
    }
  }
  return {
    templateName: model.templateName,
    allowEntityCreation: Boolean(model.allowEntityCreation),
    fields: Object.fromEntries(fields.map((field) => [field.key, draftOf(field)])),
    rows: readRows(model, schemata),
  }
}

/** Names what others have changed meanwhile. */
export const draftSchema = (fields: TemplateField[]): Schema => ({
  name: 'template-settings',
  properties: {
    templateName: { title: 'Name' },
    allowEntityCreation: { title: 'Allow Entity Creation' },
    rows: { title: 'Related Items' },
    ...Object.fromEntries(
      fields.flatMap(({ key, title }) =>
        Object.entries({
          isHidden: 'Hidden?',
          ordinal: 'Order',
          rules: 'Validation rules',
          value: 'Default Value',
        }).map(([part, name]) => [`fields.${key}.${part}`, { title: `${title}: ${name}` }]),
      ),
    ),
  },
})

/** The custom fields that the template lacks, but something is laid down for. */
export const fieldsToLink = (settings: TemplateSettingsModel, draft: TemplateDraft, fields: TemplateField[]) =>
  fields.filter((field) => {
    const { isHidden, ordinal, rules, value } = draft.fields[field.key]
    const isAskedFor = !isHidden || ordinal !== null || rules.length > 0 || !isNoDefault(value)
    return isAskedFor && !specificationOf(settings, field)
  })

function rowsToSend({ collectionDefaults: { metadata, data } }: TemplateSettingsModel, rows: TemplateChildItem[]) {
  const collections = metadata.filter(isCollection)
  const known = new Set(collections.map(listName))
  const lists = new Map<string, DataRecord[]>()
  for (const { schemaName, item } of rows) {
    const collection = collections.find((property) => collectionName(property) === schemaName)
    if (!collection) continue
    const name = listName(collection)
    lists.set(name, [...(lists.get(name) ?? []), { ...prepareItem(item), editMetadata: null }])
  }
  // What no panel shows stays as it is.
  const others = data.flatMap((stored) => {
    const unknown = Object.entries(stored).filter(([name]) => !known.has(name))
    return unknown.length ? [Object.fromEntries(unknown)] : []
  })
  return [...[...lists].map(([name, items]) => ({ [name]: items })), ...others]
}

export const newTemplateValue = (templateValueName: string, templateId: number): TemplateValue => ({
  templateValueId: 0,
  templateValueName,
  templateId,
  value: null,
})

/** The settings as Save sends them: what nobody has changed goes back as it came. */
export function settingsToSend(description: TemplateDescription, draft: TemplateDraft): TemplateSettingsModel {
  const { settings, fields } = description
  const before = readDraft(description)
  const fieldOf = new Map(fields.map((field) => [field.key, field]))

  const defaultOf = (stored: TemplateValue | null, name: string, value: DataValue): TemplateValue | null => {
    if (isNoDefault(value)) return null
    return { ...(stored ?? newTemplateValue(name, settings.templateId)), value, editMetadata: null }
  }
  const code = fields.find(({ property }) => isCode(property))
  const codeIsChanged = code && !isSame(draft.fields[code.key].value, before.fields[code.key].value)

  function withDraft<Known extends Specification>(specification: Known): Known {
    const { defaultValue } = specification
    const level = 'entityPropertyName' in specification ? levelOf(specification) : -1
    const key = keyOf(specification)
    const field = fieldOf.get(key)
    if (!field) {
      if (!codeIsChanged || level < 0 || !('entityPropertyName' in specification)) return specification
      const value = draft.fields[code.key].value[level]
      return { ...specification, defaultValue: defaultOf(defaultValue, specification.entityPropertyName, value) }
    }
    const { isHidden, ordinal, rules, value } = draft.fields[key]
    // A default value whose choice is gone is sent as none, though nobody has touched it.
    const isUnchanged = isSame(value, before.fields[key].value) && defaultValue?.value !== null
    return {
      ...specification,
      isHidden,
      ...('ordinal' in specification && { ordinal: ordinal ?? specification.ordinal, customField: null }),
      validationRules: rules,
      defaultValue: isUnchanged ? defaultValue : defaultOf(defaultValue, field.name, value),
    }
  }

  const { collectionDefaults } = settings
  const hasOtherRows = !isSame(draft.rows, before.rows)
  return deepCopy({
    ...settings,
    templateName: draft.templateName,
    allowEntityCreation: draft.allowEntityCreation,
    entitySpecifications: settings.entitySpecifications.map(withDraft),
    customSpecifications: settings.customSpecifications.map(withDraft),
    collectionDefaults: {
      ...collectionDefaults,
      data: hasOtherRows ? rowsToSend(settings, draft.rows) : collectionDefaults.data,
    },
  })
}
