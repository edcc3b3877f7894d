/*
 * Tests the unread messages of the signed-in person: polling for them, marking one or all as read,
 * and changing the person in between. Fake timers drive the poller, and promises that a test
 * resolves itself decide when an answer arrives. That makes it possible to place a sign-out or a
 * mark between a request and its answer.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useNotifications, type NotificationRecipient } from './notifications'
import { useUser } from './user'

const delivery = (notificationRecipientId: number, personId = 7): NotificationRecipient => ({
  notificationRecipientId,
  notificationMessageId: 1,
  personId,
  received: null,
})

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useUser().data = { personId: 7 }
})

it('shows the next person nothing of the one before, even when an answer comes late', async () => {
  // Collects one resolver per read, in order, so that each answer can be given late.
  const answers: ((items: NotificationRecipient[]) => void)[] = []
  const read = vi
    .spyOn(ApiService, 'fetchItemList')
    .mockImplementation(() => new Promise((resolve) => answers.push((items) => resolve(answer(items)))))
  const notifications = useNotifications()
  notifications.startPollingForNotifications()
  answers[0]([delivery(1)])
  // Delivers the first answer and lets the 30 seconds until the next poll pass. That second read
  // stays open while the person changes.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(notifications.notificationRecipients).toHaveLength(1)

  notifications.stopPollingForNotifications()
  useUser().data = { personId: 8 }
  notifications.startPollingForNotifications()
  // Starting again drops deliveries to anyone but person 8 before an answer is there.
  expect(notifications.notificationRecipients).toEqual([])

  // This read belongs to the stopped polling, so its answer is ignored.
  answers[1]([delivery(1)])
  await vi.advanceTimersByTimeAsync(0)
  expect(notifications.notificationRecipients).toEqual([])

  answers[2]([delivery(2, 8)])
  await vi.advanceTimersByTimeAsync(0)
  expect(notifications.notificationRecipients).toEqual([delivery(2, 8)])
  expect(read.mock.lastCall?.[2]).toMatchObject({ filter: { filters: [{ value: 8 }, { operator: 'isnull' }] } })
})

it('takes a message off the list once the service knows that it was read', async () => {
  const notifications = useNotifications()
  notifications.notificationRecipients = [delivery(1), delivery(2)]
  const update = vi.spyOn(ApiService, 'updateItem').mockRejectedValueOnce(new Error('away'))

  // The message leaves the list after the update succeeds, so a failure keeps both.
  await expect(notifications.markNotificationReceived(notifications.notificationRecipients[0])).rejects.toThrow('away')
  expect(notifications.notificationRecipients).toHaveLength(2)

  update.mockResolvedValueOnce(answer({}))
  await notifications.markNotificationReceived(notifications.notificationRecipients[0])
  expect(notifications.notificationRecipients).toEqual([delivery(2)])
})

it('takes the others from a list that still has a message read while it was on its way', async () => {
  const notifications = useNotifications()
  notifications.notificationRecipients = [delivery(1)]
  let arrive = () => {}
  vi.spyOn(ApiService, 'fetchItemList').mockReturnValue(
    new Promise((resolve) => (arrive = () => resolve(answer([delivery(2), delivery(1)])))),
  )
  vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
  // Polling has to start before the message is marked: its read is then under way and still lists
  // message 1, which the store filters out by its key.
  notifications.startPollingForNotifications()
  await notifications.markNotificationReceived(notifications.notificationRecipients[0])
  arrive()
  await vi.advanceTimersByTimeAsync(0)
  // `unreadNotifications` is undefined until an answer was taken, so this also shows that the late
  // one counted.
  expect(notifications.unreadNotifications).toEqual([delivery(2)])
})

it('marks all unread messages in one request', async () => {
  const notifications = useNotifications()
  const update = vi.spyOn(ApiService, 'updateCollection').mockResolvedValue(answer({}))
  // The second message is read already, so just one is sent.
  notifications.notificationRecipients = [delivery(1), { ...delivery(2), received: new Date(0) }]

  expect(await notifications.markAllNotificationsReceived()).toHaveLength(1)
  expect(notifications.notificationRecipients.every(({ received }) => received)).toBe(true)
  // With nothing unread left, the call returns before any request, which keeps the count at one.
  expect(await notifications.markAllNotificationsReceived()).toEqual([])
  expect(update).toHaveBeenCalledOnce()
})
