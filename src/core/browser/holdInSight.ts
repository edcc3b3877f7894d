/**
 * Scrolls to an element, and again while the parts of its screen are still growing, until the person does something
 * there.
 */
export function holdInSight(element: Element, screen: Element) {
  const observer = new ResizeObserver(() => element.scrollIntoView({ block: 'center' }))
  for (const part of screen.children) observer.observe(part)
  for (const deed of ['pointerdown', 'wheel', 'focusin']) {
    screen.addEventListener(deed, () => observer.disconnect(), { once: true })
  }
}
