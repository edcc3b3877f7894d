import Sortable from 'sortablejs'

/**
 * When a row goes from above a folder into it, the folder moves up, away from under the finger. The row stays inside
 * until the finger has gone on this far, in pixels; otherwise nobody could let go of it there.
 */
const HOLD = 44

/** Lets people drag the rows of a list by their handles, by mouse or finger, also into the lists inside other rows. */
export function dragRows(list: HTMLElement, onDrop: (row: HTMLElement, target: HTMLElement, index: number) => void) {
  let next: Node | null = null
  /** Where the row last changed lists. */
  let entered = -Infinity

  function mayMove({ dragged, to, related, relatedRect, willInsertAfter }: Sortable.MoveEvent, event: Event) {
    const y = 'clientY' in event ? Number(event.clientY) : 0
    // An open folder is entered, not jumped over.
    if (willInsertAfter && related.querySelector('ul') && y < relatedRect.bottom) return false
    if (dragged.parentElement === to) return true
    // The screen may scroll while the finger rests.
    const place = y + (to.closest('.screen-body')?.scrollTop ?? 0)
    if (Math.abs(place - entered) < HOLD) return false
    entered = place
    return true
  }

  return Sortable.create(list, {
    group: { name: 'NavigationSettings', put: ({ el }, _from, row) => !row.contains(el) },
    handle: '.handle',
    animation: 240,
    // Empty folders show where they take a row. Any wider, they would snatch it from the rows around them.
    emptyInsertThreshold: 0,
    // The browser's own dragging knows no fingers.
    forceFallback: true,
    scrollSensitivity: 60,
    onMove: mayMove,
    onChoose({ item }) {
      next = item.nextSibling
      entered = -Infinity
    },
    onEnd({ item, from, to, newIndex = 0 }) {
      // Rows follow the data: this one goes back, and comes again where its entry has gone.
      from.insertBefore(item, next)
      onDrop(item, to, newIndex)
    },
  })
}
