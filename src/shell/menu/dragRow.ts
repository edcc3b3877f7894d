import { nextTick } from 'vue'
import { isMotionReduced } from '../../core/browser/motion'
import { followPointer, type Pointer, scrollAtEdge, STICKINESS } from '../../widgets/followPointer'

const SLIDE = { duration: 240, easing: 'ease-out' }

/** Where the row can go: before a row of that list, or to its end. */
interface Place {
  list: HTMLElement
  index: number
  next: Element | null
  /** The upper edge that the row would have there, from the top of all that scrolls. */
  y: number
}

/**
 * Lets a row follow the finger or mouse that presses its handle. A mark shows the nearest place in the list or in one
 * of the lists inside its rows: there the row goes when it is let go of.
 */
export function dragRow(
  press: PointerEvent,
  body: HTMLElement,
  onDrop: (id: string, group: string | undefined, index: number) => void,
) {
  const handle = press.target instanceof Element && press.target.closest('.handle')
  const item = handle && handle.closest('li')
  const row = item && item.querySelector<HTMLElement>('.entry')
  if (!row) return

  const start = row.getBoundingClientRect()
  const mark = document.createElement('li')
  mark.className = 'place'
  let places: Place[] = []
  let place: Place | undefined

  const contentTop = () => body.getBoundingClientRect().top - body.scrollTop

  const lift = () => {
    Object.assign(row.style, { left: `${start.left}px`, width: `${start.width}px` })
    const slide = slideRows(body)
    item.classList.add('dragged')
    slide()
    places = placesIn(body, item, contentTop())
  }

  const follow = (pointer: Pointer) => {
    scrollAtEdge(body, 'y', pointer, press)
    const y = start.top + pointer.clientY - press.clientY
    row.style.top = `${y}px`
    // The present place keeps the row until another one is clearly nearer.
    const distance = (to: Place) => Math.abs(to.y + contentTop() - y) - (to === place ? STICKINESS : 0)
    const nearest = places.reduce((best, other) => (distance(other) < distance(best) ? other : best))
    if (nearest === place) return
    place = nearest
    const slide = slideRows(body)
    place.list.insertBefore(mark, place.next)
    slide()
  }

  const end = async (isDropped: boolean) => {
    const slide = slideRows(body)
    const { scrollTop } = body
    mark.remove()
    item.classList.remove('dragged')
    row.removeAttribute('style')
    if (isDropped && place) onDrop(item.dataset.id ?? '', place.list.dataset.group, place.index)

    await nextTick()
    // For a moment the list was shorter.
    body.scrollTop = scrollTop
    slide()
  }

  followPointer(press, handle, { lift, follow, end })
}

/** All places that the item can go to, in the lists as they are without it. */
function placesIn(body: HTMLElement, item: Element, contentTop: number): Place[] {
  const lists = [...body.querySelectorAll<HTMLElement>('.entries')].filter((list) => !item.contains(list))
  return lists.flatMap((list) => {
    const rows = [...list.children].filter((row) => row !== item)
    const end = rows.at(-1)?.getBoundingClientRect().bottom ?? list.getBoundingClientRect().top
    return [
      ...rows.map((next, index) => ({ list, index, next, y: next.getBoundingClientRect().top - contentTop })),
      { list, index: rows.length, next: null, y: end - contentTop },
    ]
  })
}

/** Call the answer after a change: rows that it has moved slide to their new places. */
function slideRows(body: HTMLElement) {
  // A row that goes to another list is another element there.
  const rows = () =>
    [...body.querySelectorAll<HTMLElement>('li:not(.dragged li)')].flatMap(({ dataset, firstElementChild: row }) =>
      row ? [{ id: dataset.id, row }] : [],
    )
  const before = new Map(rows().map(({ id, row }) => [id, row.getBoundingClientRect().top]))

  return () => {
    if (isMotionReduced()) return
    for (const { id, row } of rows()) {
      for (const animation of row.getAnimations()) animation.cancel()
      const { top } = row.getBoundingClientRect()
      const from = (before.get(id) ?? top) - top
      if (from) row.animate([{ transform: `translateY(${from}px)` }, { transform: 'none' }], SLIDE)
    }
  }
}
