import type { ShallowRef } from 'vue'
import type { DataRecord } from '../../core/types'
import type { BoardKind } from './boardKind'
import { tileId } from './boardTiles'
import type { Place, PlacedTile } from './drops'

/**
 * Finds the tile that a drop has moved or made: the one that is new in the cell where it went. If there is none, others may
 * have moved the dropped tile elsewhere. One that stands where it did has not landed.
 */
export function useLandedTile({ rowKey }: BoardKind, board: Readonly<ShallowRef<HTMLElement | null>>) {
  let landing: { tile: PlacedTile; place: Place; before: (string | undefined)[] } | undefined

  const tilesIn = (row: DataRecord, columns: string) => [
    ...(board.value?.querySelectorAll<HTMLElement>(`[data-row="${row[rowKey]}"]${columns} .kanban-tile`) ?? []),
  ]
  const tilesAt = ({ row, column }: Place) => tilesIn(row, `[data-column="${column.field}"]`)
  const tilesBeside = ({ row, column }: Place) => tilesIn(row, `:not([data-column="${column.field}"])`)

  return {
    expectAt(tile: PlacedTile, place: Place) {
      landing = { tile, place, before: tilesAt(place).map(({ dataset }) => dataset.id) }
    },
    /** Asked once, when there are new rows: what comes later was put there by somebody else. */
    takeLanded() {
      if (!landing) return
      const { tile, place, before } = landing
      landing = undefined
      const id = tile.column.tile && tileId(tile.column.tile, tile.record)
      return (
        tilesAt(place).find(({ dataset }) => !before.includes(dataset.id)) ??
        tilesBeside(tile).find(({ dataset }) => dataset.id === id)
      )
    },
  }
}
