import { createMoment } from '../moment'

/** Who is asking at this moment, as a signal that says when they no longer wait. */
const asking = createMoment<AbortSignal | undefined>(undefined)

/** What this asks for first ends with the signal: browsers ask a server only six things at a time. */
export const askUntil = asking.during

/**
 * Says that nobody waits any more. Given no reason, browsers make an error that tells where in the code it was, and a form
 * that closes gives up a hundred times.
 */
export const giveUp = (controller?: AbortController) => controller?.abort('given up')

/** Lets a read end with whoever waits for its answer. */
export function createReadEnd() {
  const ending = new AbortController()
  const end = () => giveUp(ending)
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
