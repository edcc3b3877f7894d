interface Pauses {
  /** Milliseconds until the next read after one that worked. */
  every: number
  afterFailure: number
}

/**
 * Reads again and again, one read at a time, until stopped. The signal that a read gets says `aborted` once its loop
 * has been stopped or started anew: what arrives after that belongs to nobody and must not be kept.
 */
export function createPoller(read: (stopped: AbortSignal) => Promise<unknown>, { every, afterFailure }: Pauses) {
  let loop = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined

  async function run(stopped: AbortSignal) {
    let pause = every
    try {
      await read(stopped)
    } catch (failure) {
      pause = afterFailure
      if (!stopped.aborted) console.error(failure)
    }
    if (!stopped.aborted) arm(pause, stopped)
  }

  function arm(pause: number, stopped: AbortSignal) {
    timer = setTimeout(() => void run(stopped), pause)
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
