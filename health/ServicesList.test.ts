import { afterEach, expect, it, vi } from 'vitest'
import { ServicesList } from './ServicesList'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks no more services at once than a browser has connections, so that none waits for others', async () => {
  vi.useFakeTimers()
  const open = { now: 0, most: 0, ever: 0 }
  vi.stubGlobal('fetch', async () => {
    open.most = Math.max(open.most, ++open.now)
    await new Promise((resolve) => setTimeout(resolve, open.ever++ < 6 ? 5_000 : 40))
    open.now--
    return new Response('{"healthy":true}')
  })
  document.body.replaceChildren(...ServicesList('token'))
  await vi.runAllTimersAsync()
  expect(open).toEqual({ now: 0, most: 6, ever: 20 })
  expect(document.body.textContent).toMatch(/Working14Degraded6Down0$/)
})
