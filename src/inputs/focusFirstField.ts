import { drawn } from '../core/browser/drawn'

/** Photos and switches stand before others, but nobody begins with them. */
const typed = ':is(input:not([type=file], [type=checkbox], [type=radio]), textarea, [role=combobox]):enabled'
/** What may stay empty and says what will stand there, as a number that comes with Save. */
const fillsItself = ':placeholder-shown:not([aria-required])'

/** Whoever adds a record begins to type, unless they are elsewhere on the screen by then. */
export async function focusFirstField(screen: HTMLElement) {
  await drawn()
  if (screen.contains(document.activeElement)) return
  // Other blocks of a record may stand above its form.
  const form = screen.querySelector('.general') ?? screen
  const fields = form.querySelectorAll<HTMLElement>(`.input-frame:not(.locked) ${typed}:not(${fillsItself})`)
  const first = [...fields].find((field) => field.checkVisibility({ visibilityProperty: true }))
  first?.focus({ preventScroll: true })
}
