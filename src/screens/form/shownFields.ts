import type { EditMetadataEntry, Schema, SchemaProperty } from '../../core/schema'
import { camelCase } from '../../core/text'
import type { DataRecord } from '../../core/types'
import { isRecord } from '../../core/values'
import { fieldOf } from './Validator'

/** Finds the entry of a schema's field. */
export function entryFinder(editMetadata: EditMetadataEntry[]) {
  const entries = new Map(editMetadata.map((entry) => [fieldOf(entry), entry]))
  return (field: string) => entries.get(field) ?? entries.get(camelCase(field))
}

/** The names of the fields that a form shows. The record's key is never among them. */
export function shownFields({ entityId, properties }: Schema, editMetadata: EditMetadataEntry[]) {
  const entryOf = entryFinder(editMetadata)
  return Object.entries(properties)
    .filter(([field, { detailVisible, inputType }]) => inputType && detailVisible !== false && field !== entityId)
    .map(([field]) => field)
    .filter((field) => entryOf(field)?.visible !== false)
}

export const isBarcode = ({ fieldType }: SchemaProperty) => /barcode/i.test(fieldType?.dataType?.dataTypeName ?? '')

/** The definition with the part of it laid over that a view gives for records opened from a related one. */
export function mergeDefinition<Definition extends DataRecord>(definition: Definition, part: DataRecord): Definition {
  const merged: DataRecord = { ...definition }
  for (const [name, value] of Object.entries(part)) {
    const own = merged[name]
    if (Array.isArray(value)) merged[name] = [...(own ?? []), ...value]
    else merged[name] = isRecord(value) ? mergeDefinition(own ?? {}, value) : value
  }
  return { ...definition, ...merged }
}
