import type { FunctionalComponent, VNodeProps } from 'vue'
import type { EditMetadataEntry, Schema, ValidationRule } from './schema'
import type { CardParameters, CustomFieldValue, DataRecord, DataValue, Entity } from './types'
import type { ViewBlock, ViewDefinition } from './views'

/*
 * The service's definitions name components, which the rooms offer with `registerComponents`. Here stands what each kind
 * of them is handed, and what it may tell: a component declares as much of it as it needs, with `inheritAttrs: false`.
 * Hosts look it up with `componentNamed<View>(…)`. What else lies between them is a context, in `contexts.ts`.
 */

/** Whoever shows it may also give it a `key` or `ref`, as any component. */
type Plug<Props, Events extends Record<string, unknown[]>> = FunctionalComponent<Props & VNodeProps, Events>

/** Fills a card, or one cell of it. */
export type View = Plug<ViewProps, ViewEvents>
export interface ViewProps {
  view: ViewDefinition
  /** What the card was opened with. A cell also finds the chosen row there, as `item`. */
  parameters?: CardParameters | null
}
export type ViewEvents = {
  'title-updated': [title: string]
  /** The card goes on with these: with the record that has just been created, or the figure that a tile shows. */
  'view-updated': [parameters: CardParameters]
}

/**
 * Shows one record in place of the plain form. It changes the record in place. The steps of a save that its definition
 * names are methods that it exposes.
 */
export type SpecificationView = Plug<SpecificationProps, SpecificationEvents>
export interface SpecificationProps {
  schema: Schema
  item: DataRecord
  view?: ViewDefinition
  readonly?: boolean
  /** With null nothing is checked. */
  editMetadata?: EditMetadataEntry[] | null
  /** The record that this one belongs to. */
  relatedItem?: DataRecord | null
  /** An editor that is opened in place is handed neither this nor the next two. */
  entity?: Entity
  parameters?: CardParameters
  customFields?: CustomFieldValue[]
}
export type SpecificationEvents = {
  /** Every field shows: Save is offered, and what stands below the form. */
  'form-ready': []
  'set-valid': [valid: boolean]
  /** Answers a step of the save. */
  'custom-save': [answer: CustomSaveAnswer]
}
export interface CustomSaveAnswer {
  type:
    | `pre-save-${'completed' | 'cancelled' | 'failed'}`
    | `process-save-${'completed' | 'failed'}`
    | `post-save-${'completed' | 'failed'}`
  params?: { error?: unknown }
}

/** Stands with others around the record of a details screen, in a `RecordBlock`. */
export type Block = Plug<BlockProps, BlockEvents>
export interface BlockProps {
  view: ViewBlock
  /** Its heading, which nobody else draws. */
  title?: string
  /** The record on screen. */
  item: DataRecord
  /** The record's kind, and its key once it is stored. */
  entityId: number
  referencedEntityId?: number
}
export type BlockEvents = {
  /** The block has changed the record on screen, which is read again. */
  refresh: []
}

/** Stands at the foot of a details screen, as a `CommandLink`. */
export type Command = Plug<CommandProps, CommandEvents>
export interface CommandProps {
  item: DataRecord
  view: ViewDefinition
}
export type CommandEvents = {
  refresh: []
  /** Another record is being made from this one, whose screen is covered meanwhile. */
  'work-order-activity': [isActive: boolean]
}

/** Runs beside a list for one of its rows. It fills a `SideWindow`, as a `screen` with a foot bar of its own. */
export type RowActionWindow = Plug<RowActionProps, RowActionEvents>
export interface RowActionProps {
  /** The row's record, as the list has read it. */
  item: DataRecord
  /** The kind of the record that the action is about, or the row's field that leads there; and the record's key. */
  entityId?: number | string
  referencedEntityId?: number
}
export type RowActionEvents = { 'close-action-window': [] }

/** Draws what is to be printed, out of sight, and opens it as a file. It is handed what its caller gives to `print`. */
export type Printout = Plug<DataRecord, PrintoutEvents>
export type PrintoutEvents = { printed: []; failed: [failure: unknown] }

/** Edits one field of a record, as its model. It is also handed whatever else the schema says of the field. */
export type FieldControl = Plug<FieldControlProps, FieldControlEvents>
/** What every control needs. */
export interface InputProps {
  /** The label; without one the control takes the whole width. */
  title?: string
  readonly?: boolean
}
export interface FieldControlProps extends InputProps {
  required?: boolean
  validationRules?: ValidationRule[] | null
  /** The field's name, its record, and the record's kind, as "WorkRequest". */
  field?: string
  item?: DataRecord
  entity?: string
  relatedItem?: DataRecord | null
  modelValue?: DataValue
}
export type FieldControlEvents = {
  'update:modelValue': [value: DataValue]
  /** The control can be used, and has filled in what it fills in by itself. */
  'input-ready': []
}
