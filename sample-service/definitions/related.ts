import { expandsFor } from './describe.ts'
import { type Kind, kebab, kindNamed, spaced } from './kind.ts'

/** Records that belong to the one on screen. */
export interface Related {
  /** The kind of record that it lists. */
  lists: string
  /** The field of theirs that leads to the record on screen. */
  by: string
  title?: string
  /** The lines of one row, each with its fields. Left out, a row shows the record's name. */
  rows?: string[][]
  orderBy: string
  dir?: 'asc' | 'desc'
  groupBy?: string
  /** Where they are read, if not as their own resource; "@assetId" is that field of the record on screen. */
  url?: string
  /** What a new one takes over from the record on screen. */
  inherits?: string[]
  /** A block of its own stands before the other lists. */
  isBlock?: boolean
  /** The permission without which the block does not show. */
  for?: string
}

/** The lines of one row; the first is its title. */
export const rowLines = (rows: string[][]) =>
  rows.map((fields, index) => ({
    fields: fields.map((property) => (index ? { property } : { property, class: 'title' })),
  }))

export const titleOf = ({ title, lists }: Related) => title ?? `${spaced(lists)}s`

export const relationship = (related: Related, kinds: Kind[]) => {
  const { lists, by, rows, orderBy, dir = 'asc', groupBy, url, inherits } = related
  return {
    title: titleOf(related),
    model: kebab(lists),
    foreignKey: by,
    defaults: {
      operation: {
        filter: { logic: 'and', filters: [] },
        groupBy: groupBy ? [{ field: groupBy, dir: 'asc' }] : [],
        orderBy: [{ field: orderBy, dir }],
        expands: expandsFor(kindNamed(lists, kinds), kinds),
      },
      url,
    },
    details: { view: `${kebab(lists)}-details` },
    inherits,
    mobile: rows && { list: { rows: rowLines(rows) } },
  }
}
