import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { getObjectValueFromApi, setStringValueForApi } from '../../core/fieldValues'
import type { Schema, SchemaProperty, ValidationRule } from '../../core/schema'
import type { DataRecord, DataValue, EntityProperty, FieldType, Template } from '../../core/types'

/** What a template gives one field of new records. */
export interface TemplateValue {
  /** 0 until it is stored. */
  templateValueId: number
  /** The name of a field, or "CustomField:" with that of one that the fleet has added. */
  templateValueName: string
  templateId: number
  value: DataValue
  template?: DataRecord | null
  editMetadata?: DataValue
}

/** A rule of a template for one field. */
export interface ValidationRuleRecord extends Omit<ValidationRule, 'ruleOperatorId' | 'ruleOperator'> {
  /** 0 until it is stored. */
  validationRuleId: number
  /** Null until it is chosen. */
  ruleOperatorId: number | null
  ruleOperator?: ValidationRule['ruleOperator'] | null
  templateId: number
  template?: DataRecord | null
  enabled: boolean
  isCustomField: boolean
  fieldId: number
}

/** What a template says of one field. */
interface FieldSettings {
  isHidden: boolean
  validationRules: ValidationRuleRecord[]
  defaultValue: TemplateValue | null
}

export interface EntitySpecification extends EntityProperty, FieldSettings {
  isValidatable: boolean
}

export interface CustomField {
  customFieldId: number
  customFieldName: string
  entityId: number
  fieldTypeId: number
  fieldType: FieldType
  isValidatable?: boolean
}

/** Says that records of the template have this custom field. */
export interface TemplateCustomField {
  templateCustomFieldId: number
  customFieldId: number
  templateId: number
  ordinal: number
}

export interface CustomSpecification extends TemplateCustomField, FieldSettings {
  customField: CustomField | null
}

export interface CollectionProperty extends EntityProperty {
  templateApplicableProperties?: { entityId: number }[]
}

export interface TemplateSettingsModel extends Pick<Template, 'templateId' | 'templateName' | 'allowEntityCreation'> {
  entitySpecifications: EntitySpecification[]
  customSpecifications: CustomSpecification[]
  collectionDefaults: {
    metadata: CollectionProperty[]
    /** The records that a new one brings along, by the names of their lists. */
    data: Record<string, DataRecord[]>[]
  }
}

export const withDataType = [{ name: 'FieldType', expands: [{ name: 'DataType' }] }]

const schemaNames: Record<string, string> = { 'Vantrel.PM': 'preventative-maintenance' }

/** "Vantrel.WorkOrder" has the schema "work-order". */
function schemaName(entityName: string) {
  const words = entityName.replace(/^Vantrel\./, '').match(/[A-Z][^A-Z]*/g)
  if (!words) throw new Error(`Cannot fetch schema for unknown Entity ${entityName}`)
  return schemaNames[entityName] ?? words.join('-').toLowerCase()
}

export async function fetchSchemaFromEntityName(entityName: string): Promise<Schema> {
  return (await ApiService.fetchSchema(schemaName(entityName))).data
}

export async function fetchTemplateSettings(templateId: number) {
  return (await ApiService.get<TemplateSettingsModel>(`/entities/templates/${templateId}/settings`)).data
}

export type VisibleProperty = EntitySpecification & SchemaProperty

/** The fields that a template can govern, by their names in the schema, whose description is laid over each. */
export function fetchVisibleProperties(properties: Schema['properties'], specifications: EntitySpecification[]) {
  const visible: Record<string, VisibleProperty> = {}
  for (const [name, property] of Object.entries(properties)) {
    const isShown = property.detailVisible === true && property.inputType !== 'InputPhoto'
    if (!isShown || name.includes('.') || name === 'templateId') continue
    const specification = specifications.find(
      ({ entityPropertyName }) => entityPropertyName.toLowerCase() === name.toLowerCase(),
    )
    if (specification) visible[name] = Object.assign(specification, property)
  }
  return visible
}

export const customFieldPrefix = 'CustomField:'

/** The custom fields of a kind of record, under the names by which templates know them. */
export async function fetchCustomFields(entityId: number) {
  const { data } = await ApiService.fetchItemList<CustomField[]>('entities', 'customfields', {
    filter: allOf(equals('entityId', entityId)),
    expands: withDataType,
  })
  return data.map((field) => ({
    ...field,
    customFieldName: customFieldPrefix + field.customFieldName,
    isValidatable: true,
  }))
}

/** The service keeps the values of rules as JSON text, or as plain text. */
export function readRuleValue(rule: ValidationRuleRecord) {
  const read = getObjectValueFromApi(rule.ruleValue)
  // "1.0" is the beginning of a name: as a number, it would go back as "1".
  const isText = typeof read === 'number' && String(read) !== String(rule.ruleValue)
  if (!isText) rule.ruleValue = read
  return rule
}

/** The rules of all these fields, with their values read. */
export const setValidationRules = (...specifications: FieldSettings[][]) =>
  specifications.flat().flatMap(({ validationRules }) => validationRules.map(readRuleValue))

export function saveTemplateSettings(model: TemplateSettingsModel) {
  for (const { defaultValue, validationRules } of [...model.entitySpecifications, ...model.customSpecifications]) {
    if (defaultValue) defaultValue.template = null
    for (const rule of validationRules) Object.assign(rule, { ruleOperator: null, template: null })
  }
  return ApiService.updateItemResource('entities', 'templates', model.templateId, 'settings', model)
}

/** Resolves with the record as it is stored. An empty value is none: what there was of it is deleted. */
export async function saveTemplateValue(record: TemplateValue): Promise<TemplateValue | undefined> {
  record.value = setStringValueForApi(record.value)
  const resource = ['entities', 'templatevalues'] as const
  const { templateValueId: id, value } = record
  if (value) {
    const { data } = id
      ? await ApiService.updateItem<TemplateValue>(...resource, id, record)
      : await ApiService.createItem<TemplateValue>(...resource, record)
    return data
  }
  if (id) await ApiService.deleteItem(...resource, id)
}
