/*
 * Opens the notification menu in the document and presses its buttons, with service and router
 * mocked. The deliveries get into the store by a real poll that is stopped right after its first
 * answer, so the menu reads them as it would in use. The tests then compare three things: the
 * toasts, the list that remains in the store, and the path given to the router.
 */
import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { connectRouter } from '../../core/navigation'
import { useDevice } from '../../core/stores/device'
import { useEntities } from '../../core/stores/entities'
import { useNotifications } from '../../core/stores/notifications'
import { useSecurity } from '../../core/stores/security'
import { useUser } from '../../core/stores/user'
import NotificationsMenu from './NotificationsMenu.vue'

const push = vi.fn(async () => {})
/**
 * Searches the whole document, so that parts of the menu drawn outside its own element are found
 * too.
 */
const body = new DOMWrapper(document.body)
const named = (text: string) => body.findAll('button').filter((button) => button.text() === text)

/**
 * The text has eleven words, one more than the menu shows before it cuts off with dots.
 */
async function open(count: number, message: object) {
  const deliveries = Array.from({ length: count }, (_, index) => ({
    notificationRecipientId: index + 1,
    personId: 7,
    notificationMessage: {
      title: `Message ${index + 1}`,
      message: 'One two three four five six seven eight nine ten eleven',
      ...message,
    },
  }))
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(deliveries))
  useNotifications().startPollingForNotifications()
  await flushPromises()
  // One answer is enough; without this, the polling would go on through the following tests.
  useNotifications().stopPollingForNotifications()
  // Replaces whatever the previous test left in the body, and provides a button of the same type
  // that the menu is given.
  document.body.innerHTML = '<button data-button-type="bell" />'
  mount(NotificationsMenu, { props: { modelValue: true, buttonType: 'bell' }, attachTo: document.body })
  await flushPromises()
  // Unfolds every message, since the buttons belong to the unfolded part.
  for (const row of body.findAll('.q-expansion-item .q-item')) await row.trigger('click')
}

beforeEach(() => {
  setActivePinia(createPinia())
  useUser().data = { personId: 7 }
  // Most tests need the Dismiss and View Details buttons, which a desktop doesn't show.
  useDevice().isAndroid = true
  toasts.length = 0
  useSecurity().setUserPermissions([{ name: 'purchase-order-details', permissionTypeId: 3 }])
  connectRouter({ push, replace: push, back: () => {} })
})

it('shows the beginning of the newest ten, and nothing to press beside them on a desktop', async () => {
  useDevice().isAndroid = false
  await open(25, {})
  expect(body.findAll('.q-expansion-item')).toHaveLength(10)
  expect(body.text()).toContain('nine ten ...')
  expect([...named('Dismiss'), ...named('View Details')]).toEqual([])
})

it('takes a dismissed message off the list, and says so when that fails', async () => {
  await open(2, {})
  // Refuses the first attempt only. The message has to stay on the list, or the second press would
  // find the wrong one; after that press, one of the two is left.
  const update = vi.spyOn(ApiService, 'updateItem').mockRejectedValueOnce(new Error('Out of order'))
  await named('Dismiss')[0].trigger('click')
  await flushPromises()
  expect(toasts.map(({ text }) => text)).toEqual(['Out of order'])

  update.mockResolvedValue(answer({}))
  await named('Dismiss')[0].trigger('click')
  await flushPromises()
  expect(useNotifications().notificationRecipients).toHaveLength(1)
})

it('opens the record of a message, which is read by that; without the record it stays unread', async () => {
  await open(1, { entityId: 6, referenceId: 12 })
  const update = vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
  const entity = vi.spyOn(useEntities(), 'fetchEntityAdvanced').mockRejectedValueOnce(new Error('No such kind'))
  await named('View Details')[0].trigger('click')
  await flushPromises()
  // Nothing was opened, so nothing may be marked as read: both lists of calls are empty.
  expect([toasts[0].text, push.mock.calls, update.mock.calls]).toEqual(['No such kind', [], []])

  // The card's name comes from the friendly name: "Purchase Order" becomes purchase-order-details,
  // which is also the permission given in the setup. The key 12 goes into the path as encoded
  // JSON.
  entity.mockResolvedValue({
    entityId: 6,
    entityName: 'Vantrel.PurchaseOrder',
    friendlyName: 'Purchase Order',
    resource: 'purchaseOrders',
    service: 'inventory',
    primaryKey: 'purchaseOrderId',
  })
  await named('View Details')[0].trigger('click')
  await flushPromises()
  expect(push).toHaveBeenCalledWith(`/mobile/cards/purchase-order-details/${btoa('{"contentId":12}')}`)
  expect(useNotifications().notificationRecipients).toEqual([])
})
