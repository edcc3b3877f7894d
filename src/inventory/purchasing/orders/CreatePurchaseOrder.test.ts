/*
 * Mounts the command that turns a requisition into an order, with the API and the navigation
 * replaced by spies, and checks when it is offered, what it posts and where it leads. Services are
 * ordered with the click itself, while parts pass through a `LinesWindow`, whose `confirm` prop
 * the last test calls directly. The list spy reads `rows` anew at every call, so a test changes
 * what the service holds by assigning to it, before the command reads again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiHttpClient } from '../../../core/api/ApiHttpClient'
import { ApiService } from '../../../core/api/ApiService'
import { answer } from '../../../core/api/answer.fixture'
import { toasts } from '../../../core/messages'
import { navigate } from '../../../core/navigation'
import { useEntities } from '../../../core/stores/entities'
import { useSecurity } from '../../../core/stores/security'
import { useWorkflows } from '../../../core/stores/workflows'
import type { DataRecord, Entity } from '../../../core/types'
import { openAndClosed } from '../dispositions.fixture'
import LinesWindow from '../LinesWindow.vue'
import CreatePurchaseOrder from './CreatePurchaseOrder.vue'

/**
 * Derives the names from one word: `PurchaseOrder` gives the resource `purchaseorders` and the key
 * `purchaseOrderId`.
 */
const entity = (entityId: number, name: string): Entity => ({
  entityId,
  entityName: `Vantrel.${name}`,
  service: 'procurement',
  resource: `${name.toLowerCase()}s`,
  friendlyName: name,
  primaryKey: `${name[0].toLowerCase()}${name.slice(1)}Id`,
})
const entities = [entity(1, 'PurchaseRequisition'), entity(2, 'PurchaseOrder')]

/**
 * Meets every condition for an order: it is stored, open, and has no order yet. The cases below
 * break one condition at a time.
 */
const requisition = {
  purchaseRequisitionId: 7,
  purchaseTypeId: 1,
  purchaseType: { purchaseTypeName: 'Parts' },
  dispositionId: 1,
  purchaseOrderId: null,
  partStoreId: 3,
  partStore: { partStoreId: 3, siteId: 5 },
}
const services = { ...requisition, purchaseTypeId: 2, purchaseType: { purchaseTypeName: 'Services' } }
const line = { purchaseRequisitionItemId: 11, partId: 21, quantity: 4, price: 31.5 }
const order = { purchaseOrderId: 90, partStoreId: 3 }

let rows: DataRecord[]
// The new Pinia has to be active before a store is used, since the permissions and the spy on
// `dispositions` go into the stores of that instance.
beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.restoreAllMocks()
  useSecurity().setUserPermissions([{ name: 'purchase-order-details', permissionTypeId: 3 }])
  rows = [line]
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(openAndClosed)
  vi.spyOn(navigate, 'to').mockResolvedValue()
  // Answers with the entity whose resource is asked for, and with an empty list when the key is no
  // object.
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (key) =>
    answer(entities.filter(({ resource }) => typeof key === 'object' && key.resource === resource)),
  )
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer(rows))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer(order))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async () => answer(order))
  vi.spyOn(ApiHttpClient, 'post').mockImplementation(async () => answer(order))
})

/**
 * Waits until the requests made on mounting are settled, because the button depends on them.
 */
async function show(item: DataRecord) {
  const command = mount(CreatePurchaseOrder, { props: { item } })
  await flushPromises()
  return command
}

it.each([
  ['an open one', requisition, true],
  ['one that has an order', { ...requisition, purchaseOrderId: 4 }, false],
  ['a closed one', { ...requisition, dispositionId: 2 }, false],
  ['a new one', { ...requisition, purchaseRequisitionId: 0 }, false],
])('is offered for what can be ordered: %s', async (_, item, isOffered) => {
  expect((await show(item)).find('button').exists()).toBe(isOffered)
})

// The list spy does return a row here, yet the posted body is empty: for services the rows decide
// whether the command is offered, not what is sent.
it('orders services at once, and nothing where there are none', async () => {
  const command = await show(services)
  await command.find('button').trigger('click')
  await flushPromises()
  expect(ApiHttpClient.post).toHaveBeenCalledExactlyOnceWith(
    '/procurement/purchaseorders/CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=7',
    [],
  )
  expect(navigate.to).toHaveBeenCalledExactlyOnceWith(
    'purchase-order-details',
    expect.objectContaining({ contentId: 90 }),
  )
  // Two records have changed: the order is new, and requisition 7 now has an order.
  expect(useEntities().actions).toMatchObject([{ action: 'create' }, { action: 'update', itemId: 7 }])

  // Has to come before the next mount, which reads the list again.
  rows = []
  expect((await show(services)).find('button').exists()).toBe(false)
})

it('offers the parts as they are by now, also if they could not be read before', async () => {
  // Fails the first list read alone; later reads fall back to the implementation that returns
  // `rows`.
  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce({ status: 500, data: { friendlyMessage: 'Not now.' } })
  const command = await show(requisition)
  // The second click must show 6 and not the 4 of the first, so lines kept from an earlier read
  // would fail here.
  for (const quantity of [4, 6]) {
    rows = [{ ...line, quantity }]
    await command.find('button').trigger('click')
    await flushPromises()
    expect(command.getComponent(LinesWindow).props().modelValue?.lines).toMatchObject(rows)
  }
})

it('orders into the chosen storeroom, and opens the order also where that fails', async () => {
  const command = await show(requisition)
  await command.find('button').trigger('click')
  await flushPromises()
  const { modelValue, confirm } = command.getComponent(LinesWindow).props()
  if (!modelValue) throw new Error('The window has not opened.')
  expect(modelValue.lines).toEqual([{ ...line, include: true }])

  // From here on the order can be made but not moved to another storeroom.
  vi.mocked(ApiService.updateItem).mockRejectedValue({ status: 500, data: { friendlyMessage: 'Not now.' } })
  // Storeroom 8 differs from the 3 of the new order, which is what causes the update. Quantity 3
  // at 31.5 gives the total of 94.5 that is expected below.
  const changed = { ...modelValue, partStoreId: 8, lines: [{ ...modelValue.lines[0], quantity: 3 }] }
  await expect(confirm(changed)).rejects.toThrow('does not have the chosen storeroom')
  expect(ApiHttpClient.post).toHaveBeenCalledWith(expect.anything(), [
    expect.objectContaining({ quantity: 3, price: 31.5, totalPrice: 94.5 }),
  ])
  // The update carries the whole order as fetched, with the storeroom alone replaced.
  expect(ApiService.updateItem).toHaveBeenCalledExactlyOnceWith('procurement', 'purchaseorders', 90, {
    ...order,
    partStoreId: 8,
  })
  // The order exists despite the failure, so people are still led to it.
  expect(navigate.to).toHaveBeenCalledOnce()
})
