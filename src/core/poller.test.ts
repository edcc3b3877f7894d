/*
 * Runs the poller on a fake clock and counts its reads, to pin down when a loop reads again, when
 * it ends and what its signal says.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createPoller } from './poller'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('reads no more once stopped, even when an answer is still on its way', async () => {
  let answer = () => {}
  const read = vi.fn(
    (stopped: AbortSignal) => new Promise<boolean>((resolve) => (answer = () => resolve(stopped.aborted))),
  )
  const poller = createPoller(read, { every: 10, afterFailure: 10 })
  poller.start()
  poller.stop()
  // The answer comes after `stop` has aborted the signal, so the loop sets no further timer, and
  // the read itself sees `aborted` as true.
  answer()

  await vi.advanceTimersByTimeAsync(1_000)
  expect(read).toHaveBeenCalledTimes(1)
  await expect(read.mock.results[0].value).resolves.toBe(true)
})

it('waits longer after a failure, and only until the next success', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const read = vi.fn().mockRejectedValueOnce(new Error('away')).mockResolvedValue(null)
  const poller = createPoller(read, { every: 30, afterFailure: 300 })
  poller.start(5)

  // Milliseconds to pass, then the reads so far. The first read is due at 5 and fails, the second
  // comes 300 later and works, so the third follows after 30.
  for (const [pause, reads] of [
    [4, 0],
    [1, 1],
    [299, 1],
    [1, 2],
    [30, 3],
  ]) {
    await vi.advanceTimersByTimeAsync(pause)
    expect(read).toHaveBeenCalledTimes(reads)
  }
  poller.stop()
})

it('gives up an answer that does not come for a minute, and reads again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const read = vi.fn<(stopped: AbortSignal) => Promise<void>>(() => new Promise(() => {}))
  const poller = createPoller(read, { every: 10, afterFailure: 10 })
  poller.start()
  // A minute until the answer is given up, then the 10 ms pause after a failure. Starting anew
  // aborts the first signal; the second read is still waited for.
  await vi.advanceTimersByTimeAsync(60_010)
  expect(read.mock.calls.map(([stopped]) => stopped.aborted)).toEqual([true, false])
  poller.stop()
})

it('never runs two loops when started twice', async () => {
  const read = vi.fn().mockResolvedValue(null)
  const poller = createPoller(read, { every: 10, afterFailure: 10 })
  poller.start()
  poller.start()

  await vi.advanceTimersByTimeAsync(10)
  // Each start reads at once, which makes two, and the one loop left adds a third after 10 ms. Two
  // loops would make four.
  expect(read).toHaveBeenCalledTimes(3)
  poller.stop()
})
