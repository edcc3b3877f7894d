/*
 * Presses the button that turns work request 61 into work order 34, with the service mocked, and
 * follows the order as it is made, started, announced and opened. The setup before each test lets
 * all of that succeed. A test then replaces just the part it is about: a call that fails, an
 * answer that comes late or a permission that is missing.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord, Entity } from '../../core/types'
import CreateInternalWorkOrderFromWorkRequest from './CreateInternalWorkOrderFromWorkRequest.vue'

/**
 * The primary key is the name with a small first letter and "Id" after it: "WorkRequest" gives
 * "workRequestId". It has to match the keys of the records below.
 */
const entity = (entityId: number, name: string, resource: string): Entity => ({
  entityId,
  entityName: `Vantrel.${name}`,
  service: 'maintenance',
  resource,
  friendlyName: name,
  primaryKey: `${name[0].toLowerCase()}${name.slice(1)}Id`,
})
const entities = [entity(1, 'WorkRequest', 'workrequests'), entity(2, 'WorkOrder', 'workorders')]

/**
 * The workOrderId has to be null and not just absent, since the button is offered only on a strict
 * comparison with null. A function gives each caller an object of its own.
 */
const request = (): DataRecord => ({ workRequestId: 61, workOrderId: null })
const order = { workOrderId: 34, dispositionId: 1, notes: 'As it was made' }

// The order counts. The stores need an active Pinia before they are used, and the mocks are
// restored before the new spies are set, or these would be undone at once. The toasts are one
// array that all tests share, so it is emptied in place.
beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  toasts.length = 0
  vi.restoreAllMocks()
  useSecurity().setUserPermissions([{ name: 'work-order-details', permissionTypeId: 3 }])
  // Its id of 7 differs from the 1 that the order is made with, so that the change can be seen in
  // what is sent.
  const started = {
    dispositionId: 7,
    dispositionName: 'In Progress',
    statusId: 1,
    status: { statusId: 1, name: 'Open' },
  }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([started])
  vi.spyOn(navigate, 'to').mockResolvedValue()
  // Answers only a lookup by resource; with another kind of key the list is empty.
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (key) =>
    answer(entities.filter(({ resource }) => typeof key === 'object' && key.resource === resource)),
  )
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer(order))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async () => answer(order))
  vi.spyOn(ApiHttpClient, 'post').mockImplementation(async () => answer(order))
})

/**
 * Waits for what mounting sets off, so that the button is there before it is pressed. The button
 * is looked up again at each press, as it may have gone in between.
 */
async function show() {
  const command = mount(CreateInternalWorkOrderFromWorkRequest, { props: { item: request() } })
  await flushPromises()
  const press = () => command.find('button').trigger('click')
  return { command, press }
}

it('makes one work order, begins it and opens it, however often it is pressed', async () => {
  const { command, press } = await show()
  // The first press isn't awaited, so the second comes while the first is still being dealt with.
  void press()
  await press()
  await flushPromises()
  // No type and no vendor were chosen, so neither is in the query.
  expect(ApiHttpClient.post).toHaveBeenCalledExactlyOnceWith(
    '/maintenance/workorders/createWorkOrderFromWorkRequest?workRequestId=61',
  )
  // The order goes back whole, notes included, with nothing but its disposition changed.
  expect(vi.mocked(ApiService.updateItem).mock.lastCall).toEqual([
    'maintenance',
    'workorders',
    34,
    { ...order, dispositionId: 7 },
  ])
  expect(navigate.to).toHaveBeenCalledExactlyOnceWith('work-order-details', expect.objectContaining({ contentId: 34 }))
  expect(command.emitted('work-order-activity')).toEqual([[true], [false]])
  // The update of the order comes first, because starting it announces that before the conversion
  // reports the new order and the changed request.
  expect(useEntities().actions).toMatchObject([
    { action: 'update', itemId: 34, entityName: 'Vantrel.WorkOrder' },
    { action: 'create', itemId: 34, entityName: 'Vantrel.WorkOrder' },
    { action: 'update', itemId: 61, entityName: 'Vantrel.WorkRequest' },
  ])

  // The person may have stayed.
  expect(command.find('button').exists()).toBe(false)
  // Another request object without a work order takes the place of the converted one, and the
  // button is offered again.
  await command.setProps({ item: request() })
  expect(command.find('button').exists()).toBe(true)
})

// Each row has a function that makes one call fail, and what is expected then: whether the order
// is opened, whether the button is still there, and a part of the message. Only a plain refusal
// leaves the button, because in the other two cases an order exists or may exist, and another
// press could make a second one.
it.each<[string, () => unknown, { opens: boolean; isOffered: boolean; says: string }]>([
  [
    'it is refused',
    () => vi.mocked(ApiHttpClient.post).mockRejectedValue({ status: 500, data: { friendlyMessage: 'Not now.' } }),
    { opens: false, isOffered: true, says: 'Not now.' },
  ],
  [
    'nobody knows whether it is made',
    () => vi.mocked(ApiHttpClient.post).mockRejectedValue(new LostAnswer('The connection was lost.')),
    { opens: false, isOffered: false, says: 'may be stored all the same' },
  ],
  [
    'it is made, but can not begin',
    () => vi.mocked(ApiService.updateItem).mockRejectedValue({ status: 500, data: {} }),
    { opens: true, isOffered: false, says: 'The new work order is not "In Progress" yet' },
  ],
])('gives the screen back when %s', async (_, fail, { opens, isOffered, says }) => {
  // Runs after the common setup, so its rejection replaces the answer that was set there.
  fail()
  const { command, press } = await show()
  await press()
  await flushPromises()
  expect(command.emitted('work-order-activity')).toEqual([[true], [false]])
  expect(navigate.to).toHaveBeenCalledTimes(opens ? 1 : 0)
  expect(command.find('button').exists()).toBe(isOffered)
  // Also a refusal: somebody else may have been faster.
  expect(useEntities().actions.map(({ action }) => action)).toContain('update')
  expect(toasts.map(({ text }) => text).join()).toContain(says)
})

it('leaves whoever has gone elsewhere where they are', async () => {
  // Will hold the function that resolves the request, so that the test decides when the order
  // arrives.
  let arrive = () => {}
  vi.mocked(ApiHttpClient.post).mockReturnValue(new Promise((resolve) => (arrive = () => resolve(answer(order)))))
  const { command, press } = await show()
  await press()
  // The component goes while the request is still pending. The order is started all the same, but
  // nobody is taken to it.
  command.unmount()
  arrive()
  await flushPromises()
  expect(ApiService.updateItem).toHaveBeenCalled()
  expect(navigate.to).not.toHaveBeenCalled()
  expect(toasts.map(({ text }) => text)).toEqual(['The WorkOrder has been created.'])
})

it('stays on the request for whoever may not open the new order', async () => {
  // Takes away the permission for the card of the work order that the setup has given.
  useSecurity().setUserPermissions([])
  const { press } = await show()
  await press()
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['The WorkOrder has been created.'])
  expect(navigate.to).not.toHaveBeenCalled()
})
