import type { Schema } from './schema'
import type { CardParameters, DataRecord, QueryFilter, QueryOperation } from './types'

/** A screen as the service describes it. */
export interface CardDefinition {
  name: string
  title: string
  parameters?: CardParameters | null
  container?: ContainerLayout
  x?: number
  y?: number
  w?: number
  h?: number
}

/** The view that fills a card which is opened by itself. */
export const firstView = ({ container }: Pick<CardDefinition, 'container'>): ViewDefinition | undefined =>
  container?.rows[0]?.columns[0]?.view

/** Rows of cells, each with one view. Sizes are CSS lengths. */
export interface ContainerLayout {
  rows: { row?: string; height?: string; columns: ContainerCell[] }[]
  border?: boolean
  /** Whether a view that is larger than its cell scrolls; it is cut off otherwise. */
  overflow?: boolean
}

export interface ContainerCell {
  column?: string
  height?: string
  width?: string
  view?: ViewDefinition
}

/** One view: the component that shows it, and what that component reads. Whoever reads more of it declares that. */
export interface ViewDefinition {
  name?: string
  title?: string
  /** A view stored under that name takes this one's place. */
  definition?: string
  width?: string
  height?: string
  schema?: string | Schema
  /** Which formats it can be exported in. */
  type?: 'LIST' | 'DETAIL' | 'REPORT' | 'NONE'
  data?: ViewData
  parameters?: CardParameters
  /**
   * The card that opens a row of a list, and the row's field with the key, if not the schema's. A figure opens a list,
   * whose query may stand here.
   */
  details?: { view: string; key?: string; operation?: QueryOperation }
  barcode?: { enabled?: boolean; filterField?: string }
  mobile?: MobileListDefinition
  readonly?: boolean
  canRemove?: boolean
  showExport?: boolean
  useGetUrlOnly?: boolean
  hideCustomFields?: boolean
  displayValue?: string[]
  displayDefinedTitle?: boolean
  specificationsView?: string | { name: string; customSave?: CustomSave }
  specificationsCustomSave?: CustomSave
  views?: ViewBlock[]
  relationships?: Record<string, RelationshipDefinition>
  commands?: { name: string }[]
  events?: { onSave?: { rules?: { operator: string; field: string; card?: string }[] } }
  /** Entities, without "Vantrel.", whose changes make the record on screen old. */
  refreshes?: string[]
  relatedItem?: DataRecord
  /** What shows beside a table for the row that is chosen. */
  summary?: SummaryDefinition
}

/** A tile with one live figure. */
export interface FigureDefinition extends ViewDefinition {
  /** Stand above the figure, in place of the title. */
  subtitles?: string[]
  color?: string
  /** 1 marks it as urgent. */
  priority?: number
  /** The kind of record that it counts, without "Vantrel.". */
  entity?: string
  /** The field of the analytics that it shows. */
  field?: string
  /** Offers the saved queries for that kind of record. */
  searchAndSelect?: { entity?: string }
}

/** A list of figures. */
export interface AnalyticsDefinition extends ViewDefinition {
  /** Shows today's year alone, or its month. */
  currentYear?: boolean
  currentMonth?: boolean
  queryable?: boolean
  showSaveFilter?: boolean
  showSummary?: boolean
  canGroup?: boolean
  /** What stands above the list. */
  topSummaryDetail?: DataRecord
}

export interface SummaryDefinition {
  datasource?: { data: ViewData }
  container?: ContainerLayout
  /** The columns that the table keeps meanwhile. */
  listFields?: string[]
}

/** Where the records of a view live, and the query that goes with every read and save. */
export interface ViewData {
  service: string
  resource: string
  operation?: QueryOperation
  foreignKeyId?: string
}

/** True: the specification view saves by itself. Otherwise the names of its methods for the steps of a save. */
export type CustomSave = boolean | { preSave?: string; processSave?: string; postSave?: string }

/** A platform's name, or conditions on platform, record and rights. */
export type VisibilityRule =
  string | { platforms?: string | string[]; operation?: { filter: QueryFilter }; permissions?: string[] }

/** A part of the details screen beside the record's own fields. */
export interface ViewBlock {
  name: string
  title?: string
  position?: string
  showTitle?: boolean
  hidden?: VisibilityRule | VisibilityRule[]
  visible?: VisibilityRule | VisibilityRule[]
  lazyLoad?: boolean
  showAlways?: boolean
  relationship?: RelationshipDefinition
}

/** Records that belong to the one on screen. */
export interface RelationshipDefinition {
  title?: string
  /** Name of the schema of the related records. */
  model?: string
  schema?: Schema
  foreignKey?: string
  defaults: { operation: QueryOperation; url?: string }
  details?:
    | string
    | {
        view: string
        entityName?: string
        contentId?: string
        readonlyForeignKey?: boolean
        canUpdate?: boolean
      }
  inherits?: string[]
  mobile?: MobileListDefinition
  canAdd?: boolean | { operation: { filter: QueryFilter } }
  showAddButton?: boolean
}

/** How one row of a list looks, and what can be done with it. */
export interface MobileListDefinition {
  list?: { rows: RowLine[] }
  actions?: RowAction[]
  canAdd?: boolean
  canFilter?: boolean
  /** The card that Add opens in place of the details card. */
  customAdd?: string
  showColoredDisposition?: boolean
}

export interface RowLine {
  fields: RowField[]
  class?: string
}

export interface RowField {
  property?: string
  /** The field with the last name, where the property holds the first. */
  lastName?: string
  text?: string
  class?: string
}

export interface RowAction {
  /** Name of the component that runs it. */
  action: string
  icon?: string
  /** The row's field with the key of the record that it is about, if not the row's own. */
  entityId?: string
}
