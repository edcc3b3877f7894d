/**
 * A record of the service, whose fields only its definitions know. The one place that says `any`: known records get
 * an interface with the fields that we read.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type DataRecord = Record<string, any>
/** A value of such a record, or an answer whose shape only its caller knows. */
export type DataValue = DataRecord[string]

export interface QueryCondition {
  /** Null, like the operator, while nothing is chosen yet. */
  field?: string | null
  operator?: string | null
  value?: unknown
  /** A dotted path into the record on the screen that fills `value`. */
  sourceValue?: string
  alternateField?: string | null
  alternateValue?: unknown
  /** Only for "eacharrayitemcontains": a path inside each element of the list. */
  property?: string
  logic?: string
}

export interface QueryFilter {
  logic?: string
  filters: (QueryFilter | QueryCondition)[]
}

export interface QuerySort {
  field: string
  dir?: string
  title?: string | null
  aggregates?: QueryAggregate[]
}

/** A total: the function works on the field, and the column shows its result. */
export interface QueryAggregate {
  title?: string | null
  aggregate?: string | null
  /** No field when records are only counted. */
  field?: string | null
  column?: string | null
  /** The analytics are asked in another way: for "Sum(cost)", under that name. */
  operation?: string
  fieldName?: string
  friendlyName?: string
}

export interface QueryExpansion {
  name: string
  expands?: QueryExpansion[]
}

/** The query of a list request. */
export interface QueryOperation {
  page?: number
  amount?: number
  filter?: QueryFilter
  orderBy?: QuerySort[]
  groupBy?: QuerySort[]
  expands?: QueryExpansion[]
  aggregates?: QueryAggregate[]
}

/** What a call to the service resolves with. */
export interface ApiResponse<Data = DataValue> {
  data: Data
  status: number
  headers: Record<string, string>
}

/** What a call rejects with: the answer of the service, or a failure of the way there, which has only a `message`. */
export interface ApiError {
  status?: number
  headers?: Record<string, string>
  data?: unknown
  message?: string
}

export interface Entity {
  entityId: number
  /** "Vantrel." and the entity's name. */
  entityName: string
  service: string
  resource: string
  friendlyName: string
  primaryKey: string
  isTemplated?: boolean
  customFieldsSupported?: boolean
  /** JSON text of the field paths that name a record. */
  displayValue?: string | null
  createPermissionName?: string | null
  readPermissionName?: string | null
  updatePermissionName?: string | null
  deletePermissionName?: string | null
}

/** What new records of an entity start from. The templates of one entity form a tree. */
export interface Template {
  templateId: number
  /** The entity's base template has no parent. */
  parentTemplateId?: number | null
  templateName: string
  entityId: number
  /** Records may be made from it. */
  allowEntityCreation?: boolean
}

export interface EntityAction {
  action: string
  itemId: number
  entityId: number
  entityName: string
  /** Who announced it, so that they can tell their own announcements. */
  source?: string
}

export interface DataType {
  dataTypeId: number
  dataTypeName: string
  typeDescription: string
}

export interface FieldType {
  fieldTypeId: number
  dataTypeId: number
  dataType?: DataType
}

/** A field of an entity's records, or a list of records that belong to them. */
export interface EntityProperty {
  entityPropertyId: number
  /** With a capital letter. */
  entityPropertyName: string
  entityId: number
  fieldType: FieldType
}

/** The value of one custom field on one record. */
export interface EntityCustomFieldValue {
  /** 0 until it is stored. */
  entityCustomFieldValueId: number
  customFieldId: number
  customField: { customFieldName: string; fieldTypeId: number; fieldType?: FieldType }
  value: DataValue
  referencedEntityId?: number
  availableCustomFieldValueId?: number | null
  availableCustomFieldValue?: DataRecord | null
}

/** A custom field's value with its type and, beside the text that the service stores, the value that screens use. */
export interface CustomFieldValue extends EntityCustomFieldValue {
  storedValue: DataValue
}

export interface Disposition {
  dispositionId: number
  dispositionName: string
  statusId: number
  status: { statusId: number; name: string }
}

/** The signed-in person, with the fields of the user account laid over. */
export interface CurrentUser {
  personId?: number
  firstName?: string
  lastName?: string
  siteId?: number
  photoDocumentId?: number | null
  isDriver?: boolean
  isTechnician?: boolean
  defaultLaborActivityId?: number
  username?: string
}

export interface UserPermission {
  name: string
  /** 1 object, 2 action, 3 card. */
  permissionTypeId: number
}

export interface Setting {
  settingId: number
  key: string
  value: string | null
  settingTypeId: number
  referencedEntityId?: number | null
  settingType?: SettingType
}

/** A setting that the service has not stored yet. */
export type NewSetting = Omit<Setting, 'settingId'> & { id: number }

export interface SettingType {
  settingTypeId: number
  type: string
}

export interface NavigationItem {
  name: string
  title: string
  icon?: string
  section?: string
  mobile?: boolean
  browser?: boolean
  favorite?: boolean
  id?: string
  custom?: boolean
  folder?: boolean
  items?: NavigationItem[]
  expanded?: boolean
  ordinal?: number
}

/** What people have set for a screen of figures, section by section. */
export interface CardConfiguration {
  cardConfigurationId?: number
  cardConfigurationSections: CardConfigurationSection[]
}

export interface CardConfigurationSection {
  sectionName: string
  /** JSON text that holds the `operation`. */
  query: { value: string | null }
}

/** What opens a card; carried in its address. */
export interface CardParameters {
  contentId?: number | null
  templateId?: number | null
  dataItem?: DataRecord | null
  relatedItem?: DataRecord
  relationshipEntityId?: number
  relationshipEntityIdName?: string
  readonlyForeignKey?: boolean
  inherits?: string[]
  readonly?: boolean
  operation?: QueryOperation
  filters?: QueryCondition[]
  /** The saved query that a list begins with, or what a cost summary is filtered by. */
  query?: { queryId?: number; name?: string } & Partial<CardConfiguration>
  queryId?: number | null
  ignoreSelectedQueryIdOnMount?: boolean
  openAdvancedFilter?: boolean
  schema?: string
  /** What a slice shows, by its fields, and the conditions that its records meet. */
  displayData?: { field: string; value: DataValue }[]
  filterData?: QueryCondition[]
  /** What the figure is called whose records a list shows. */
  figure?: string
  /** What the `item` is called that a figure is about. */
  itemName?: string
  detailsCard?: { name: string; parameters?: CardParameters }
  entity?: Entity
  entityId?: number
  item?: DataRecord
  value?: unknown
  relationship?: DataRecord
}
