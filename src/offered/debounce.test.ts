/*
 * Moves a fake clock to the last millisecond of the wait, where a call is still dropped, then past
 * it, where a call starts a new wait.
 */
import { expect, it, vi } from 'vitest'
import { debounce } from './debounce'

it('runs once after the wait with the first arguments, and then again', () => {
  vi.useFakeTimers()
  const run = vi.fn()
  const later = debounce(run, 100)
  later('first')
  vi.advanceTimersByTime(99)
  later('dropped')
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  later('next')
  vi.advanceTimersByTime(100)
  expect(run.mock.calls).toEqual([['first'], ['next']])
})
