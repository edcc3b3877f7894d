import { camelCase } from '../../../core/text'
import type { DataRecord } from '../../../core/types'
import { typedChanges } from '../../../screens/saving/typedChanges'

/** What the importer could not book, and beside it the same rows as the person corrects them. */
export interface RefusedRows {
  came: DataRecord[]
  rows: DataRecord[]
}

/** How rows of one kind are shown, and how they go back: those that nobody has touched as they came. */
export interface RowKind {
  unpack: (came: DataRecord) => DataRecord
  pack: (came: DataRecord, row: DataRecord) => DataRecord
}

/** What the person has changed since the row was like `before`. */
export const corrections = (row: DataRecord, before: DataRecord) =>
  typedChanges(row, { ...before, importMessage: row.importMessage, refused: row.refused })

/** The names of the fields that were wrong, as rows spell them. */
export const wrongFields = ({ importErrorField }: DataRecord) =>
  String(importErrorField ?? '')
    .split(';')
    .filter(Boolean)
    .map(camelCase)

/** The row as it goes to the service. What was wrong stays on the screen until the row has been tried again. */
export function withoutMessage({ ...row }: DataRecord): DataRecord {
  delete row.importAction
  return { ...row, importMessage: null }
}

/** Tells a row when it is read anew: nobody knows which of its fields is its key. */
const identity = (row: DataRecord) => JSON.stringify({ ...row, importMessage: null, importAction: null })

/**
 * Newly read rows. Those that were there before keep what the service doesn't have: corrections that it has not received,
 * and its own words once they were taken away for another try.
 */
export function takeRows(came: DataRecord[], { unpack }: RowKind, before?: RefusedRows): RefusedRows {
  const known = new Map<string, DataRecord[]>()
  before?.came.forEach((row, place) => {
    const key = identity(row)
    const corrected = before.rows[place]
    const kept = { importMessage: corrected.importMessage, ...corrections(corrected, unpack(row)) }
    known.set(key, [...(known.get(key) ?? []), kept])
  })
  const rows = came.map((row) => {
    const kept = known.get(identity(row))?.shift()
    return { ...unpack(row), ...kept, importMessage: row.importMessage || kept?.importMessage }
  })
  return { came, rows }
}
