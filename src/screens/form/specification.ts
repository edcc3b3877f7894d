import type { EditMetadataEntry, Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import type { ViewDefinition } from '../../core/views'

/** What the details screen hands to each specification view, beside the record. */
export interface SpecificationProps {
  schema: Schema
  view?: ViewDefinition
  readonly?: boolean
  editMetadata?: EditMetadataEntry[] | null
  /** The record that this one belongs to. */
  relatedItem?: DataRecord | null
}
