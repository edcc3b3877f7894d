/*
 * Runs the list of services against a pretended fetch and fake timers, to count how many requests
 * are open at once and how the states add up.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { ServicesList } from './ServicesList'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it.each([
  ['http/1.1', 6],
  ['h2', 20],
])('asks as many services at once as can be answered side by side over %s', async (nextHopProtocol, atOnce) => {
  vi.useFakeTimers()
  const page = { name: '', entryType: '', startTime: 0, duration: 0, toJSON: () => '', nextHopProtocol }
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([page])
  const open = { now: 0, most: 0, ever: 0 }
  vi.stubGlobal('fetch', async () => {
    open.most = Math.max(open.most, ++open.now)
    // The first six answers take five seconds and count as degraded; the other fourteen take 40
    // milliseconds and count as working.
    await new Promise((resolve) => setTimeout(resolve, open.ever++ < 6 ? 5_000 : 40))
    open.now--
    return new Response('{"healthy":true}')
  })
  document.body.replaceChildren(...ServicesList('token'))
  await vi.runAllTimersAsync()
  expect(open).toEqual({ now: 0, most: atOnce, ever: 20 })
  expect(document.body.textContent).toMatch(/Working14Degraded6Down0$/)
})
