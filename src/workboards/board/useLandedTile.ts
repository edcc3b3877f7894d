import type { ShallowRef } from 'vue'
import type { BoardKind } from './boardKind'
import type { Place } from './drops'

/** Finds the tile that a drop has moved or made: the one that is new in the cell where it went. */
export function useLandedTile({ rowKey }: BoardKind, board: Readonly<ShallowRef<HTMLElement | null>>) {
  let landing: { place: Place; before: (string | undefined)[] } | undefined

  const tilesAt = ({ row, column }: Place) => [
    ...(board.value?.querySelectorAll<HTMLElement>(
      `[data-row="${row[rowKey]}"][data-column="${column.field}"] .kanban-tile`,
    ) ?? []),
  ]

  return {
    expectAt(place: Place) {
      landing = { place, before: tilesAt(place).map(({ dataset }) => dataset.id) }
    },
    /** Asked once, when there are new rows: what comes later was put there by somebody else. */
    takeLanded() {
      if (!landing) return
      const { place, before } = landing
      landing = undefined
      return tilesAt(place).find(({ dataset }) => !before.includes(dataset.id))
    },
  }
}
