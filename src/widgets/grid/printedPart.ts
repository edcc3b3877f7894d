import { type GridColumn, type GridRow, UNREAD } from './gridColumn'

/** More rows would keep people waiting for the first page. */
export const MOST_PRINTED = 500
/** In pixels of the screen: on paper letters are smaller, and a text may take several lines. */
const WIDEST = 1800

/** From where to where lines can be printed: those that have been read, around one that is in sight. */
export function printedLines(
  lines: { row: GridRow }[],
  inSight: number,
  most = MOST_PRINTED,
): [start: number, end: number] {
  const rows = lines.map(({ row }) => row)
  const first = rows.lastIndexOf(UNREAD, inSight) + 1
  const start = inSight - first < most ? first : inSight
  const next = rows.indexOf(UNREAD, start)
  return [start, Math.min(next < 0 ? rows.length : next, start + most)]
}

/** The first columns, as many as fit beside each other. */
export function printedColumns(columns: GridColumn[]) {
  let room = WIDEST
  const end = columns.findIndex(({ width }) => (room -= width) < 0)
  return end < 0 ? columns : columns.slice(0, Math.max(end, 1))
}
