/*
 * Checks records against edit metadata and gathers messages under the names that the record uses.
 * validateForm passes over entries that don't show and hands each of the others to validateField,
 * which tests for a missing value first and only then asks the barcode renderer or the rules. Data
 * types and operators come from Pinia stores at the time of the call, so a Pinia must be active by
 * then.
 */
import { constants } from '../../core/constants'
import type { EditMetadataEntry, Schema, SchemaProperty, ValidationRule } from '../../core/schema'
import { useDataTypes } from '../../core/stores/dataTypes'
import { useRuleOperators } from '../../core/stores/ruleOperators'
import { camelCase, capitalize } from '../../core/text'
import type { DataRecord, DataValue } from '../../core/types'
import { BarcodeSymbology } from '../../widgets/barcode/BarcodeSymbology'
import { drawBarcode } from '../../widgets/barcode/drawBarcode'
import { checkRule, type NameOf, validationRules } from './validationRules'

const { BARCODE, DATETIME, DECIMAL, DOUBLE, STRING } = constants.DataTypes.DataTypeNames

interface ValidatorOptions {
  schema?: Schema
  /** The name of the record's key field, if not the schema's. */
  entityId?: string
  editMetadata: EditMetadataEntry[]
  /** What the control of a field calls a value. */
  nameOf?: (field: string, value: DataValue) => string | undefined
}

/**
 * The errors are null exactly when valid is true, never an empty object.
 */
export interface ValidationResult {
  valid: boolean
  /** The messages by field. */
  errors: Record<string, string[]> | null
}

/** Checks a record against what its edit metadata demands. */
export class Validator {
  readonly schema?: Schema
  readonly entityId?: string
  /**
   * Can be replaced, unlike the other members: validateForm reads it anew at each call.
   */
  editMetadata: EditMetadataEntry[]
  private readonly nameOf?: ValidatorOptions['nameOf']

  /**
   * With neither an entityId nor a schema, no field is taken for the key.
   */
  constructor({ schema, entityId = schema?.entityId, editMetadata, nameOf }: ValidatorOptions) {
    this.schema = schema
    this.entityId = entityId
    this.editMetadata = editMetadata
    this.nameOf = nameOf
  }

  validateForm(record: DataRecord): ValidationResult {
    const errors: Record<string, string[]> = {}
    for (const entry of this.editMetadata) {
      const field = fieldOf(entry)
      if (!this.isShown(field, entry)) continue
      const found = this.validateField(this.entityId, record[field], entry)
      // A single message and a list both end up as a list. Entries that share a field name add to
      // each other's messages instead of replacing them.
      if (found) errors[field] = [...(errors[field] ?? []), ...[found].flat()]
    }
    const valid = Object.keys(errors).length === 0
    return { valid, errors: valid ? null : errors }
  }

  /** One message when a required value is missing, otherwise those of the rules that it breaks. */
  validateField(entityId: string | undefined, value: DataValue, entry: EditMetadataEntry): string | string[] | null {
    const field = fieldOf(entry)
    // The key passes even when it is required and empty. Case is ignored, so an entry TaskId
    // matches the key taskId.
    if (field.toLowerCase() === entityId?.toLowerCase()) return null

    const { dataTypeId, dataType } = entry.fieldType
    // The store's data type comes before the one that the entry carries. If both are lacking, the
    // name is undefined and isMissing takes only null, undefined and an empty list for missing.
    const { dataTypeName, typeDescription } = useDataTypes().dataType(dataTypeId) ?? dataType ?? {}
    if (entry.required) {
      const message = Validator.validateRequiredFieldRule(field, value, dataTypeName, this.getSchemaProperty(field))
      if (message) return message
    }
    // An empty text goes on from here, and each rule decides whether to skip it.
    if (value === null || value === undefined) return null
    // What a barcode may hold is up to its symbology, not to rules.
    if (entry.custom && dataTypeName === BARCODE) return Validator.validateBarcode(value, typeDescription)

    const messages = Validator.validateRules(entry.validationRules ?? [], value, (one) => this.nameOf?.(field, one))
    return messages.length ? messages : null
  }

  getSchemaProperty(field: string): SchemaProperty | undefined {
    const name = camelCase(field)
    // The schema may spell its properties either way: Description is sought as description, then
    // as Description.
    return this.schema?.properties[name] ?? this.schema?.properties[capitalize(name)]
  }

  private isShown(field: string, { visible }: EditMetadataEntry) {
    if (!this.schema) return true
    const property = this.getSchemaProperty(field)
    // A field that the schema doesn't know shows by its own visible alone. For a known one
    // detailVisible has to be true; undefined isn't enough.
    return visible === true && (!property || property.detailVisible === true)
  }

  static createValidationRule(operatorName: string, ruleValue: DataValue): ValidationRule {
    const ruleOperator = useRuleOperators().ruleOperatorByName(operatorName)
    if (!ruleOperator) throw new Error('Cannot create validation rule')
    return { ruleOperatorId: ruleOperator.ruleOperatorId, ruleOperator, ruleValue }
  }

  static validateRequiredFieldRule(field: string, value: DataValue, dataTypeName?: string, property?: SchemaProperty) {
    // Comes before the data type is considered, under which 0 would be present. The match is
    // case-sensitive: assetId is caught, siteIds isn't.
    if (field.endsWith('Id') && value === 0) return 'Required'
    if (property?.inputType === 'InputDropDown' && property.multiple) {
      return !value || value.length === 0 ? 'Choose at least one' : null
    }
    return isMissing(value, dataTypeName) ? 'Required' : null
  }

  /** Nothing is wrong with any barcode until the renderer is there, which has the last word on it. */
  static validateBarcode(value: DataValue, typeDescription?: string) {
    return drawBarcode(BarcodeSymbology.getBarcodeTypeFromDataType(typeDescription), String(value)).fault ?? null
  }

  static validateRules(rules: ValidationRule[], value: DataValue, nameOf?: NameOf): string[] {
    // A rule whose operator can't be resolved is passed over, but a resolved operator without a
    // check throws, which also ends validateForm. Rules that hold add nothing to the list.
    return rules.flatMap((entry) => {
      const operator = useRuleOperators().operatorOf(entry)
      if (!operator) return []

      const rule = validationRules[operator.name]
      if (!rule) throw new Error(`Rule ${operator.name} not found. Cannot process ValidationRule.`)
      return checkRule(rule, value, entry.ruleValue, nameOf) ?? []
    })
  }
}

/** The name under which the record holds the entry's field. */
export const fieldOf = ({ fieldName, custom }: EditMetadataEntry) =>
  custom ? fieldName.replaceAll(' ', '_') : camelCase(fieldName)

function isMissing(value: DataValue, dataTypeName?: string) {
  if (value === null || value === undefined || (Array.isArray(value) && value.length === 0)) return true
  switch (dataTypeName) {
    case STRING:
      return value === ''
    case DATETIME:
      return !value || value === '1/1/0001' || (value instanceof Date && Number.isNaN(value.getTime()))
    case DOUBLE:
    case DECIMAL:
      // Only what can't be read as a number is missing: 'abc' is, while '' reads as 0 and isn't.
      return Number.isNaN(Number(value))
    default:
      // False and 0 are answers here, so a required yes-or-no field accepts false.
      return false
  }
}
