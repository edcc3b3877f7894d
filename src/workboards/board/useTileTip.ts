import { shallowRef } from 'vue'
import type { Place, PlacedTile } from './drops'

/** How long somebody must look at a tile, in milliseconds. Who only passes by asks for nothing. */
const PAUSE = 300

export interface Tip {
  anchor: Element
  tile: PlacedTile
  /** The tip says what the sign stands for, not what the record is about. */
  isState: boolean
}

/** What a tile tells under the mouse or with the focus. One for the whole board: there may be hundreds of tiles. */
export function useTileTip(placeOf: (element: Element) => Place | undefined, look: (tile: PlacedTile) => void) {
  const tip = shallowRef<Tip>()
  let anchor: Element | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function hide() {
    clearTimeout(timer)
    anchor = null
    tip.value = undefined
  }

  function follow({ target, type }: Event) {
    const found = target instanceof Element ? target.closest('.strip, .title') : null
    // A mouse that presses something gives it the focus, too.
    if (type === 'focusin' && !found?.matches(':is(:focus-visible, :has(:focus-visible))')) return
    if (found === anchor) return
    hide()
    anchor = found
    if (found) timer = setTimeout(() => show(found), PAUSE)
  }

  function show(found: Element) {
    const place = placeOf(found)
    if (!place?.record || !found.isConnected) return
    const tile = { ...place, record: place.record }
    tip.value = { anchor: found, tile, isState: found.matches('.strip') }
    look(tile)
  }

  return { tip, follow, hide }
}
