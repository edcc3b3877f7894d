import { schemaField } from '../../core/api/queryBuilder'
import { valueText } from '../../core/formats'
import type { Schema } from '../../core/schema'
import type { DataRecord, QuerySort } from '../../core/types'

/** The service writes "asset.year" as "AssetYear", or as "assetyear". */
const letters = (name: string) => name.replace(/[._]/g, '').toLowerCase()

/** What the records of a group have in common, by the `key` that it comes with: "Year: 2026, Month: 3". */
export function groupTitle(key: DataRecord, groupBy: QuerySort[], schema: Schema) {
  const titles = groupBy.map(({ field }) => {
    const path = schemaField(field, schema) ?? field
    const property = schema.properties[path]
    const name = Object.keys(key).find((name) => letters(name) === letters(field)) ?? ''
    return `${property?.title ?? path}: ${valueText(key[name], property) ?? 'none'}`
  })
  return titles.join(', ')
}
