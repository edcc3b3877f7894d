import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { ApiService } from '../api/ApiService'
import { allOf, equals } from '../api/query'
import { createPoller } from '../poller'
import type { DataRecord, Entity } from '../types'
import { deepCopy } from '../values'
import { useAuth } from './auth'
import { subscriptionsOfEverybody } from './notificationSubscriptions'
import { useUser } from './user'

export interface NotificationMessage {
  notificationMessageId: number
  title: string
  message: string
  sent: Date
  sentFromPersonId: number
  /** The record that the message is about; none in a message from person to person. */
  entityId?: number | null
  referenceId?: number | null
  entity?: Entity | null
  sentFromPerson?: DataRecord | null
}

/** The delivery of a message to one person; unread until `received`. */
export interface NotificationRecipient {
  notificationRecipientId: number
  notificationMessageId: number
  personId: number
  received?: Date | null
  notificationMessage?: NotificationMessage | null
  person?: DataRecord | null
}

export const useNotifications = defineStore('notifications', () => {
  /** The unread messages of the signed-in person, newest first. */
  const notificationRecipients = ref<NotificationRecipient[]>([])
  /** Whether the service has said what is unread; until then, an empty list says nothing. */
  const isKnown = ref(false)
  const unreadNotifications = computed(() => (isKnown.value ? notificationRecipients.value : undefined))
  /** Keys of the messages read here: an answer that was on its way by then still lists them. */
  const readHere = new Set<number>()
  const poller = createPoller(fetchUnread, { every: 30_000, afterFailure: 300_000 })
  useAuth().atSignOut(poller.stop)

  function startPollingForNotifications() {
    const personId = useUser().data?.personId
    notificationRecipients.value = notificationRecipients.value.filter((delivery) => delivery.personId === personId)
    isKnown.value = false
    poller.start()
  }

  async function fetchUnread(stopped: AbortSignal) {
    const personId = useUser().data?.personId
    if (!personId) throw new Error('Nobody is there to read notifications for')
    const { data } = await ApiService.fetchItemList<NotificationRecipient[]>(
      'notifications',
      'NotificationRecipients',
      {
        filter: allOf(equals('personId', personId), { field: 'received', operator: 'isnull' }),
        expands: [{ name: 'NotificationMessage' }, { name: 'Person' }],
        orderBy: [{ field: 'notificationMessage.sent', dir: 'desc' }],
      },
    )
    if (stopped.aborted) return
    notificationRecipients.value = data.filter((delivery) => !readHere.has(delivery.notificationRecipientId))
    isKnown.value = true
  }

  async function markNotificationReceived(delivery: NotificationRecipient) {
    const id = delivery.notificationRecipientId
    delivery.received = new Date()
    await ApiService.updateItem('notifications', 'notificationrecipients', id, delivery)
    readHere.add(id)
    notificationRecipients.value = notificationRecipients.value.filter((held) => held.notificationRecipientId !== id)
  }

  /** The messages stay listed until the next poll. */
  async function markAllNotificationsReceived() {
    const received = new Date()
    const marked = deepCopy(notificationRecipients.value.filter((delivery) => !delivery.received))
    if (!marked.length) return marked

    for (const delivery of marked) delivery.received = received
    await ApiService.updateCollection('notifications', 'notificationrecipients', marked)
    const ids = new Set(marked.map(({ notificationRecipientId }) => notificationRecipientId))
    for (const delivery of notificationRecipients.value)
      if (ids.has(delivery.notificationRecipientId)) delivery.received = received
    return marked
  }

  return {
    ...subscriptionsOfEverybody(),
    notificationRecipients,
    unreadNotifications,
    startPollingForNotifications,
    markNotificationReceived,
    // For others, as all of `offered/`.
    stopPollingForNotifications: poller.stop,
    pollForUnreadNotifications: poller.start,
    markAllNotificationsReceived,
  }
})
