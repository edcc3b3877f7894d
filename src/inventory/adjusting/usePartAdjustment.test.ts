/*
 * Runs `usePartAdjustment` inside a bare component and compares the requests that a save sends, in
 * their order, with what is expected. The service is replaced by spies that note new records and
 * posted lines in `sent`, which starts empty for every test. `open` reads the stock, makes the
 * person's choices and hands back the form, whose `save` the tests then call.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import { isRecord } from '../../core/values'
import { usePartAdjustment } from './usePartAdjustment'

const stored = { partInventoryId: 7, partId: 5, partStoreId: 9, quantity: 40 }
const part = { entityId: 4, entityName: 'Vantrel.Part' }
const shared = { service: 'inventory', resource: 'parts', friendlyName: 'Part', primaryKey: 'partId' }

/** What has been stored, each as "resource: quantity". */
let sent: string[]

beforeEach(() => {
  setActivePinia(createPinia())
  sent = []
  const status = { statusId: 1, name: 'Closed' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([
    { dispositionId: 2, dispositionName: 'Completed', statusId: 1, status },
  ])
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue({ ...shared, ...part })
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(
    answer({ name: 'part-inventory', properties: { quantity: { title: 'Quantity' } } }),
  )
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer<DataRecord>(stored))
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer<DataRecord[]>([{ inventoryTransactionTypeId: 1 }]))
  // One answer serves both kinds of record: a new stock takes its `partInventoryId` from it, a
  // movement its header's key.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, resource, { quantity }) => {
    sent.push(`${resource}: ${quantity}`)
    return answer<DataRecord>({ partInventoryId: 8, inventoryTransactionHeaderId: 1, dispositionId: 2 })
  })
  vi.spyOn(ApiService, 'post').mockImplementation(async (_, line) => {
    sent.push(`line: ${isRecord(line) && line.quantity}`)
    return answer({})
  })
})

/**
 * Mounts the composable as a component's setup would call it, waits for its reads, and then fills
 * in the storeroom and the reason, without which a save is refused.
 */
async function open(place: { partInventoryId?: number; partId?: number }, typed: DataRecord) {
  let form: ReturnType<typeof usePartAdjustment> | undefined
  mount({ setup: () => ((form = usePartAdjustment(place)), () => null) })
  await flushPromises()
  if (!form?.answer.value) throw new Error('It could not be read.')
  const { change } = form.answer.value
  const { quantity, ...others } = typed
  Object.assign(change, { partStoreId: 9, inventoryTransactionReasonId: 3, ...others })
  await flushPromises()
  // The quantity comes after the flush: switching `isTracked` lets a watcher write the stored
  // quantity, 0 for a new stock, which would replace a 4 typed before. Where nobody counts, there
  // is none to type.
  if (change.isTracked && quantity !== undefined) change.quantity = quantity
  return form
}

/**
 * A header has no quantity of its own, so the spy notes "undefined" for it.
 */
const movement = 'inventorytransactionheaders: undefined'
it.each<[string, { partInventoryId?: number; partId?: number }, DataRecord, string[]]>([
  ['a stock that is there', { partInventoryId: 7 }, { quantity: 38 }, [movement, 'line: 38']],
  ['one that nobody counts any more', { partInventoryId: 7 }, { isTracked: false }, [movement, 'line: null']],
  ['a new one', { partId: 5 }, { isTracked: true, quantity: 4 }, ['partinventories: 0', movement, 'line: 4']],
  ['a new one that is still empty', { partId: 5 }, { isTracked: true, quantity: 0 }, ['partinventories: 0']],
  ['a new one that nobody counts', { partId: 5 }, {}, ['partinventories: null']],
])('sets the quantity of %s', async (_, place, typed, expected) => {
  await (await open(place, typed)).save()
  expect(sent).toEqual(expected)
})

// The rejected post never reaches the spy that notes lines. The second save finds the key of the
// stock and goes on with the header it has, so both stand in `sent` just once.
it('puts a part into a storeroom once, however often its first quantity fails', async () => {
  const { save } = await open({ partId: 5 }, { isTracked: true, quantity: 4 })
  vi.mocked(ApiService.post).mockRejectedValueOnce({ status: 500, data: 'Out of order.' })
  await expect(save()).rejects.toMatchObject({ status: 500 })
  await save()
  expect(sent).toEqual(['partinventories: 0', movement, 'line: 4'])
})

it('sets no quantity that is old by now, and asks again where others have changed a typed one', async () => {
  const [left, changed] = [await open({ partInventoryId: 7 }, {}), await open({ partInventoryId: 7 }, { quantity: 30 })]
  // Both forms have read 40, and from here on the service says 38. The untouched form takes the 38
  // over, whereas the typed 30 is refused once and goes through with the second save.
  vi.mocked(ApiService.fetchItem).mockResolvedValue(answer<DataRecord>({ ...stored, quantity: 38 }))
  await left.save()
  await expect(changed.save()).rejects.toThrow(/changed this meanwhile: Quantity/)
  await changed.save()
  expect(sent).toEqual([movement, 'line: 38', movement, 'line: 30'])
})
