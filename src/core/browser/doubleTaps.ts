/** How far the taps of a double one lie apart, in milliseconds and in pixels, also with gloves. */
const SOON = 500
const NEAR = 35

/** The last press, if a finger has made it. */
let tap: PointerEvent | undefined
/** The last one that was no second tap, and what it has reached, with the words that stood there. */
let first: PointerEvent | undefined
let reached: Element | undefined
let words: string | null | undefined

const THINGS = 'a, button, label, input, textarea, [role]:not([role=img], [role=status]), [tabindex]'
/** What people tap on: a button, not the icon or the badge in it. */
const thingOf = (place: EventTarget | null) => (place instanceof Element ? (place.closest(THINGS) ?? place) : undefined)

/** The clicks themselves don't tell: Android also counts a quick tap on a neighbour as a second one, and an iPhone none. */
function isSecond({ timeStamp }: MouseEvent) {
  // Later on, what a key presses is clicked, too, without a tap of its own.
  if (!tap || !first || tap === first || timeStamp - first.timeStamp > SOON) return false
  return Math.hypot(tap.clientX - first.clientX, tap.clientY - first.clientY) < NEAR
}

/**
 * The second tap of a double one is meant for what the first has reached. By then an option, an answer or another screen
 * may stand there, or "Clock Out" in place of "Clock In".
 */
function keepToFirst(event: MouseEvent) {
  const thing = thingOf(event.target)
  if (!isSecond(event)) {
    if (event.type === 'click') [first, reached, words] = [tap, thing, thing?.textContent]
  } else if (thing !== reached || thing?.textContent !== words) {
    event.stopImmediatePropagation()
    event.preventDefault()
  }
}

addEventListener('pointerdown', (press) => void (tap = press.pointerType === 'touch' ? press : undefined), true)
for (const type of ['mousedown', 'mouseup', 'click'] as const) addEventListener(type, keepToFirst, true)
