/** Whoever marks text to copy it lets go of the mouse over what holds it, and has not pressed that. */
export function marksText(event: Event) {
  const selection = getSelection()
  if (!(event instanceof MouseEvent) || !event.detail || !selection || selection.isCollapsed) return false
  // What is marked elsewhere on the page stays so while a link is pressed.
  return event.target instanceof Node && selection.getRangeAt(0).intersectsNode(event.target)
}

/** For a mouse that goes down on a link. Chromium marks no text that begins in one: until the mouse is let go, it is none. */
export function letMarkText({ currentTarget: link, button, ctrlKey }: MouseEvent) {
  const address = link instanceof HTMLAnchorElement && link.getAttribute('href')
  // The browser's own menu may open right away, and offers what can be done with a link.
  if (!address || button || ctrlKey) return
  link.removeAttribute('href')
  const restore = () => link.hasAttribute('href') || link.setAttribute('href', address)
  addEventListener('mouseup', restore, { once: true, capture: true })
}
