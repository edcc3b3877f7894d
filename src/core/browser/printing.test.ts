/*
 * Checks what `printPage` waits for before it calls the browser's `print`, which is replaced here:
 * the reads registered in scopes that still exist, for ten seconds at most, and then the drawing
 * of the page.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { beforePrinting, isPrinting, printPage } from './printing'

it('prints once all is read that is still on screen, and at last without what never comes', async () => {
  vi.useFakeTimers()
  const print = vi.fn()
  vi.stubGlobal('print', print)
  const [shown, closed] = [effectScope(), effectScope()]
  let answer = () => {}
  const read = vi.fn(() => new Promise<void>((resolve) => (answer = resolve)))
  const readClosed = vi.fn(() => new Promise(() => {}))
  shown.run(() => beforePrinting(read))
  closed.run(() => beforePrinting(readClosed))
  // Stopping the scope takes its read off the list, as when a component goes away.
  closed.stop()

  void printPage()
  // Pressed again meanwhile.
  void printPage()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(print).not.toHaveBeenCalled()
  answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(print).toHaveBeenCalledTimes(1)
  expect(readClosed).not.toHaveBeenCalled()

  // This read gets a new promise that nobody resolves, so only the time limit lets the print go
  // on.
  void printPage()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(print).toHaveBeenCalledTimes(2)
  shown.stop()
  vi.useRealTimers()
})

it('has drawn what paper shows by the time that the browser prints', async () => {
  let drawn = false
  // The watcher runs after the change, not during it, so `drawn` is true only if `printPage` waits
  // a tick before it prints.
  const stop = watch(isPrinting, (isNow) => (drawn = isNow))
  const print = vi.fn(() => drawn)
  vi.stubGlobal('print', print)
  await printPage()
  expect(print).toHaveReturnedWith(true)
  // The replaced `print` sends no `beforeprint`, so `printPage` has to reset this itself.
  expect(isPrinting.value).toBe(false)
  stop()
})
