const types = ['pointerdown', 'mousedown', 'mouseup', 'click', 'dblclick'] as const

/** Milliseconds between the clicks of a double click. */
const AT_MOST = 500

/**
 * For a click that takes away what was clicked: the second one of a double click would reach whatever stands there by
 * then.
 */
export function dropSecondClick() {
  const clickedAt = performance.now()

  function handle(event: MouseEvent) {
    // A press comes before its click, and doesn't say yet which click that will be.
    const isPress = event.type === 'pointerdown'
    if (isPress ? event.timeStamp - clickedAt < AT_MOST : event.detail > 1) {
      event.stopImmediatePropagation()
      // A `pointerdown` without its default would let no press at all reach a field.
      if (!isPress) event.preventDefault()
    } else for (const type of types) removeEventListener(type, handle, true)
  }
  for (const type of types) addEventListener(type, handle, true)
}
