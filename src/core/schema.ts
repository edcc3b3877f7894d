import type { DataRecord, DataType, FieldType, QueryOperation } from './types'

/** What a screen needs to know of one kind of record, as the service describes it. */
export interface Schema {
  /** Lower case with hyphens, as "work-order". */
  name: string
  /** What people call one such record. */
  title?: string
  /** The entity's name without "Vantrel.". */
  entity?: string
  entityName?: string
  /** The NAME of the record's key field. */
  entityId?: string
  service?: string
  resource?: string
  relationshipEntityName?: string
  /** Stands before the fields of a row in lists. */
  entityPrefix?: string
  required?: string[]
  /** By field; a field of a nested record goes by its dotted path. In the order in which they show. */
  properties: Record<string, SchemaProperty>
}

/** One field. Its control is handed all of it, with whatever else the service says. */
export interface SchemaProperty {
  title?: string
  /** The control that edits the field; one without it shows in no form. */
  inputType?: string
  /** Takes the place of `type` for the control. */
  inputSubType?: string
  type?: string
  format?: string
  detailVisible?: boolean
  listVisible?: boolean
  /** Set by the rules of a specification view: the field is there, but does not show for now. */
  hidden?: boolean
  readonly?: boolean
  required?: boolean
  multiple?: boolean
  clearable?: boolean
  resource?: InputResource
  data?: unknown[]
  rules?: SchemaRule[]
  width?: number
  isCustomField?: boolean
  fieldTypeId?: number
  fieldType?: FieldType
  /** For a column of lists: the custom field that it shows. */
  customField?: ListedCustomField

  // For the control alone.
  placeholder?: string
  min?: number
  maxLength?: number
  options?: { label: string; value: unknown }[]
  openImmediately?: boolean
  /** The fields of a look-up's `data` that are its value and its label. */
  valueName?: string
  displayValueName?: string
  /** Finds the chosen record through the list, where the service has no read by id. */
  alternateValueFetch?: boolean
}

export interface ListedCustomField {
  customFieldId: number
  customFieldName: string
  fieldType: { dataType: DataType }
}

/** "requireWhen": the field is required while another one holds (or doesn't hold) a value. */
export interface SchemaRule {
  name: string
  parameters: { field: string; operator: string; value: unknown }
}

/** Part of a label: a field of the option, or a fixed text. */
export interface LabelPart {
  field?: string
  text?: string
  style?: string
}

/** Where a look-up field finds its options, and how it shows them. */
export interface InputResource {
  service?: string
  resource?: string
  /** The option's field that becomes the value, and the one that is shown. */
  value?: string
  text?: string
  labels?: { selected?: { fields: LabelPart[] }; rows?: { columns: LabelPart[] }[] }
  secondaryDisplayValues?: (string | { field: string; label?: string; style?: string })[]
  operation?: QueryOperation
  /** Fixed options: nothing is read. */
  data?: DataRecord[]
  /** Asked when the main query finds nothing. */
  alternate?: { operation?: QueryOperation; value?: string; text?: string }
  /** Names of dispositions that can't be chosen. */
  suppressedDispositions?: string[]
  /** What a field that holds a query asks for. */
  schema?: string | Schema
  allowCreate?: boolean
  showDetail?: boolean
  detailsCard?: string
}

/** What the signed-in person may see and change in one field of one record. */
export interface EditMetadataEntry {
  /** In Pascal case; a custom field's own name as it is. */
  fieldName: string
  visible?: boolean
  readonly?: boolean
  required?: boolean
  custom?: boolean
  fieldType: { dataTypeId: number; dataType?: DataType }
  validationRules?: ValidationRule[]
}

export interface ValidationRule {
  ruleOperatorId: number
  ruleOperator?: { ruleOperatorId: number; name: string }
  ruleValue: unknown
}
