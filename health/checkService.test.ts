/*
 * Pins down how a health answer and the time it took turn into a state. A stubbed fetch answers
 * after a delay on fake timers, so seconds pass at once and elapsed comes out exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { checkService } from './checkService'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const serve = (answer: Response, delay = 0) => {
  // What follows the delay in setTimeout is handed to resolve, so the promise holds the answer
  // once the clock gets there.
  const request = vi.fn(() => new Promise((resolve) => setTimeout(resolve, delay, answer)))
  vi.stubGlobal('fetch', request)
  return request
}

it.each([
  ['{"healthy":true}', 200, 'working'],
  ['', 200, 'working'],
  ['{"healthy":false}', 200, 'down'],
  ['{"healthy":"true"}', 200, 'down'],
  ['{}', 200, 'down'],
  ['<!doctype html>', 200, 'down'],
  ['{"healthy":true}', 201, 'down'],
  ['{"healthy":true}', 503, 'down'],
])('takes %j with the status %i for %s', async (body, status, state) => {
  serve(new Response(body, { status }))
  const found = checkService('Assets', 'token')
  // The check has to be running, but not yet awaited, when the clock moves: awaited first, it
  // would never get its answer.
  await vi.runAllTimersAsync()
  expect(await found).toEqual(state === 'down' ? { state } : { state, elapsed: 0 })
})

it.each([
  [2000, 'working'],
  [2001, 'degraded'],
])('counts an answer after %i ms as %s', async (elapsed, state) => {
  const request = serve(new Response('{"healthy":true}'), elapsed)
  const found = checkService('Contact Info', 'token')
  await vi.runAllTimersAsync()
  expect(await found).toEqual({ state, elapsed })
  expect(request).toHaveBeenCalledWith(
    '/api/contactinfo/health',
    expect.objectContaining({ headers: expect.objectContaining({ authorization: 'Bearer token' }) }),
  )
})
