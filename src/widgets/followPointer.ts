/** A hand is never quite still: a press becomes a drag once the pointer has gone so far, in pixels. */
export const STICKINESS = 6
/** How near to an edge, in pixels, something is dragged until what it lies over scrolls by itself. */
const EDGE = 60

/** Where the pointer is on the screen. */
export interface Pointer {
  clientX: number
  clientY: number
}

interface Drag {
  /** The press has become a drag. */
  lift: () => void
  /** Called for each picture: what lies under the pointer may move by itself. */
  follow: (pointer: Pointer) => void
  /** The press is over. What was not lifted has not been dragged. */
  end: (isDropped: boolean) => void
}

/**
 * Follows the finger or mouse that has pressed something, until it lets go. Escape gives up, and so does the browser when
 * it takes the finger for something else. When the screen is left, what is `held` goes with it.
 */
export function followPointer(press: PointerEvent, held: Element, { lift, follow, end }: Drag) {
  if (!press.isPrimary || press.button) return
  const listening = new AbortController()
  let pointer: Pointer = press
  let frame = 0

  function step() {
    if (!held.isConnected) return finish(false)
    follow(pointer)
    frame = requestAnimationFrame(step)
  }

  function finish(isDropped: boolean) {
    listening.abort()
    cancelAnimationFrame(frame)
    if (!frame) return
    ignoreClick()
    if (isDropped) follow(pointer)
    end(isDropped)
  }

  // First of all: what is pressed may keep such events to itself, as the rows of a grid do with Escape.
  const on = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, listener, { capture: true, signal: listening.signal })
  on('pointermove', (move) => {
    if (move.pointerId !== press.pointerId) return
    pointer = move
    if (frame || Math.hypot(move.clientX - press.clientX, move.clientY - press.clientY) <= STICKINESS) return
    // Captured any earlier, the pointer would not follow a link that is only pressed.
    held.setPointerCapture(press.pointerId)
    lift()
    step()
  })
  on('pointerup', ({ pointerId }) => pointerId === press.pointerId && finish(true))
  on('pointercancel', ({ pointerId }) => pointerId === press.pointerId && finish(false))
  on('keydown', ({ key }) => key === 'Escape' && finish(false))
}

/** The browser takes the end of a drag for a click on what was pressed. */
function ignoreClick() {
  const ignoring = new AbortController()
  window.addEventListener(
    'click',
    (click) => {
      click.preventDefault()
      click.stopPropagation()
    },
    { capture: true, signal: ignoring.signal },
  )
  setTimeout(() => ignoring.abort())
}

/**
 * Scrolls for as long as the pointer is near an edge. Whoever has pressed something close to it has not asked for more
 * yet.
 */
export function scrollAtEdge(body: Element, axis: 'x' | 'y', pointer: Pointer, press: Pointer) {
  const { left, top, width, height } = body.getBoundingClientRect()
  const [start, size, at, from] =
    axis === 'x' ? [left, width, pointer.clientX, press.clientX] : [top, height, pointer.clientY, press.clientY]
  const edge = Math.min(EDGE, size / 4)
  const before = Math.min(0, at - Math.min(from, start + edge))
  const beyond = Math.max(0, at - Math.max(from, start + size - edge))
  body[axis === 'x' ? 'scrollLeft' : 'scrollTop'] += (before + beyond) / 5
}
