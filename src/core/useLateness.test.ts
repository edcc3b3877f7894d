/*
 * Checks, on fake timers, that a wait is reported only while no question is open, and that
 * stopping the effect scope takes the message back.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { PATIENCE } from './inTime'
import { answerQuestion, messages, toasts } from './messages'
import { useLateness } from './useLateness'

afterEach(() => void vi.useRealTimers())

it('tells whoever has waited for a minute, but for an answer of their own, and says no more once they have left', async () => {
  vi.useFakeTimers()
  const screen = effectScope()
  const tellIfLate = screen.run(useLateness)
  // This promise never settles, so only stopping the scope can end the wait.
  void tellIfLate?.(() => new Promise(() => {}))
  void messages.showConfirm('Are you sure?')
  vi.advanceTimersByTime(PATIENCE)
  expect(toasts).toEqual([])
  answerQuestion(true)
  vi.advanceTimersByTime(PATIENCE)
  expect(toasts).toMatchObject([{ text: expect.stringContaining('No answer has come yet') }])

  screen.stop()
  vi.advanceTimersByTime(PATIENCE)
  expect(toasts).toEqual([])
})
