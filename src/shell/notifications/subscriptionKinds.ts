import { constants } from '../../core/constants'
import type { NotificationSubscription } from '../../core/stores/notificationSubscriptions'

const { INSERT, UPDATE, DELETE, DISPOSITION } = constants.Notifications.SubscriptionTypes

/** What can happen to a record: for people, as a field, and under the two forms that the service uses. */
export const subscriptionKinds = [
  { title: 'Created', field: 'created', name: 'Insert', number: INSERT },
  { title: 'Updated', field: 'updated', name: 'Update', number: UPDATE },
  { title: 'Deleted', field: 'deleted', name: 'Delete', number: DELETE },
  { title: 'Status Changed', field: 'dispositioned', name: 'Disposition', number: DISPOSITION },
]

export type SubscriptionKind = (typeof subscriptionKinds)[number]

export function resolveSubscriptionType(type: number | string) {
  const kind = subscriptionKinds.find(({ name, number }) => type === name || type === number)
  if (!kind) console.warn(`TypeWarning: Unexpected subscription type ${type}`)
  return kind
}

/** Whether each kind is on, by its field. */
export function subscriptionStates(subscriptions: NotificationSubscription[]): Record<string, boolean> {
  const held = subscriptions.map(({ subscriptionType }) => resolveSubscriptionType(subscriptionType))
  return Object.fromEntries(subscriptionKinds.map((kind) => [kind.field, held.includes(kind)]))
}

/** A row for each kind of record, by name. */
export function subscriptionEntities(subscriptions: NotificationSubscription[]) {
  const ids = [...new Set(subscriptions.map(({ entityId }) => entityId))]
  const rows = ids.map((entityId) => {
    const ofEntity = subscriptions.filter((subscription) => subscription.entityId === entityId)
    const friendlyName = ofEntity[0].entity?.friendlyName ?? ''
    return { entityId, friendlyName, ...subscriptionStates(ofEntity) }
  })
  return rows.sort((one, other) => (one.friendlyName < other.friendlyName ? -1 : 1))
}
