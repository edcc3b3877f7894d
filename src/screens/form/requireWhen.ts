/*
 * Works out from the record's present values which fields the requireWhen rules demand, then lays
 * the answers over the metadata. Changed entries are copies, so the metadata passed in stays as it
 * was.
 */
import type { EditMetadataEntry, Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { getObjectProperty } from '../../core/values'
import { fieldOf } from './Validator'

/** The edit metadata with the fields required that the schema's rules demand for what the record holds now. */
export function applyRequireWhen(editMetadata: EditMetadataEntry[], schema: Schema, record: DataRecord) {
  const required = new Map<string, boolean>()
  for (const [field, { rules }] of Object.entries(schema.properties)) {
    for (const { name, parameters } of rules ?? []) {
      if (name !== 'requireWhen') continue
      const isEqual = getObjectProperty(record, parameters.field) === parameters.value
      // If a field has several such rules, the last one decides.
      if (parameters.operator === 'eq') required.set(field.toLowerCase(), isEqual)
      if (parameters.operator === 'neq') required.set(field.toLowerCase(), !isEqual)
    }
  }
  if (!required.size) return editMetadata

  return editMetadata.map((entry) => {
    const isRequired = required.get(fieldOf(entry).toLowerCase())
    // An answer of false also lifts a demand that the entry had; fields without such a rule keep
    // theirs.
    return isRequired === undefined ? entry : { ...entry, required: isRequired }
  })
}
