/*
 * Wraps the browser's ResizeObserver and hands its entries on. The browser's observer cannot tell
 * which elements it follows, so a list is kept beside it, from which `disconnect` finds the marks
 * to take off.
 */
import { hex } from '../core/ids'

type ObservedElement = Element & { _resizeObserverId?: string }

/** Follows the sizes of elements, and marks those that it follows. */
export class ElementResizeObserver {
  private readonly observer: ResizeObserver
  private observed: ObservedElement[] = []

  constructor(onResize: (entries: ResizeObserverEntry[]) => void) {
    this.observer = new ResizeObserver((entries) => onResize(entries))
  }

  observe(element: ObservedElement) {
    element._resizeObserverId = hex(4)
    this.observed.push(element)
    this.observer.observe(element)
  }

  unobserve(element: Element) {
    this.observer.unobserve(element)
  }

  disconnect() {
    this.observer.disconnect()
    for (const element of this.observed) delete element._resizeObserverId
    // Emptying the list lets go of the elements and leaves the observer ready for new ones.
    this.observed = []
  }
}
