import { nextTick } from 'vue'
import { isMotionReduced } from '../../core/browser/motion'

/** So near to its upper or lower edge the list scrolls by itself, in pixels. */
const EDGE = 60
/** So much nearer than the present place another one must be, in pixels: a hand is never quite still. */
const STICKINESS = 6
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
  if (!row || !press.isPrimary || press.button) return

  const start = row.getBoundingClientRect()
  const mark = document.createElement('li')
  mark.className = 'place'
  const listening = new AbortController()
  let pointerY = press.clientY
  let places: Place[] = []
  let place: Place | undefined
  let timer: ReturnType<typeof setInterval> | undefined

  const contentTop = () => body.getBoundingClientRect().top - body.scrollTop

  const lift = () => {
    Object.assign(row.style, { left: `${start.left}px`, width: `${start.width}px` })
    const slide = slideRows(body)
    item.classList.add('dragged')
    slide()
    places = placesIn(body, item, contentTop())
    timer = setInterval(follow, 16)
  }

  const follow = () => {
    // A screen that is left takes the row with it.
    if (!row.isConnected) return void finish(false)

    // Whoever takes a row close to an edge has not asked for more yet.
    const { top, bottom } = body.getBoundingClientRect()
    const above = Math.min(0, pointerY - Math.min(press.clientY, top + EDGE))
    const below = Math.max(0, pointerY - Math.max(press.clientY, bottom - EDGE))
    body.scrollTop += (above + below) / 5

    const y = start.top + pointerY - press.clientY
    row.style.top = `${y}px`
    const distance = (to: Place) => Math.abs(to.y + contentTop() - y) - (to === place ? STICKINESS : 0)
    const nearest = places.reduce((best, other) => (distance(other) < distance(best) ? other : best))
    if (nearest === place) return
    place = nearest
    const slide = slideRows(body)
    place.list.insertBefore(mark, place.next)
    slide()
  }

  const finish = async (drops: boolean) => {
    listening.abort()
    clearInterval(timer)
    if (!place) return
    ignoreClick()
    const slide = slideRows(body)
    const { scrollTop } = body
    mark.remove()
    item.classList.remove('dragged')
    row.removeAttribute('style')
    if (drops) onDrop(item.dataset.id ?? '', place.list.dataset.group, place.index)

    await nextTick()
    // For a moment the list was shorter.
    body.scrollTop = scrollTop
    slide()
  }

  const on = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, listener, { signal: listening.signal })
  on('pointermove', ({ pointerId, clientY }) => {
    if (pointerId !== press.pointerId) return
    pointerY = clientY
    if (!timer && Math.abs(pointerY - press.clientY) > STICKINESS) lift()
    if (timer) follow()
  })
  on('pointerup', ({ pointerId }) => pointerId === press.pointerId && finish(true))
  on('pointercancel', ({ pointerId }) => pointerId === press.pointerId && finish(false))
  on('keydown', ({ key }) => key === 'Escape' && finish(false))
  handle.setPointerCapture(press.pointerId)
}

/** The browser takes the end of a drag for a click on the handle. */
function ignoreClick() {
  const ignoring = new AbortController()
  window.addEventListener('click', (click) => click.stopPropagation(), { capture: true, signal: ignoring.signal })
  setTimeout(() => ignoring.abort())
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
