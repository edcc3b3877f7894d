import type { Schema, SchemaProperty } from '../../core/schema'
import { resolveInputType } from '../../core/schemaFields'
import type { FieldType } from '../../core/types'
import { deepCopy } from '../../core/values'
import {
  type CustomField,
  customFieldPrefix,
  fetchVisibleProperties,
  type TemplateSettingsModel,
} from './templateSettingsService'

/** A field that a template can govern: one of the records' own, or one that the fleet has added. */
export interface TemplateField {
  /** Own and custom fields can have the same ids. */
  key: string
  isCustomField: boolean
  fieldId: number
  /** By which the template's default value goes. */
  name: string
  title: string
  takesRules: boolean
  fieldType: FieldType
  /** What its control is handed. */
  property: SchemaProperty & { customFieldId?: number }
}

export const propertyKey = (entityPropertyId: number) => `property${entityPropertyId}`
export const customKey = (customFieldId: number) => `custom${customFieldId}`

/** The fields of the records' own, in the order in which forms show them. */
export function ownFields({ properties }: Schema, { entitySpecifications }: TemplateSettingsModel): TemplateField[] {
  const visible = fetchVisibleProperties(properties, deepCopy(entitySpecifications))
  return Object.entries(visible).map(([name, specification]) => ({
    key: propertyKey(specification.entityPropertyId),
    isCustomField: false,
    fieldId: specification.entityPropertyId,
    name,
    title: specification.title ?? name,
    takesRules: specification.isValidatable,
    fieldType: specification.fieldType,
    property: properties[name],
  }))
}

export const addedFields = (customFields: CustomField[]): TemplateField[] =>
  customFields.map(({ customFieldId, customFieldName, fieldType }) => {
    const title = customFieldName.replace(customFieldPrefix, '')
    return {
      key: customKey(customFieldId),
      isCustomField: true,
      fieldId: customFieldId,
      name: customFieldName,
      title,
      takesRules: true,
      fieldType,
      property: { title, inputType: resolveInputType(fieldType.dataType), fieldType, customFieldId },
    }
  })
