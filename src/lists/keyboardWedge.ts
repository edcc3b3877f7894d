/** A reader types a code far faster than this; a person does not. */
const LONGEST_CODE = 1000

/** A field keeps what is typed there. Over an open window, a code would lead away from what was begun in it. */
const ignored = 'input, textarea, select, [contenteditable]:not([contenteditable="false"]), [role=dialog]'

const pressable = 'a, button, [tabindex]:not([tabindex="-1"])'

/** Collects the codes of a barcode reader that acts as a keyboard: their characters, then Enter. */
export function createKeyboardWedge(onCode: (code: string) => void) {
  let code = ''
  let startTime = 0

  return function handleKey(event: KeyboardEvent) {
    const target = event.target instanceof Element ? event.target : undefined
    if (target?.closest(ignored) || event.ctrlKey || event.altKey || event.metaKey) return

    if (!code || Date.now() - startTime > LONGEST_CODE) {
      code = ''
      startTime = Date.now()
    }
    if (event.key !== 'Enter') {
      // Longer names are those of keys without a character. A blank in front is a press of what has the focus.
      if (event.key.length === 1) code = (code + event.key).trimStart()
      return
    }
    // Without a code before it, Enter is meant for what has the focus; behind a code it must not press that.
    if (!code && target?.closest(pressable)) return
    event.preventDefault()
    const scanned = code
    code = ''
    onCode(scanned)
  }
}
