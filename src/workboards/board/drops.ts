import type { DataRecord } from '../../core/types'
import type { BoardColumn, BoardKind, Drop, Ids } from './boardKind'
import { recordsIn } from './boardTiles'

/** A cell of the board, or one of its tiles. */
export interface Place {
  row: DataRecord
  column: BoardColumn
  record?: DataRecord
}

export interface PlacedTile extends Place {
  record: DataRecord
}

/** Where a tile goes, and what that asks the service for. */
export interface Target extends Place {
  drop: Drop
}

const dropsInto = ({ drops }: BoardKind, { field }: BoardColumn, tile: PlacedTile) =>
  drops.filter(({ from, to }) => to === field && from.includes(tile.column.field))

/** Whether the tile can go into that cell, or to a tile there. */
export const takes = (kind: BoardKind, { row, column }: Place, tile: PlacedTile) =>
  row[kind.rowKey] === tile.row[kind.rowKey] && dropsInto(kind, column, tile).length > 0

/** What dropping the tile on that place does, if anything. Tiles that take others do so in place of their cell. */
export function targetAt(kind: BoardKind, place: Place, tile: PlacedTile): Target | undefined {
  if (!takes(kind, place, tile)) return
  const { row, column, record } = place
  const takesTiles = kind.drops.some(({ to, isOntoTile }) => to === column.field && isOntoTile)
  const isOnTile = Boolean(record && takesTiles)
  const drop = dropsInto(kind, column, tile).find(({ isOntoTile }) => Boolean(isOntoTile) === isOnTile)
  return drop && { drop, row, column, record: isOnTile ? record : undefined }
}

/** Everywhere the tile can go. */
export const targetsOf = (kind: BoardKind, columns: BoardColumn[], tile: PlacedTile): Target[] =>
  columns.flatMap((column) =>
    dropsInto(kind, column, tile).flatMap((drop) => {
      const { row } = tile
      return drop.isOntoTile
        ? recordsIn(column, row).map((record) => ({ drop, row, column, record }))
        : [{ drop, row, column }]
    }),
  )

/** The keys of all that a drop is about. */
export function idsOf({ rowKey }: BoardKind, tile: PlacedTile, target: Target): Ids {
  const ids: Ids = { [rowKey]: tile.row[rowKey] }
  for (const { column, record } of [tile, target]) {
    if (column.tile && record) ids[column.tile.key] = record[column.tile.key]
  }
  return ids
}

/** Whether new rows still hold the tile where it was taken from, and the one that it goes to. */
export const areThere = ({ rowKey }: BoardKind, rows: DataRecord[], places: Place[]) =>
  places.every(({ row, column, record }) => {
    const { tile } = column
    if (!record || !tile) return true
    const now = rows.find((one) => one[rowKey] === row[rowKey])
    return now && recordsIn(column, now).some((one) => one[tile.key] === record[tile.key])
  })
