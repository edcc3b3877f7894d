/** Fields report what was typed when they are left, and neither a tap on Save nor the way back need leave them. */
export function leaveField() {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && activeElement.matches('input, textarea, [contenteditable]')) {
    activeElement.blur()
  }
}

/** Has the field report what was typed so far, while the person types on. */
export function reportEntry() {
  const { activeElement } = document
  // A search would begin with half a word.
  if (activeElement?.matches('input:not([type="search"]), textarea')) {
    activeElement.dispatchEvent(new Event('change', { bubbles: true }))
  }
}
