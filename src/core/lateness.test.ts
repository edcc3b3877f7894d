/*
 * Checks when the notice of a late answer shows and goes, with fake timers and the shared list of
 * toasts.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { inBackground, SILENCE, tellIfLate } from './lateness'
import { toasts } from './messages'

beforeEach(() => {
  toasts.length = 0
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it('says once that answers are late, until the last of them has come', async () => {
  for (const time of [SILENCE + 10, SILENCE + 20]) void tellIfLate(new Promise((resolve) => setTimeout(resolve, time)))
  // Counts at 0, 8000, 8010 and 8020 ms: the first answer leaves one holder, the second none.
  for (const said of [0, 1, 1, 0]) {
    expect(toasts).toHaveLength(said)
    await vi.advanceTimersByTimeAsync(toasts.length ? 10 : SILENCE)
  }
})

it('says nothing of what nobody waits for', () => {
  const never = new Promise(() => {})
  void inBackground(() => tellIfLate(never))
  void tellIfLate(never)
  // The second call is dropped because the address differs once its timer fires.
  location.hash = '#/elsewhere'
  vi.advanceTimersByTime(SILENCE)
  expect(toasts).toEqual([])
})
