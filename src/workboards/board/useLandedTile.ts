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
    /** Each once. Nothing as long as it is not there. */
    takeLanded() {
      if (!landing) return
      const { place, before } = landing
      const landed = tilesAt(place).find(({ dataset }) => !before.includes(dataset.id))
      if (landed) landing = undefined
      return landed
    },
  }
}
