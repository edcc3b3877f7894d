import { BroadcastChannel } from 'node:worker_threads'
import { afterEach, vi } from 'vitest'
import { deepCopy } from './core/values'

// A busy machine is no fault of the client, and needs more than the usual second to load what comes later.
const { waitFor, waitUntil } = vi
const PATIENCE = 20_000
vi.waitFor = (check, options = PATIENCE) => waitFor(check, options)
vi.waitUntil = (check, options = PATIENCE) => waitUntil(check, options)

// Components find here what main.ts installs for them, and none outlives its test. The tests of the sample service run
// without a page.
if (typeof window !== 'undefined') {
  // An animation that ends with its component would count as a failure here.
  vi.stubGlobal('CSS', { supports: () => false })
  // happy-dom has none.
  vi.stubGlobal('BroadcastChannel', BroadcastChannel)
  // Dates and lists that Node copies are none to the page, which has its own.
  vi.stubGlobal('structuredClone', deepCopy)
  vi.stubGlobal('fetch', async (address: unknown) => {
    throw new Error(`No test may ask the network for ${address}.`)
  })
  const { config, enableAutoUnmount } = await import('@vue/test-utils')
  const { Quasar } = await import('quasar')
  config.global.plugins.push([Quasar, {}])
  enableAutoUnmount(afterEach)
}
