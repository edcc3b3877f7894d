import type { ShallowRef } from 'vue'
import type { DataRecord } from '../../core/types'
import type { BoardKind } from './boardKind'
import { tileId } from './boardTiles'
import type { Place, PlacedTile } from './drops'

/**
 * Finds the tile that a drop has moved or made: the one that is new in the cell where it went. If there is none, it is the
 * tile that was dropped, wherever that stands by now.
 */
export function useLandedTile({ rowKey }: BoardKind, board: Readonly<ShallowRef<HTMLElement | null>>) {
  let landing: { tile: PlacedTile; place: Place; before: (string | undefined)[] } | undefined

  const tilesIn = (row: DataRecord, column = '') => [
    ...(board.value?.querySelectorAll<HTMLElement>(`[data-row="${row[rowKey]}"]${column} .kanban-tile`) ?? []),
  ]
  const tilesAt = ({ row, column }: Place) => tilesIn(row, `[data-column="${column.field}"]`)

  return {
    expectAt(tile: PlacedTile, place: Place) {
      landing = { tile, place, before: tilesAt(place).map(({ dataset }) => dataset.id) }
    },
    /** Asked once, when there are new rows: what comes later was put there by somebody else. */
    takeLanded() {
      if (!landing) return
      const { tile, place, before } = landing
      landing = undefined
      const { row, column, record } = tile
      const id = column.tile && tileId(column.tile, record)
      return (
        tilesAt(place).find(({ dataset }) => !before.includes(dataset.id)) ??
        tilesIn(row).find(({ dataset }) => dataset.id === id)
      )
    },
  }
}
