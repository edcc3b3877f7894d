import { type Condition, type Kind, kindNamed } from './kind.ts'

interface Tile {
  title: string
  /** The kind of record that it counts. */
  counts: string
  where?: Condition[]
  /** The field of a figure to show in place of the count. */
  field?: string
  /** Counts only what belongs to the chosen row: the field that leads there. */
  by?: string
  /** The list behind the number, and what it then shows if not the records that were counted. */
  opens?: string
  lists?: Condition[]
  color?: string
  /** 1 adds a warning. */
  priority?: number
  /** Offers the saved queries of the kind. */
  canSelect?: boolean
}

/** One live figure. */
export const tile = ({
  title,
  counts,
  where = [],
  field,
  by,
  opens,
  lists,
  color = '#00346c',
  priority,
  canSelect,
}: Tile) => {
  const asking = (filters: Condition[]) => ({ filter: { logic: 'and', filters } })
  return (kinds: Kind[]) => {
    const { area, resource, schema } = kindNamed(counts, kinds)
    return {
      name: 'KpiLinkBlock',
      title,
      type: 'NONE',
      subtitles: [title],
      schema,
      entity: counts,
      data: { service: area, resource: resource.toLowerCase(), operation: asking(where), foreignKeyId: by },
      field,
      details: opens && { view: opens, operation: lists && asking(lists) },
      color,
      priority,
      searchAndSelect: canSelect && { entity: counts },
    }
  }
}

/** Tiles in rows, as a card or the summary of a row shows them. */
export const tileRows = (rows: object[][], height: string) => ({
  rows: rows.map((tiles, index) => ({
    row: String(index + 1),
    height,
    columns: tiles.map((view, place) => ({
      column: `${index + 1}-${place + 1}`,
      height: '100%',
      width: `${100 / tiles.length}%`,
      view,
    })),
  })),
})
