import type { QVirtualScroll } from 'quasar'

/**
 * The element that holds the drawn lines can have the focus. Without a role, screen readers would look for the lines
 * above it, and find none.
 */
export function groupLines(scroller: QVirtualScroll, role: 'group' | 'rowgroup') {
  scroller.$el.querySelector('.q-virtual-scroll__content').setAttribute('role', role)
}
