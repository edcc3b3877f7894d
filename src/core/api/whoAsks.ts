import { createMoment } from '../moment'

/** Who is asking at this moment, as a signal that says when they no longer wait. */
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
    /** From now on the read ends with whoever is asking, and not with those before. Who gives no signal changes nothing. */
    passOn() {
      const next = asking.now()
      if (!next) return
      waiting?.removeEventListener('abort', end)
      waiting = next
      waiting.addEventListener('abort', end)
    },
  }
}
