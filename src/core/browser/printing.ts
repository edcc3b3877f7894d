import { nextTick, onScopeDispose, ref } from 'vue'
import { useKeyboardEvents } from '../stores/keyboardEvents'

/** From when the browser begins to print until it is done. It draws the page at once: nothing can be read for it any more. */
export const isPrinting = ref(false)

window.addEventListener('beforeprint', () => (isPrinting.value = true))
window.addEventListener('afterprint', () => (isPrinting.value = false))

/** How long a print waits for what is being read, in milliseconds. Then the paper says what is missing. */
const PATIENCE = 10_000

const preparations = new Set<() => Promise<unknown>>()

/** For as long as the component is there, `printPage` waits for what it reads only when somebody scrolls to it. */
export function beforePrinting(read: () => Promise<unknown>) {
  preparations.add(read)
  onScopeDispose(() => preparations.delete(read))
}

/** The page is being made ready for `printPage`. */
export const isPreparing = ref(false)

/** Prints the whole page. The browser's own command, which waits for nothing, prints what is there. */
export async function printPage() {
  if (isPreparing.value) return
  isPreparing.value = true
  const reading = Promise.allSettled([...preparations].map((read) => read()))
  await Promise.race([reading, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
  isPreparing.value = false
  let hasBegun = false
  window.addEventListener('beforeprint', () => (hasBegun = true), { once: true })
  // Nothing is drawn anew for a `beforeprint` that comes while `print` runs.
  isPrinting.value = true
  await nextTick()
  window.print()
  // Where nothing can be printed, as in the app of a phone, nothing says that it is done.
  if (!hasBegun) isPrinting.value = false
}

document.addEventListener('keydown', (event) => {
  const { key, metaKey, ctrlKey, shiftKey, altKey } = event
  if (key?.toLowerCase() !== 'p' || shiftKey || altKey) return
  if (!(useKeyboardEvents().isMacOs ? metaKey : ctrlKey)) return
  // The browser would print at once, without what nobody has scrolled to.
  event.preventDefault()
  void printPage()
})
