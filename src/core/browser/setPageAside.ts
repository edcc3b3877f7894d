import { leaveField } from './leaveField'

/**
 * Before the page is taken out of sight: what has been typed reaches its record, and the windows over the page go along.
 * Returns what brings back all that the page itself doesn't keep.
 */
export function setPageAside() {
  const { activeElement } = document
  leaveField()
  const places = [...document.querySelectorAll('body *')].flatMap((element) =>
    element.scrollTop ? [{ element, scrollTop: element.scrollTop }] : [],
  )
  const windows = [...document.querySelectorAll('body > [id^="q-portal"]')]
  for (const window of windows) window.remove()

  return () => {
    document.body.append(...windows)
    for (const { element, scrollTop } of places) element.scrollTop = scrollTop
    if (activeElement instanceof HTMLElement) activeElement.focus({ preventScroll: true })
  }
}
