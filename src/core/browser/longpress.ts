import type { Directive } from 'vue'

type Handler = (event: Event) => void

const LONG = 750

/** What to call now: a row that is drawn anew may mean another record. */
const handlers = new WeakMap<HTMLElement, Handler>()

/** Calls its function when the element is held for a while. */
export const longpress: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    if (typeof value !== 'function') {
      console.error(`Expected a function, got ${value}`)
      return
    }
    handlers.set(element, value)

    // Kept after it has run out: the finger is still down, and a second one starts nothing.
    let press: number | undefined

    function start(event: Event) {
      press ??= window.setTimeout(() => handlers.get(element)?.(event), LONG)
    }

    function cancel() {
      clearTimeout(press)
      press = undefined
    }

    element.addEventListener('mousedown', start)
    element.addEventListener('touchstart', start, { passive: true })
    for (const end of ['click', 'mouseout', 'touchend', 'touchcancel']) element.addEventListener(end, cancel)
  },

  updated(element, { value }) {
    if (handlers.has(element)) handlers.set(element, value)
  },

  unmounted(element) {
    handlers.delete(element)
  },
}
