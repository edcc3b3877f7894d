import { nextTick } from 'vue'
import { isMarked } from './markedWhole'

/** Fields that nobody is in any more. */
const left = new WeakSet<EventTarget>()

const isField = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLElement && Boolean(target.closest('.input-frame'))

/** Quasar would empty a field that is left with half a date: the person finds it as it was, to go on. */
function keepUnreadable(event: Event) {
  const { target } = event
  if (target instanceof HTMLInputElement && target.validity.badInput && isField(target)) event.stopPropagation()
}

/** "Undo" also reaches fields that were left, and doesn't lead back there. What it brings back counts as left, too. */
async function leaveUndone({ target }: Event) {
  if (!isField(target) || !left.has(target)) return
  await nextTick()
  target.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
}

let awayFrom: EventTarget | null = null
/** Whoever looks at another window is still in the field: what they have half typed is neither marked nor written anew. */
function stay(event: FocusEvent) {
  const { type, target } = event
  if (!isField(target)) return
  const isLeaving = type === 'blur' || type === 'focusout'
  if (target !== (isLeaving ? document.activeElement : awayFrom)) return
  awayFrom = type === 'focusin' ? null : target
  // What is still marked as a whole is entered anew: the next press would only place the cursor in it.
  if (isLeaving || !isMarked(target)) event.stopImmediatePropagation()
}

for (const type of ['blur', 'focusout', 'focus', 'focusin'] as const) window.addEventListener(type, stay, true)
// Listeners of its own in each field would take a phone longer than all else that its frame does.
document.addEventListener('blur', keepUnreadable, true)
document.addEventListener('focusin', ({ target }) => target && left.delete(target))
document.addEventListener('focusout', ({ target }) => target && left.add(target))
document.addEventListener('input', leaveUndone)
