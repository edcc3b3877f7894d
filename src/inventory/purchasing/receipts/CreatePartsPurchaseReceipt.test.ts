/*
 * Receives the parts of an order through the `LinesWindow` of the command and checks that one
 * confirmation more or less never makes a second receipt. Confirming first posts the receipt with
 * `ApiHttpClient`, then hands parts out to tasks with `ApiService.post`, so the tests can let
 * either step fail by itself. `open` goes through the click and returns a `confirm` that passes
 * the same choice every time, as the window would.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiHttpClient } from '../../../core/api/ApiHttpClient'
import { ApiService } from '../../../core/api/ApiService'
import { answer } from '../../../core/api/answer.fixture'
import { LostAnswer } from '../../../core/api/LostAnswer'
import { navigate } from '../../../core/navigation'
import { useDevice } from '../../../core/stores/device'
import { useSecurity } from '../../../core/stores/security'
import { useWorkflows } from '../../../core/stores/workflows'
import type { Entity } from '../../../core/types'
import { openAndClosed } from '../dispositions.fixture'
import LinesWindow from '../LinesWindow.vue'
import CreatePartsPurchaseReceipt from './CreatePartsPurchaseReceipt.vue'
import WorkOrderForParts from './WorkOrderForParts.vue'

const entities = ['PurchaseOrder', 'PurchaseReceipt', 'Task'].map((name, index): Entity => ({
  entityId: index + 1,
  entityName: `Vantrel.${name}`,
  service: 'procurement',
  resource: `${name.toLowerCase()}s`,
  friendlyName: name,
  primaryKey: `${name[0].toLowerCase()}${name.slice(1)}Id`,
}))
/**
 * Open and for parts, with storeroom 3; the tests set 4 where the storeroom has to differ.
 */
const order = {
  purchaseOrderId: 7,
  purchaseTypeId: 1,
  purchaseType: { purchaseTypeName: 'Parts' },
  dispositionId: 1,
  partStoreId: 3,
}
const receipt = { purchaseReceiptId: 90, purchaseOrderId: 7 }

beforeEach(() => {
  // Comes before the stores are used, so that each test starts with stores of its own.
  setActivePinia(createPinia())
  vi.restoreAllMocks()
  useSecurity().setUserPermissions([{ name: 'purchase-receipt-details', permissionTypeId: 3 }])
  useDevice().isMobile = false
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(openAndClosed)
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (key) =>
    answer(entities.filter(({ resource }) => typeof key === 'object' && key.resource === resource)),
  )
  // The lines of the order and the quantities still on order are two separate reads, which belong
  // together by `partId`.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer([{ partId: 21, quantity: 4 }]))
  vi.spyOn(ApiService, 'get').mockImplementation(async () => answer([{ partId: 21, qtyOnOrder: 4 }]))
  vi.spyOn(ApiHttpClient, 'post').mockImplementation(async () => answer(receipt))
})

async function open() {
  const command = mount(CreatePartsPurchaseReceipt, { props: { item: { ...order } } })
  await flushPromises()
  await command.find('button').trigger('click')
  await flushPromises()
  const window = command.getComponent(LinesWindow)
  const { modelValue, confirm } = window.props()
  // The window has no value while it is closed; the check also narrows the type for what follows.
  if (!modelValue) throw new Error('The window has not opened.')
  // Gives one of the parts to a task, without which confirming would have nothing to hand out.
  const forTask = { ...modelValue, lines: modelValue.lines.map((line) => ({ ...line, taskId: 5, taskQuantity: 1 })) }
  // The async wrapper turns a synchronous throw into a rejection, so that `rejects` sees both.
  return { command, window, confirm: async () => confirm(forTask) }
}

// The receipt is posted before the tasks fail, so the second confirmation may repeat the tasks
// alone. Leading to the receipt waits until the window is closed, as there is still something to
// do in it.
it('makes one receipt whatever becomes of the tasks, and leads to it whoever gives up', async () => {
  vi.spyOn(ApiService, 'post').mockRejectedValue({ status: 500 })
  const { command, window, confirm } = await open()
  await expect(confirm()).rejects.toThrow('The parts are received.')
  // With its last part the order is complete.
  await command.setProps({ item: { ...order, dispositionId: 2 } })
  await expect(confirm()).rejects.toThrow('The parts are received.')
  expect(ApiHttpClient.post).toHaveBeenCalledOnce()
  expect(navigate.to).not.toHaveBeenCalled()

  // This is how the window tells that somebody has closed it.
  window.vm.$emit('update:modelValue', undefined)
  await flushPromises()
  expect(navigate.to).toHaveBeenCalledExactlyOnceWith(
    'purchase-receipt-details',
    expect.objectContaining({ contentId: 90 }),
  )
})

it('follows the order to the storeroom and the work order that a colleague has given it meanwhile', async () => {
  const { command, window } = await open()
  // The props change while the window is open, so values copied at opening would still show
  // storeroom 3 and no work order.
  await command.setProps({ item: { ...order, partStoreId: 4, workOrderId: 8 } })
  expect(window.getComponent(WorkOrderForParts).props('delivery')).toMatchObject({ partStoreId: 4, workOrderId: 8 })
})

it('hands the parts out of the storeroom that has taken them in', async () => {
  // The receipt names storeroom 4 while the order still says 3. The parts are in 4, so the usage
  // has to be booked there.
  vi.mocked(ApiHttpClient.post).mockResolvedValue(answer({ ...receipt, partStoreId: 4 }))
  const issue = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({}))
  const { confirm } = await open()
  await confirm()
  expect(issue).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining('taskpartusages'),
    expect.objectContaining({ partStoreId: 4 }),
  )
})

it('closes when nobody knows whether there is a receipt, so that what is on order is read anew', async () => {
  // A lost answer leaves open whether the service has made the receipt. Confirming again could
  // make a second one, so unlike after failed tasks the window does not stay.
  vi.mocked(ApiHttpClient.post).mockRejectedValue(new LostAnswer('No answer.'))
  const { window, confirm } = await open()
  await expect(confirm()).rejects.toThrow('No answer.')
  await flushPromises()
  // No value means that the window is closed.
  expect(window.props('modelValue')).toBeUndefined()
})

it('is offered also when the lines could not be read before', async () => {
  // Fails the first list read alone, so the command has to be offered without knowing its lines
  // and to get them on a later read.
  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce({ status: 500 })
  const { window } = await open()
  expect(window.props('modelValue')?.lines).toHaveLength(1)
})
