import type { FunctionalComponent } from 'vue'
import type { EditMetadataEntry, Schema } from '../../core/schema'
import type { DataRecord, Entity } from '../../core/types'
import type { ViewBlock } from '../../core/views'

/** Creates one record, and sets up what hangs off it. */
export interface WizardDefinition {
  /** Of the new record. */
  schema: string
  /** Of the record from which the wizard is opened: the new one belongs to it. */
  dataItemSchema: string
  /** The first one creates the record. From then on there are the others, too. */
  steps: StepDefinition[]
}

interface StepDefinition {
  title: string
  /** Its component. */
  name: string
}

export type Step = FunctionalComponent<StepProps, StepEvents>
export interface StepProps {
  title: string
  view: ViewBlock
  /** The new record, which the first step edits in place. */
  item: DataRecord
  schema: Schema
  editMetadata: EditMetadataEntry[]
  entity: Entity
  entityId: number
  /** The record's key, once it is stored. */
  referencedEntityId?: number
}
export type StepEvents = {
  'set-valid': [valid: boolean]
  /** An editor with a Save of its own is open. */
  'disable-save': []
  'enable-save': []
}

/** What the Save of the wizard stores. Steps that don't expose this store everything at once. */
export interface StepSave {
  /** Rejects with the failure. */
  handleSaveClick: () => Promise<void>
  hasChanges?: () => boolean
}

/** By the names that views give them. */
export const wizards: Record<string, WizardDefinition | undefined> = {
  AddPartToStoreroomWizard: {
    schema: 'add-part-to-partstore',
    dataItemSchema: 'part-store',
    steps: [
      { title: 'General', name: 'NewStockSpecifications' },
      { title: 'Part Stocking Levels', name: 'PartStockingLevelsForPartWizardWrapper' },
      { title: 'Inventory Locations', name: 'InventoryLocations' },
      { title: 'GL Specifications', name: 'GlSpecifications' },
      { title: 'Barcodes', name: 'BarcodesList' },
    ],
  },
}
