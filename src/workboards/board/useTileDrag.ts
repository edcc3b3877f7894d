/*
 * Turns a press on a tile into a drag. `press` works out the tile, its grid and a picture of it,
 * then hands three steps to followPointer: lifting shows the picture, following moves it and looks
 * for a target beneath, and the end cleans up before it drops. Meanwhile `dragged` and `target`
 * tell the board what is held and where it would go.
 */
import { shallowRef } from 'vue'
import { followPointer, scrollAtEdge } from '../../widgets/followPointer'
import type { BoardKind } from './boardKind'
import { type Place, type PlacedTile, type Target, targetAt } from './drops'

/** Lets people drag tiles: with the mouse anywhere, with a finger by the strip, as elsewhere a finger scrolls. */
export function useTileDrag(
  kind: BoardKind,
  placeOf: (element: Element | null) => Place | undefined,
  drop: (tile: PlacedTile, target: Target) => void,
) {
  const dragged = shallowRef<PlacedTile>()
  const target = shallowRef<Target>()

  function press(event: PointerEvent) {
    const { target: pressed, pointerType } = event
    if (!(pressed instanceof Element)) return
    const element = pressed.closest<HTMLElement>('.kanban-tile')
    const handle = pointerType === 'mouse' ? element : pressed.closest('button.strip')
    const grid = pressed.closest('.data-grid')
    const place = placeOf(pressed)
    if (!element?.querySelector('button.strip') || !handle || !grid || !place?.record) return

    const tile = { ...place, record: place.record }
    const picture = pictureOf(element)
    followPointer(event, element, {
      lift() {
        dragged.value = tile
        grid.append(picture)
      },
      follow(pointer) {
        const { clientX, clientY } = pointer
        // Counted from the press, as the picture begins where the tile was: from x 100 to x 130 it
        // moves by 30px.
        picture.style.translate = `${clientX - event.clientX}px ${clientY - event.clientY}px`
        const below = document.elementFromPoint(clientX, clientY)
        scrollAtEdge(grid, 'x', pointer, event)
        const tiles = below?.closest('.tiles')
        if (tiles) scrollAtEdge(tiles, 'y', pointer, event)
        const at = placeOf(below)
        const found = at && targetAt(kind, at, tile)
        // Sets the ref only when the column or the record differs, as each new object would set
        // off its watchers with every move.
        if (found?.column !== target.value?.column || found?.record !== target.value?.record) target.value = found
      },
      end(isDropped) {
        // Read before it is cleared below, or there would be nothing left to drop on.
        const { value: chosen } = target
        picture.remove()
        dragged.value = undefined
        target.value = undefined
        if (isDropped && chosen) drop(tile, chosen)
      },
    })
  }

  return { dragged, target, press }
}

/** What the person holds. The tile itself stays where its record is. */
function pictureOf(tile: HTMLElement) {
  const picture = document.createElement('div')
  const { left, top, width, height } = tile.getBoundingClientRect()
  picture.className = 'held-tile'
  // Otherwise elementFromPoint would find the picture itself under the pointer, not the board.
  picture.inert = true
  Object.assign(picture.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` })
  picture.append(tile.cloneNode(true))
  return picture
}
