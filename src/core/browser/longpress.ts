import type { Directive } from 'vue'

type Handler = (event: Event) => void

const LONG = 750

/** What to call now: a row that is drawn anew may mean another record. */
const handlers = new WeakMap<HTMLElement, Handler>()

/** The end of a long press is no click: it means neither the element nor what has opened under the pointer meanwhile. */
function ignoreClick() {
  const ignored = new AbortController()
  const options = { capture: true, signal: ignored.signal }
  const end = () => ignored.abort()
  const ignore = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
    end()
  }
  window.addEventListener('click', ignore, options)
  // No click comes when the pointer is let go outside the page.
  window.addEventListener('pointerdown', ({ isPrimary }) => isPrimary && end(), options)
  window.addEventListener('keydown', end, options)
  return ignored
}

/** Calls its function when the element is held for a while. */
export const longpress: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    if (typeof value !== 'function') {
      console.error(`Expected a function, got ${value}`)
      return
    }
    handlers.set(element, value)

    // The timer is kept after it has run out: the finger is still down, and a second one starts nothing.
    let press: number | undefined

    let ignored: AbortController | undefined

    function start(event: Event) {
      press ??= window.setTimeout(() => {
        ignored = ignoreClick()
        ignored.signal.addEventListener('abort', cancel)
        handlers.get(element)?.(event)
      }, LONG)
    }

    function cancel() {
      clearTimeout(press)
      press = undefined
    }

    function release(event: Event) {
      // Browsers follow a touch up with the events of a mouse, which would close what has opened.
      if (ignored?.signal.aborted === false) event.preventDefault()
      ignored?.abort()
      cancel()
    }

    element.addEventListener('mousedown', start)
    element.addEventListener('touchstart', start, { passive: true })
    element.addEventListener('touchend', release)
    for (const end of ['click', 'mouseout', 'touchcancel']) element.addEventListener(end, cancel)
  },

  updated(element, { value }) {
    if (handlers.has(element)) handlers.set(element, value)
  },

  unmounted(element) {
    handlers.delete(element)
  },
}
