import { expandsFor, schemaOf } from './describe.ts'
import { type Condition, type Kind, kebab, kindNamed, spaced } from './kind.ts'
import { hasField } from './paths.ts'

/** Records that belong to the one on screen. */
export interface Related {
  /** The kind of record that it lists. */
  lists: string
  /** Their field, or a path as "timeManager.personId", that leads to the record on screen. Left out, all are listed. */
  by?: string
  title?: string
  /** Leaves out the others. */
  where?: Condition[]
  /** The lines of one row, each with its fields, which a name may precede. Left out, a row shows the record's name. */
  rows?: string[][]
  orderBy: string
  dir?: 'asc' | 'desc'
  groupBy?: string
  /** Where the records are read, if not as their own resource; "@assetId" is that field of the record on screen. */
  url?: string
  /** The card that a row opens, if not that of its kind. */
  opens?: string
  /** The field of a row with the key of the record that opens, if not the row's own. */
  key?: string
  /** What a new one takes over from the record on screen. */
  inherits?: string[]
  /** False where such records come into being in another way. */
  canAdd?: boolean
}

/** The card that shows one record of the kind. */
export const detailsName = (kind: string) => `${kebab(kind)}-details`

/** A path, or one with what the row calls its value before it, as "Due: dueDate". */
const rowField = (described: string) => {
  const [property, ...name] = described.split(' ').toReversed()
  return { property, ...(name.length && { text: name.toReversed().join(' ') }) }
}

/** The lines of one row; the first is its title. */
export const rowLines = (rows: string[][]) =>
  rows.map((fields, index) => ({
    fields: fields.map((field) => ({ ...rowField(field), ...(!index && { class: 'title' }) })),
  }))

/** A misspelt field would leave a list, or one of its columns, empty without a word. */
export const requireFields = (
  kind: Kind,
  kinds: Kind[],
  rows: string[][] = [],
  sought: (string | undefined)[] = [],
) => {
  const { properties } = schemaOf(kind, kinds)
  const shown = rows.flat().map((field) => rowField(field).property)
  const unknown =
    shown.find((field) => !(field in properties)) ?? sought.find((path) => path && !hasField(kind, path, kinds))
  if (unknown) throw new Error(`Lists of ${kind.name} know no field "${unknown}".`)
}

export const titleOf = ({ title, lists }: Related) => title ?? `${spaced(lists)}s`

export const relationship = (related: Related, kinds: Kind[]) => {
  const { lists, by, where = [], rows, orderBy, dir = 'asc', groupBy, url, opens, key, inherits, canAdd } = related
  const kind = kindNamed(lists, kinds)
  requireFields(kind, kinds, rows, [by, orderBy, groupBy])
  return {
    title: titleOf(related),
    model: kind.schema,
    foreignKey: by,
    defaults: {
      operation: {
        filter: { logic: 'and', filters: where },
        groupBy: groupBy ? [{ field: groupBy, dir: 'asc' }] : [],
        orderBy: [{ field: orderBy, dir }],
        expands: expandsFor(kind, kinds),
      },
      url,
    },
    details: { view: opens ?? detailsName(lists), contentId: key },
    inherits,
    showAddButton: canAdd,
    mobile: rows && { list: { rows: rowLines(rows) } },
  }
}

/** A list that stands among the blocks, before the others; for people with that permission only, if one is named. */
export const relatedBlock = (related: Related, permission?: string) => (kinds: Kind[]) => ({
  name: 'relationship',
  title: titleOf(related),
  visible: permission && { permissions: [permission] },
  relationship: relationship(related, kinds),
})

/** The record on screen once more, as it is printed. */
export const reportBlock = (lists: string, opens: string) => (kinds: Kind[]) => {
  const { key, shownBy } = kindNamed(lists, kinds)
  return relatedBlock(
    { title: 'Report', lists, by: key, rows: [shownBy], orderBy: key, opens, canAdd: false },
    opens,
  )(kinds)
}
