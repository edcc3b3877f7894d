import { marksText } from './marksText'

/** Opens what a link leads to inside the client, unless the person asks the browser for another tab or window. */
export function followLink(event: MouseEvent, open: () => void) {
  if (event.ctrlKey || event.metaKey || event.shiftKey) return
  event.preventDefault()
  if (!marksText(event)) open()
}
