import { ref } from 'vue'
import { ApiService } from '../api/ApiService'
import type { Entity } from '../types'
import { deepCopy } from '../values'
import { useEntities } from './entities'

export interface NotificationSubscriber {
  notificationSubscriberId: number
  notificationSubscriptionId: number
  personId: number
}

/** Which persons are told of one kind of event of one entity. */
export interface NotificationSubscription {
  notificationSubscriptionId: number
  entityId: number
  /** The service delivers the number or its name. */
  subscriptionType: number | string
  notificationSubscribers: NotificationSubscriber[]
  entity?: Entity | null
}

interface SubscriptionOptions {
  entityId: number
  subscriptionType: number | string
  personId: number
}

interface SubscriberChange {
  notificationSubscription?: NotificationSubscription
  options: SubscriptionOptions
}

type Id = number | null | undefined

const isSubscribed = (subscription: NotificationSubscription, person: number) =>
  subscription.notificationSubscribers.some(({ personId }) => personId === person)

export const readSubscriptions = () =>
  ApiService.fetchItemList('notifications', 'notificationsubscriptions', {
    expands: [{ name: 'NotificationSubscribers' }, { name: 'Entity' }],
  })

/** The part of the notifications store that knows who is told of what. */
export function subscriptionsOfEverybody() {
  const status = ref<'not_ready' | 'loading' | 'ready'>('not_ready')
  /** Null until loaded. */
  const subscriptionSubscriptions = ref<NotificationSubscription[] | null>(null)

  async function fetchNotificationSubscriptions() {
    status.value = 'loading'
    const { data } = await readSubscriptions()
    subscriptionSubscriptions.value = data
    status.value = 'ready'
  }

  /** Copies of a person's subscriptions: all, or with two ids those to the entity that the first one names. */
  function notificationSubscriptions(...ids: [personId?: Id] | [entityId: Id, personId: Id]) {
    const [personId, entityId] = ids.toReversed()
    const found = subscriptionSubscriptions.value?.filter(
      (subscription) =>
        (!entityId || subscription.entityId === entityId) && (!personId || isSubscribed(subscription, personId)),
    )
    return found ? deepCopy(found) : null
  }

  /** Turns one kind of event of one entity on or off for a person. */
  async function setNotificationSubscription(options: SubscriptionOptions & { value: boolean }) {
    status.value = 'loading'
    const ofKind = (subscriptionSubscriptions.value ?? []).filter(
      ({ entityId, subscriptionType }) =>
        entityId === options.entityId && subscriptionType === options.subscriptionType,
    )
    // Several subscriptions may stand for the same kind: the one that holds the person counts.
    const own = ofKind.find((subscription) => isSubscribed(subscription, options.personId))
    if (options.value)
      await addNotificationSubscriber({ isNew: !ofKind.length, notificationSubscription: own ?? ofKind[0], options })
    else await deleteNotificationSubscriber({ notificationSubscription: own, options })
    status.value = 'ready'
  }

  async function addNotificationSubscriber(change: SubscriberChange & { isNew?: boolean }) {
    const { personId } = change.options
    const subscription = change.isNew
      ? await createNotificationSubscription(change.options)
      : change.notificationSubscription
    if (!subscription || isSubscribed(subscription, personId)) return

    const { data } = await ApiService.createItem<NotificationSubscriber>('notifications', 'notificationSubscribers', {
      notificationSubscriberId: 0,
      notificationSubscriptionId: subscription.notificationSubscriptionId,
      personId,
    })
    replaceSubscribers(subscription, [...subscription.notificationSubscribers, data])
  }

  /** A subscription without the person is left alone: it belongs to others. */
  async function deleteNotificationSubscriber({ notificationSubscription, options }: SubscriberChange) {
    const subscribers = notificationSubscription?.notificationSubscribers ?? []
    const own = subscribers.find(({ personId }) => personId === options.personId)
    if (!notificationSubscription || !own) return

    await ApiService.deleteItem('notifications', 'notificationSubscribers', own.notificationSubscriberId)
    replaceSubscribers(
      notificationSubscription,
      subscribers.filter(({ personId }) => personId !== options.personId),
    )
  }

  async function createNotificationSubscription({ entityId, subscriptionType }: Omit<SubscriptionOptions, 'personId'>) {
    loadedSubscriptions('add')
    const { data } = await ApiService.createItem<NotificationSubscription>(
      'notifications',
      'notificationsubscriptions',
      { notificationSubscriptionId: 0, entityId, subscriptionType },
      { expands: [{ name: 'Entity' }] },
    )
    const created = {
      ...data,
      notificationSubscribers: [],
      entity: useEntities().entity({ entityId }),
    }
    subscriptionSubscriptions.value = [...loadedSubscriptions('add'), created]
    return created
  }

  async function deleteNotificationSubscription(id: number) {
    loadedSubscriptions('remove')
    await ApiService.deleteItem('notifications', 'notificationsubscriptions', id)
    subscriptionSubscriptions.value = loadedSubscriptions('remove').filter(
      ({ notificationSubscriptionId }) => notificationSubscriptionId !== id,
    )
  }

  function replaceSubscribers(of: NotificationSubscription, notificationSubscribers: NotificationSubscriber[]) {
    subscriptionSubscriptions.value = loadedSubscriptions('update').map((held) =>
      held.notificationSubscriptionId === of.notificationSubscriptionId ? { ...of, notificationSubscribers } : held,
    )
  }

  // Also asked before a request: the service must not take a change that no list here would show.
  function loadedSubscriptions(change: 'add' | 'update' | 'remove') {
    if (!subscriptionSubscriptions.value) throw new Error(`Cannot ${change} Notification Subscription`)
    return subscriptionSubscriptions.value
  }

  return {
    status,
    subscriptionSubscriptions,
    fetchNotificationSubscriptions,
    notificationSubscriptions,
    setNotificationSubscription,
    addNotificationSubscriber,
    deleteNotificationSubscriber,
    createNotificationSubscription,
    // For others, as all of `offered/`.
    deleteNotificationSubscription,
  }
}
