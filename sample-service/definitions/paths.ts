import { type Kind, kindNamed } from './kind.ts'

export const same = (one: string, other: string) =>
  one.length === other.length && one.toLowerCase() === other.toLowerCase()

/** A field as it is really spelled: callers use any letter case. */
export const spelling = (row: object, name: string) =>
  name in row ? name : Object.keys(row).find((key) => same(key, name))

/** Each foreign key with the kind it leads to. */
const foreignKeysOf = ({ fields, references }: Kind): Record<string, string> => ({
  ...references,
  ...Object.fromEntries(Object.entries(fields).flatMap(([name, { to }]) => (to ? [[name, to]] : []))),
})

/** Where a name inside such a record leads: along its own foreign key, or back along that of another kind. */
export const relationOf = (kind: Kind, name: string, kinds: Kind[]) => {
  const foreignKeys = foreignKeysOf(kind)
  const field = spelling(foreignKeys, `${name}Id`)
  if (field) return { name: field.slice(0, -2), kind: kindNamed(foreignKeys[field], kinds), field }
  const owned = kinds.find((other) => same(other.resource, name) && foreignKeysOf(other)[kind.key] === kind.name)
  return owned && { name: owned.resource, kind: owned, field: undefined }
}

/** Whether such a record, or one that it leads to, holds the field at the path. */
export const hasField = (kind: Kind, path: string, kinds: Kind[]): boolean => {
  const { key, fields, references, columns, shownBy } = kind
  if ([key, ...shownBy].includes(path) || path in { ...fields, ...references, ...columns }) return true
  const [name, ...rest] = path.split('.')
  const relation = rest.length > 0 && relationOf(kind, name, kinds)
  return Boolean(relation && hasField(relation.kind, rest.join('.'), kinds))
}
