import { nextTick } from 'vue'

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

// Listeners of its own in each field would take a phone longer than all else that its frame does.
document.addEventListener('blur', keepUnreadable, true)
document.addEventListener('focusin', ({ target }) => target && left.delete(target))
document.addEventListener('focusout', ({ target }) => target && left.add(target))
document.addEventListener('input', leaveUndone)
