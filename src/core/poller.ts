import { inTime } from './inTime'
import { inBackground } from './lateness'

interface Pauses {
  /** Milliseconds until the next read after one that worked. */
  every: number
  afterFailure: number
}

/**
 * Reads again and again, one read at a time, until stopped. The signal that a read gets says `aborted` once its loop
 * has been stopped or started anew, or nobody waits for its answer any more: what arrives after that must not be kept.
 */
export function createPoller(read: (stopped: AbortSignal) => Promise<unknown>, { every, afterFailure }: Pauses) {
  let loop = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined

  async function run(stopped: AbortSignal) {
    try {
      await inTime(read(stopped))
      if (!stopped.aborted) arm(every, stopped)
    } catch (failure) {
      if (stopped.aborted) return
      console.error(failure)
      start(afterFailure)
    }
  }

  function arm(pause: number, stopped: AbortSignal) {
    timer = setTimeout(() => void inBackground(() => run(stopped)), pause)
  }

  /** Reads at once, or after the given milliseconds. */
  function start(delay = 0) {
    stop()
    loop = new AbortController()
    if (delay) arm(delay, loop.signal)
    else void run(loop.signal)
  }

  function stop() {
    loop.abort()
    clearTimeout(timer)
  }

  return { start, stop }
}
