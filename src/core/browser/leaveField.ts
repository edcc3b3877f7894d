/** Fields report what was typed when they are left, and neither a tap on Save nor the way back need leave them. */
export function leaveField() {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && activeElement.matches('input, textarea, [contenteditable]')) {
    activeElement.blur()
  }
}
