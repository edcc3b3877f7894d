import { createMoment } from '../moment'

/** Those who ask, each as a signal that they no longer wait. */
const asking = createMoment<AbortSignal | undefined>(undefined)

/** What this asks for first ends with the signal: browsers ask a server only six things at a time. */
export const askUntil = asking.during

/** Lets a read end with whoever waits for its answer. */
export function createReadEnd() {
  const ending = new AbortController()
  const end = () => ending.abort()
  let waiting: AbortSignal | undefined
  return {
    signal: ending.signal,
    end,
    /** Whoever asks now waits for it from now on, and nobody else. */
    passOn() {
      const next = asking.now()
      if (!next) return
      waiting?.removeEventListener('abort', end)
      waiting = next
      waiting.addEventListener('abort', end)
    },
  }
}
