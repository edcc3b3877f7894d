import type { EditMetadataEntry, Schema, SchemaProperty, ValidationRule } from '../../core/schema'
import { schemaToEditMetadata } from '../../core/schemaFields'
import type { DataRecord } from '../../core/types'
import { fieldOf, Validator } from './Validator'

export interface KnownForm {
  schema: Schema
  editMetadata: EditMetadataEntry[]
}

/** What one field asks for. It can't be left empty unless it says so, or does not show for now. */
export interface KnownField extends SchemaProperty {
  title: string
  inputType: string
  isOptional?: boolean
  validationRules?: ValidationRule[]
}

export const rule = (name: string, ruleValue: unknown): ValidationRule => ({
  ruleOperatorId: 0,
  ruleOperator: { ruleOperatorId: 0, name },
  ruleValue,
})

/**
 * The description of a form whose fields are known here, and not to the service. What it edits is never a stored record,
 * unless it names the key of one.
 */
export function formOf(name: string, fields: Record<string, KnownField>, entityId = 'noKey'): KnownForm {
  const entries = Object.entries(fields)
  const schema: Schema = {
    name,
    entityId,
    required: entries.filter(([, { isOptional, hidden }]) => !isOptional && !hidden).map(([field]) => field),
    properties: Object.fromEntries(entries.map(([field, property]) => [field, { ...property, detailVisible: true }])),
  }
  const editMetadata = schemaToEditMetadata(schema).map((entry) => {
    const { hidden, validationRules = [] } = fields[fieldOf(entry)]
    return { ...entry, validationRules: hidden ? [] : validationRules }
  })
  return { schema, editMetadata }
}

export const isFilledIn = (form: KnownForm, options: DataRecord) => new Validator(form).validateForm(options).valid
