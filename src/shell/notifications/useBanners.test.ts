/*
 * Runs the banners against the real notifications store, which polls a mocked service on a fake
 * clock. A test sets what the service holds as unread, moves the clock to the next poll and reads
 * the banners from the toasts. What counts is the difference between two polls, so each test first
 * lets an opening list arrive.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import { useNotifications, type NotificationRecipient } from '../../core/stores/notifications'
import { useUser } from '../../core/stores/user'
import type { Entity } from '../../core/types'
import { useBanners } from './useBanners'

const delivery = (notificationRecipientId: number, title: string, about = {}): NotificationRecipient => ({
  notificationRecipientId,
  notificationMessageId: 1,
  personId: 7,
  notificationMessage: {
    notificationMessageId: 1,
    title,
    message: '',
    sent: new Date(),
    sentFromPersonId: 2,
    ...about,
  },
})

/**
 * What the service answers at the next poll. It is copied for each answer, so changing it here
 * can't reach into the store.
 */
let unread: NotificationRecipient[]
/**
 * Moves on by the 30 seconds between two polls and lets the promises in between settle.
 */
const nextPoll = () => vi.advanceTimersByTimeAsync(30_000)
/**
 * The smallest component that can run the function as its setup, as a page would.
 */
const page = () => mount({ setup: useBanners, template: '<i />' })
const banners = () => toasts.map(({ text }) => text)

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useUser().data = { personId: 7 }
  toasts.length = 0
  unread = [delivery(1, 'Old')]
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer([...unread]))
  vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({}))
})
afterEach(() => {
  // Comes before the real timers return, because the polling was started on the fake clock and has
  // to be stopped there.
  useNotifications().stopPollingForNotifications()
  vi.useRealTimers()
})

it.each(['before', 'after'])(
  'announces only what arrives later than the first list, which came %s the page',
  async (when) => {
    if (when === 'after') page()
    useNotifications().startPollingForNotifications()
    // Lets the first answer arrive without moving the clock towards the second poll.
    await vi.advanceTimersByTimeAsync(0)
    if (when === 'before') page()
    expect(banners()).toEqual([])

    // One was read elsewhere in the meantime; two people wrote the same.
    unread = [delivery(4, 'Later'), delivery(3, 'Out of fuel'), delivery(2, 'Out of fuel')]
    await nextPoll()
    expect(banners()).toEqual(['Later', 'Out of fuel', 'Out of fuel'])

    // Reading one message shortens the list. The two that remain were known before, so the count
    // stays at three.
    await useNotifications().markNotificationReceived(unread[0])
    expect(banners()).toHaveLength(3)
  },
)

it('announces the very first message of a person', async () => {
  // An empty first list is still a list to compare with, unlike none at all, so message 1 is news
  // at the next poll.
  unread = []
  page()
  useNotifications().startPollingForNotifications()
  await vi.advanceTimersByTimeAsync(0)
  unread = [delivery(1, 'Welcome')]
  await nextPoll()
  expect(banners()).toEqual(['Welcome'])
})

it('announces only the newest of many, as after a long break', async () => {
  page()
  useNotifications().startPollingForNotifications()
  await vi.advanceTimersByTimeAsync(0)
  // Seven are new at once, but only the first five get a banner, 9 down to 5; 4 and 3 are left
  // out.
  unread = [9, 8, 7, 6, 5, 4, 3].map((id) => delivery(id, `No. ${id}`))
  await nextPoll()
  expect(banners()).toEqual(['No. 9', 'No. 8', 'No. 7', 'No. 6', 'No. 5'])

  // Nobody looked in the meantime.
  unread = [delivery(10, 'No. 10'), ...unread]
  // Five banners are still showing when number 10 comes. The count stays at five with number 10
  // among them, so an older one has made room.
  await nextPoll()
  expect(banners()).toHaveLength(5)
  expect(banners()).toContain('No. 10')
})

it('lets open screens show the change that a message tells of', async () => {
  const entity: Entity = {
    entityId: 159,
    entityName: 'Vantrel.WorkRequest',
    service: 'maintenance',
    resource: 'workrequests',
    friendlyName: 'Work Request',
    primaryKey: 'workRequestId',
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([entity]))
  page()
  useNotifications().startPollingForNotifications()
  await vi.advanceTimersByTimeAsync(0)
  // The message names entity 159 and record 7. Its arrival alone must put an update of that record
  // among the store's actions; nobody presses the banner.
  unread = [delivery(2, 'Work Request WR-7 was updated', { entityId: 159, referenceId: 7 })]
  await nextPoll()
  expect(useEntities().actions).toMatchObject([{ action: 'update', entityId: 159, itemId: 7 }])
})
