/** Puts an element in the middle, and keeps it where that has brought it. */
function keeperOf(element: Element, screen: Element) {
  const topOf = () => element.getBoundingClientRect().top
  let top: number | undefined
  return () => {
    if (top === undefined) element.scrollIntoView({ block: 'center' })
    else screen.scrollTop += topOf() - top
    top = topOf()
  }
}

/**
 * Scrolls to an element, and holds it there while the parts of its screen are still growing, until the person does
 * something there.
 */
export function holdInSight(element: Element, screen: Element, show = keeperOf(element, screen)) {
  const observer = new ResizeObserver(show)
  for (const part of screen.children) observer.observe(part)
  for (const deed of ['pointerdown', 'wheel', 'keydown', 'focusin']) {
    screen.addEventListener(deed, () => observer.disconnect(), { once: true })
  }
}
