import { schemaField } from '../../core/api/queryBuilder'
import type { Schema, SchemaProperty } from '../../core/schema'
import { inOurSpelling } from '../../inputs/inOurSpelling'
import { recordSource } from './values/recordSource'

/** The fields that a query can name, by their titles. Ids stand behind the fields that show their records. */
export function fieldChoices({ properties }: Schema, allowed?: string[] | null) {
  return Object.entries(properties)
    .filter(([name]) => !name.endsWith('Id') && (!allowed || allowed.includes(name)))
    .map(([name, { title }]) => ({ name, title: title || name, order: (title || name).toLowerCase() }))
    .sort((one, other) => Number(one.order > other.order) - Number(one.order < other.order))
    .map(({ name, title }) => ({ name, title }))
}

export function fieldTitle(schema: Schema, name?: string | null) {
  const field = schemaField(name, schema)
  return (field && schema.properties[field].title) || field || name || ''
}

export interface FilterField {
  /** Its name in the schema. */
  name: string
  property: SchemaProperty
  /** The id of the record that the field belongs to, when a value is chosen through it. */
  id?: { name: string; property: SchemaProperty }
}

/** What a condition's field is in the schema. */
export function filterField(schema: Schema, name?: string | null): FilterField | undefined {
  const field = schemaField(name, schema)
  if (!field) return undefined
  const id = idNameOf(schema, field)
  const source = id ? recordSource(id, inOurSpelling(schema.properties[id])) : undefined
  return {
    name: field,
    property: inOurSpelling(schema.properties[field]),
    id: id && source ? { name: id, property: source } : undefined,
  }
}

/** "asset.site.name" shows the record behind "asset.siteId". */
function idNameOf({ properties }: Schema, field: string) {
  if (field.endsWith('Id')) return field
  const path = field.split('.')
  if (path.length === 1) return undefined
  const own = `${path.slice(0, -1).join('.')}Id`
  if (Object.hasOwn(properties, own)) return own
  const [first] = path
  const id = `${path.at(-2)}Id`
  return Object.keys(properties).find((name) => name.includes(first) && name.includes(id))
}
