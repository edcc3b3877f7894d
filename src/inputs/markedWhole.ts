/** The press that leads into a field, while it lasts. */
let press: PointerEvent | undefined
/** The field that somebody has come to and done nothing in yet. */
let entered: EventTarget | null = null

const mark = (field: EventTarget | null) => field instanceof HTMLInputElement && field.select()
export const isMarked = (field: EventTarget | null) =>
  field instanceof HTMLInputElement && field.selectionStart !== field.selectionEnd

/**
 * Around numbers, with `v-bind`: people mostly type another one, which must not join the one that stands there. Whatever
 * leads into the field marks all of it, also a press after Tab; the next press places the cursor.
 */
export const markedWhole = {
  onPointerdown(event: PointerEvent) {
    const { target } = event
    const hasFocus = target === document.activeElement
    press = hasFocus && target !== entered ? undefined : event
    // What is marked when a mouse presses it loses its mark only after the click.
    if (press && hasFocus && target instanceof HTMLInputElement) target.setSelectionRange(0, 0)
  },
  onFocusin({ target }: FocusEvent) {
    entered = target
    // A mouse may go on to mark a part. For a finger it must be now, or phones won't place the cursor at the next tap.
    if (press?.target !== target || press?.pointerType === 'touch') mark(target)
    // What was marked when the field was left would pass for that part.
    else if (target instanceof HTMLInputElement) target.setSelectionRange(0, 0)
  },
  onKeydown(event: KeyboardEvent) {
    entered = null
    // A blank is no number, and would take the place of the one that is marked.
    if (event.key === ' ' && isMarked(event.target)) event.preventDefault()
  },
  onInput: () => void (entered = null),
  onClick({ target }: MouseEvent) {
    if (press?.target === target && !isMarked(target)) mark(target)
    press = undefined
    entered = null
  },
}
