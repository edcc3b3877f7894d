/*
 * Tests who is told of what: switching one kind of event on or off for a person, and looking up a
 * person's subscriptions. The lists are set directly instead of being fetched, and the mocked
 * service notes each creation and deletion, so that the tests can compare the requests as well as
 * the resulting lists.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useNotifications } from './notifications'

/**
 * Subscriber ids are made from both keys: person 7 in subscription 2 gets 2 * 100 + 7 = 207, the
 * id in `delete 207` below.
 */
const subscription = (id: number, subscribers: number[], subscriptionType: number | string = 1) => ({
  notificationSubscriptionId: id,
  entityId: 123,
  subscriptionType,
  notificationSubscribers: subscribers.map((personId) => ({
    notificationSubscriberId: id * 100 + personId,
    notificationSubscriptionId: id,
    personId,
  })),
})

beforeEach(() => setActivePinia(createPinia()))

// Each inner array of `listed` and `after` is one subscription of the same kind, given by its
// persons. In `turned on twice`, person 7 is found in the second one, so nothing is sent although
// the first lacks them.
it.each([
  { case: 'turned on anew', listed: [], value: true, sent: ['subscription', 'subscriber'], after: [[7]] },
  { case: 'turned on beside others', listed: [[1]], value: true, sent: ['subscriber'], after: [[1, 7]] },
  { case: 'turned on twice', listed: [[1], [7]], value: true, sent: [], after: [[1], [7]] },
  { case: 'turned off', listed: [[1], [2, 7]], value: false, sent: ['delete 207'], after: [[1], [2]] },
  { case: 'turned off without being on', listed: [[1]], value: false, sent: [], after: [[1]] },
])('tells the right persons when a kind is $case', async ({ listed, value, sent, after }) => {
  const requests: string[] = []
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, resource, item) => {
    requests.push(resource === 'notificationSubscribers' ? 'subscriber' : 'subscription')
    // A new subscription is sent with id 0 and gets 9; a subscriber keeps the id of the
    // subscription it joins.
    return answer({ ...item, notificationSubscriptionId: item.notificationSubscriptionId || 9 })
  })
  vi.spyOn(ApiService, 'deleteItem').mockImplementation(async (_area, _resource, id) => {
    requests.push(`delete ${id}`)
    return answer(null)
  })
  const notifications = useNotifications()
  // The same kind under its name is another one.
  const named = subscription(50, [], 'Insert')
  // `named` has the same entity and comes first, so a search by entity alone would pick it.
  notifications.subscriptionSubscriptions = [named, ...listed.map((persons, index) => subscription(index + 1, persons))]

  await notifications.setNotificationSubscription({ entityId: 123, subscriptionType: 1, personId: 7, value })

  expect(requests).toEqual(sent)
  expect(notifications.status).toBe('ready')
  const ofKind = notifications.subscriptionSubscriptions.filter(({ subscriptionType }) => subscriptionType === 1)
  expect(ofKind.map((kind) => kind.notificationSubscribers.map(({ personId }) => personId))).toEqual(after)
})

it('hands out copies of a person’s subscriptions, to one entity or to all', () => {
  const notifications = useNotifications()
  // Null means not loaded yet, as opposed to an empty list.
  expect(notifications.notificationSubscriptions(7)).toBeNull()

  notifications.subscriptionSubscriptions = [
    subscription(1, [7]),
    { ...subscription(2, [7]), entityId: 5 },
    subscription(3, [1]),
  ]
  const ids = (list: { notificationSubscriptionId: number }[] | null) =>
    list?.map(({ notificationSubscriptionId }) => notificationSubscriptionId)
  expect(ids(notifications.notificationSubscriptions(7))).toEqual([1, 2])
  // With two ids the entity comes first; a single id is the person.
  expect(ids(notifications.notificationSubscriptions(5, 7))).toEqual([2])
  expect(ids(notifications.notificationSubscriptions(123, null))).toEqual([1, 3])

  // If these were the held objects, person 7 would now be missing from them and the next lookup
  // would come back empty.
  for (const copy of notifications.notificationSubscriptions(7) ?? []) copy.notificationSubscribers = []
  expect(ids(notifications.notificationSubscriptions(7))).toEqual([1, 2])
})
