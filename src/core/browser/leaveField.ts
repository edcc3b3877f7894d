/** Fields report what was typed when they are left, and neither a tap on Save nor the way back need leave them. */
export function leaveField() {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && activeElement.matches('input, textarea, [contenteditable]')) {
    activeElement.blur()
  }
}

/** Has a field of the record's own form report what was typed so far, while the person types on. */
export function reportEntry() {
  const { activeElement } = document
  // Elsewhere, half a text may be stored at once, or searched for.
  if (activeElement?.matches('.general :is(input, textarea)')) {
    activeElement.dispatchEvent(new Event('change', { bubbles: true }))
  }
}

/** Milliseconds from leaving a field until the press that has led away is over, and the next field has the focus. */
const GOING_ON = 500

/** Resolves once the person types nowhere. A window that opens by itself would take their keys. */
export async function fieldsLeft() {
  while (document.activeElement?.matches('textarea, input:not([type=checkbox], [type=radio])')) {
    await new Promise((resolve) => document.addEventListener('focusout', resolve, { once: true }))
    await new Promise((resolve) => setTimeout(resolve, GOING_ON))
  }
}
