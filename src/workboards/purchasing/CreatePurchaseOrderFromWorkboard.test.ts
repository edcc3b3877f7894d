/*
 * Tests the question that comes before a requisition is ordered: which lines, and into which
 * storeroom. `drop` mounts it, asks about the requisition and returns what the window was given,
 * so a test can call `order` as the window would. The requests are mocked, and the one that orders
 * answers with nothing, so the order's id has to come from the requisition read anew.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import OrderWindow from '../../inventory/purchasing/orders/OrderWindow.vue'
import CreatePurchaseOrderFromWorkboard from './CreatePurchaseOrderFromWorkboard.vue'

const requisition = { purchaseRequisitionId: 7, partStoreId: 3 }
const line = { purchaseRequisitionItemId: 11, quantity: 4, price: 31.5 }
/** By resource. */
const records: Record<string, DataRecord> = {
  partstores: { partStoreId: 3, siteId: 5 },
  purchaserequisitions: { purchaseRequisitionId: 7, purchaseOrderId: 90 },
  purchaseorders: { purchaseOrderId: 90, partStoreId: 3 },
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The module shares this one list, so it is emptied in place.
  toasts.length = 0
  vi.restoreAllMocks()
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([line]))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) => answer(records[resource]))
  vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
  vi.spyOn(ApiHttpClient, 'post').mockResolvedValue(answer([]))
})

async function drop() {
  const question = mount(CreatePurchaseOrderFromWorkboard)
  await question.vm.ask(requisition)
  await flushPromises()
  const { order, modelValue } = question.getComponent(OrderWindow).props()
  // Looks up the props anew at each call, as they change once the order is done.
  const isOpen = () => Boolean(question.getComponent(OrderWindow).props().modelValue)
  return { order, choice: modelValue, isOpen }
}

it('orders what was chosen, and puts the order into another storeroom only where one was chosen', async () => {
  const { order, choice, isOpen } = await drop()
  expect(choice).toMatchObject({ partStoreId: 3, lines: [{ ...line, include: true }] })

  // Storeroom 3 is the requisition's own, so the order needs no update.
  await order([line], 3)
  expect(ApiHttpClient.post).toHaveBeenCalledExactlyOnceWith(
    '/procurement/workboard/CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=7',
    [line],
  )
  expect(ApiService.updateItem).not.toHaveBeenCalled()
  expect(isOpen()).toBe(false)
  expect(toasts).toMatchObject([{ type: 'success', text: 'Purchase Order created successfully' }])
  expect(useEntities().actions).toMatchObject([{ action: 'update', itemId: 7 }])

  // Storeroom 8 is another one: the requisition read anew names order 90, which is sent back whole
  // with only its `partStoreId` changed.
  await (await drop()).order([line], 8)
  expect(ApiService.updateItem).toHaveBeenCalledExactlyOnceWith('procurement', 'purchaseorders', 90, {
    ...records.purchaseorders,
    partStoreId: 8,
  })
})

const refusal = { status: 400, data: { friendlyMessage: 'How many?' } }
// After a refusal there is no order, so people can try again. After a lost answer there may be
// one, and when only the update fails there is one, so ordering again could make a second.
it.each([
  ['refused', () => vi.mocked(ApiHttpClient.post).mockRejectedValue(refusal), true],
  ['answered by nobody', () => vi.mocked(ApiHttpClient.post).mockRejectedValue(new LostAnswer('Offline.')), false],
  ['left without its storeroom', () => vi.mocked(ApiService.updateItem).mockRejectedValue(refusal), false],
])('stays open only while there can be no order yet: %s', async (_, fail, staysOpen) => {
  fail()
  const { order, isOpen } = await drop()
  // It must differ from storeroom 3, or the last case would never come to the update that fails.
  await expect(order([line], 8)).rejects.toBeTruthy()
  await flushPromises()
  expect(isOpen()).toBe(staysOpen)
  // The board reads what has become of it.
  expect(useEntities().actions).toHaveLength(1)
})
