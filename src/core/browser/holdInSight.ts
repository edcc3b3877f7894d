const showAmidst = (element: Element) => element.scrollIntoView({ block: 'center' })

/**
 * Scrolls to an element, and again while the parts of its screen are still growing, until the person does something
 * there.
 */
export function holdInSight(element: Element, screen: Element, show = showAmidst) {
  const observer = new ResizeObserver(() => show(element))
  for (const part of screen.children) observer.observe(part)
  for (const deed of ['pointerdown', 'wheel', 'keydown', 'focusin']) {
    screen.addEventListener(deed, () => observer.disconnect(), { once: true })
  }
}
