import { computed } from 'vue'
import { canCreate, canUpdate } from '../../core/permissions'
import { useCards } from '../../core/stores/cards'
import type { Entity } from '../../core/types'
import { useRights } from '../../core/useRights'
import type { BoardDocument, BoardKind, Drop } from './boardKind'

/** What the person may begin on a board, move there, and open from it. */
export function useBoardRights(kind: BoardKind) {
  const rights = new Map(kind.documents.map((document) => [document, useRights(document.resource)]))
  const isAllowed = (may: (entity: Entity) => boolean, document?: BoardDocument) =>
    !document || rights.get(document)?.(may)

  function documentIn(field: string) {
    const column = kind.columns.find((column) => column.field === field)
    return kind.documents.find(({ tile }) => tile === column?.tile)
  }

  /** The moved record changes. On the free space of a column with others, it also becomes one of those. */
  function canDrop({ from, to, isOntoTile }: Drop) {
    const [moved, made] = [from[0], to].map(documentIn)
    return isAllowed(canUpdate, moved) && (isOntoTile || made === moved || isAllowed(canCreate, made))
  }
  const drops = computed(() => kind.drops.filter(canDrop))

  const { isAllowed: canOpen } = useCards()

  return {
    begun: computed(() =>
      kind.documents.filter((document) => canOpen(document.tile.card) && isAllowed(canCreate, document)),
    ),
    /** The documents whose list the person may open. */
    listed: computed(() => kind.documents.filter(({ listCard }) => canOpen(listCard))),
    /** The board with only those drops that the person may do. */
    ownKind: {
      ...kind,
      get drops() {
        return drops.value
      },
    } satisfies BoardKind,
  }
}
