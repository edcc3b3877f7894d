/*
 * Mounts the settings in which people choose the changes they want to hear of, and checks the
 * requests that saving sends. The mocked service writes each accepted request into a short list: a
 * subscription by its type, a person joining it as "join" with its id, and a person leaving it as
 * "leave". A test can have one of these refused by naming it. The subscriptions lie in the
 * notifications store, which the tests fill before mounting or let the card load.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { questions, toasts } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import { useNotifications } from '../../core/stores/notifications'
import { useUser } from '../../core/stores/user'
import { mayLeaveAll } from '../../screens/saving/askBeforeLeaving'
import NotificationSettings from './NotificationSettings.vue'

const me = 7
const entity = {
  entityId: 123,
  entityName: 'Vantrel.Task',
  friendlyName: 'Task',
  service: '',
  resource: 'tasks',
  primaryKey: 'taskId',
}

/**
 * A numeric type serves as the id as well, while a named one gets the id 10. The expected "join
 * 10" below therefore means the subscription called Insert.
 */
const subscription = (subscriptionType: number | string, ...persons: number[]) => ({
  notificationSubscriptionId: typeof subscriptionType === 'number' ? subscriptionType : 10,
  entityId: 123,
  subscriptionType,
  entity,
  notificationSubscribers: persons.map((personId) => ({
    notificationSubscriberId: personId,
    notificationSubscriptionId: 1,
    personId,
  })),
})

/** What is sent, in short. */
let sent: unknown[]
/**
 * The request that fails, in the same short form as in the list, or "reload" for reading the
 * subscriptions.
 */
let refused: unknown

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  sent = []
  refused = undefined
  useUser().data = { personId: me }
  // Throws before it records, so the list holds only what was accepted.
  const take = async (what: unknown) => {
    if (what === refused) throw new Error('Refused')
    sent.push(what)
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([entity]))
  // Only a new subscription carries a type; joining one carries just its id. A new one comes
  // without an id and is answered with its type as the id, so creating type 1 is followed by "join
  // 1".
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, _resource, item) => {
    await take(item.subscriptionType ?? `join ${item.notificationSubscriptionId}`)
    return answer({ ...item, notificationSubscriptionId: item.notificationSubscriptionId || item.subscriptionType })
  })
  vi.spyOn(ApiService, 'deleteItem').mockImplementation(async () => {
    await take('leave')
    return answer(null)
  })
  // Answers with what the store holds already, so reading again after a save brings nothing new.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => {
    if (refused === 'reload') throw new Error('Refused')
    return answer(useNotifications().subscriptionSubscriptions)
  })
})

/**
 * Opens the first row, presses the switches at the given places in turn, then the last button,
 * which saves. The places count from 0 in the order Created, Updated, Deleted, Status Changed.
 */
async function saveWith(listed: ReturnType<typeof subscription>[], ...switches: number[]) {
  useNotifications().subscriptionSubscriptions = listed
  const card = mount(NotificationSettings)
  await card.get('.q-item').trigger('click')
  for (const place of switches) await card.findAll('[role=switch]')[place].trigger('click')
  await card.findAll('button').at(-1)?.trigger('click')
  await flushPromises()
  return card
}

// Each case presses Created. With no such subscription, one is created and then joined; where
// others hold one, it is only joined; where the person is in both the named and the numbered form,
// both are left.
it.each([
  { case: 'anew, by its number', listed: [subscription(2, me)], requests: [1, 'join 1'] },
  { case: 'with others, by its name', listed: [subscription(2, me), subscription('Insert', 1)], requests: ['join 10'] },
  {
    case: 'off, in whichever forms',
    listed: [subscription('Insert', me), subscription(1, me)],
    requests: ['leave', 'leave'],
  },
])('turns a kind on or off: $case', async ({ listed, requests }) => {
  const card = await saveWith(listed, 0)

  expect(sent).toEqual(requests)
  expect(toasts.map(({ text }) => text)).toEqual(['Subscription preferences saved'])
  expect(card.find('[role=switch]').exists()).toBe(false)
})

it('keeps the choice that the service has refused, until it is stored', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // Creating type 1 fails, while Deleted, at place 2, goes through. Updated was on before, so
  // three switches stay on, with Created still waiting to be stored.
  refused = 1
  const card = await saveWith([subscription(2, me)], 0, 2)
  const save = () => card.findAll('button').at(-1)
  expect(toasts.map(({ text }) => text)).toEqual(['Not saved: Created. Please try again.'])
  expect(card.findAll('[role=switch]').map((kind) => kind.attributes('aria-checked'))).toEqual([
    'true',
    'true',
    'true',
    'false',
  ])

  // Type 1 is accepted now, but reading the list afterwards fails, which must not spoil the
  // success. The emptied list shows that Deleted is not sent a second time.
  refused = 'reload'
  sent = []
  await save()?.trigger('click')
  await flushPromises()
  expect(sent).toEqual([1, 'join 1'])
  expect(toasts.at(-1)?.text).toBe('Subscription preferences saved')
})

it('has nothing to save until a switch differs from what is stored, and then lets nobody leave unasked', async () => {
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  // Pressing the same switch twice brings it back to what is stored, so the save button stays
  // disabled and its press does nothing.
  const card = await saveWith([subscription(2, me)], 0, 0)
  expect(card.findAll('button').at(-1)?.attributes()).toHaveProperty('disabled')
  expect(toasts).toEqual([])

  const created = card.get('[role=switch]')
  await created.trigger('keydown')
  expect(await mayLeaveAll()).toBe(true)
  await created.trigger('click')
  // Not awaited, since the question it asks gets no answer here. Taking the questions out also
  // keeps them from the next test, as the list is shared.
  void mayLeaveAll()
  await flushPromises()
  expect(questions.splice(0)).toHaveLength(1)
})

it('shows what is stored by now to whoever is quicker than the answer, but for what they have set', async () => {
  useNotifications().subscriptionSubscriptions = [subscription(2, me)]
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  // Holds the answer back until the test lets it arrive, so that the switch is pressed first. The
  // answer brings Updated and Deleted; Created stays on although the answer lacks it.
  vi.mocked(ApiService.fetchItemList).mockImplementation(async () => {
    await arrived
    return answer([subscription(2, me), subscription(4, me)])
  })
  const card = mount(NotificationSettings)
  await card.get('.q-item').trigger('click')
  await card.get('[role=switch]').trigger('click')
  arrive()
  await flushPromises()
  const switches = card.findAll('[role=switch]').map((kind) => kind.attributes('aria-checked'))
  expect(switches).toEqual(['true', 'true', 'true', 'false'])
})

it('reads what start-up could not read', async () => {
  vi.spyOn(ApiService, 'get').mockResolvedValue(answer({ person: { personId: me }, permissions: [] }))
  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce(new Error('Offline'))
  const card = mount(NotificationSettings)
  await flushPromises()
  // The third subscription is held by person 1 alone, so Created must be missing from the row.
  vi.mocked(ApiService.fetchItemList).mockResolvedValue(
    answer([subscription(2, me), subscription(4, me, 1), subscription(1, 1)]),
  )
  await card.get('button').trigger('click')
  await flushPromises()

  expect(card.findAll('.q-item').map((row) => row.text())).toEqual(['TaskUpdated, Deleted'])
})
