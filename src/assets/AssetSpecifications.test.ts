/*
 * Mounts the asset specifications over a stubbed service and checks what preSave emits. The stub
 * of fetchItemAction has to be in place before mounting, since its answer holds the open work
 * orders and requests. The test then calls preSave on the mounted component and reads the emitted
 * custom-save event, whose type ends in completed or failed. Open work that gets listed goes
 * together with failed.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import type { DataRecord } from '../core/types'
import AssetSpecifications from './AssetSpecifications.vue'

beforeEach(() => setActivePinia(createPinia()))

const order = { workOrderId: 5, workOrderIdentifier: 'WO-5' }
const request = { workRequestId: 7, workRequestName: 'WR-7' }

/**
 * A key of 0 makes the asset a new one; the default 3 is one that exists.
 */
async function show(status: string, assetId = 3) {
  const item: DataRecord = { assetId, dispositionId: 1, disposition: { status: { name: status } } }
  const view = mount(AssetSpecifications, { props: { schema: { name: 'asset', properties: {} }, item } })
  await flushPromises()
  return view
}

// Each row holds the status, the key, the open orders, the open requests and the lines expected.
// The first two rows have an open order and still expect no line: the status Active or a key of 0
// makes open work irrelevant.
it.each([
  ['an asset that stays in the fleet', 'Active', 3, [order], [], []],
  ['a new one', 'Inactive', 0, [order], [], []],
  ['one without open work', 'Inactive', 3, [], [], []],
  ['one with an open order', 'Inactive', 3, [order], [], ['WO-5']],
  ['one with an open request', 'Inactive', 3, [], [request], ['WR-7']],
])('%s is saved unless open work shows', async (_, status, assetId, openWorkOrders, openWorkRequests, shown) => {
  vi.spyOn(ApiService, 'fetchItemAction').mockResolvedValue(answer({ openWorkOrders, openWorkRequests }))
  const view = await show(status, assetId)
  await view.vm.preSave()
  expect(view.findAll('li').map((item) => item.text())).toEqual(shown)
  // The outer array has one entry, so a second event would fail the test too.
  expect(view.emitted('custom-save')).toMatchObject([[{ type: `pre-save-${shown.length ? 'failed' : 'completed'}` }]])
})

it('saves nothing before it is known what is open, nor when that can not be read', async () => {
  // The promise runs its callback at once, so arrive is the real resolver before anything uses it.
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  const open = answer({ openWorkOrders: [order], openWorkRequests: [] })
  const read = vi.spyOn(ApiService, 'fetchItemAction').mockReturnValue(arrived.then(() => open))
  const view = await show('Inactive')
  // Not awaited, because it can not finish before arrive is called below.
  const saved = view.vm.preSave()
  await flushPromises()
  expect(view.emitted('custom-save')).toBeUndefined()
  arrive()
  await saved
  expect(view.emitted('custom-save')).toMatchObject([[{ type: 'pre-save-failed' }]])

  read.mockRejectedValue(new Error('Offline'))
  await expect(view.vm.preSave()).rejects.toThrow('Nothing is saved')
  // Still the one event of the first attempt: a rejected preSave emits neither completed nor
  // failed.
  expect(view.emitted('custom-save')).toHaveLength(1)
})
