/*
 * Turns what happened to a row into stored notifications. For each event in turn, tellSubscribers
 * asks subscribersTo for the people, leaves out those already told, and has send add one message
 * and its recipients. Titles come from newsOf and the link back to the row from aboutRecord.
 */
import type { Call } from './call.ts'
import type { Kind } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** What can happen to records, under the names and numbers that subscriptions have for it. */
const events = {
  Insert: { number: 1, news: 'was created' },
  Update: { number: 2, news: 'was updated' },
  Delete: { number: 4, news: 'was deleted' },
  Disposition: { number: 5, news: 'is now' },
}
type Event = keyof typeof events

export const aboutRecord = ({ entityId, key }: Kind, row: Row) => ({ entityId, referenceId: row[key] })
export const newsOf = ({ title, shownBy }: Kind, row: Row, ...told: unknown[]) =>
  [title, ...shownBy.map((field) => row[field]), ...told].filter(Boolean).join(' ')

export const send = ({ add }: Records, message: Row, personIds: Iterable<unknown>, received: string | null = null) => {
  // The message is added first because its recipients need its id. The nulls stand before the
  // spread, so a message about a record overrides them and one about no record keeps them.
  const { notificationMessageId } = add('NotificationMessage', { entityId: null, referenceId: null, ...message })
  for (const personId of personIds) add('NotificationRecipient', { notificationMessageId, personId, received })
}

const subscribersTo = (event: Event, { entityId }: Kind, { all }: Records) => {
  // Subscriptions may be stored under either spelling; for Delete these are "Delete" and "4", and
  // a numeric 4 fits too once it is made a string.
  const spellings = [event, String(events[event].number)]
  const subscriptionIds = all('NotificationSubscription')
    .filter((one) => one.entityId === entityId && spellings.includes(String(one.subscriptionType)))
    .map(({ notificationSubscriptionId }) => notificationSubscriptionId)
  return all('NotificationSubscriber')
    .filter(({ notificationSubscriptionId }) => subscriptionIds.includes(notificationSubscriptionId))
    .map(({ personId }) => personId)
}

/** Each subscriber gets one notification, of the first of the events. Whoever caused it knows already. */
export const tellSubscribers = (
  kind: Kind,
  row: Row,
  happened: Event[],
  { fleet: { records }, account: { person, personId: author }, clock }: Call,
) => {
  const told = new Set<unknown>([author])
  for (const event of happened) {
    // The Set makes one recipient of a person who holds several fitting subscriptions.
    const personIds = new Set(subscribersTo(event, kind, records).filter((personId) => !told.has(personId)))
    if (!personIds.size) continue

    const disposition = event === 'Disposition' && records.find('Disposition', row.dispositionId)?.dispositionName
    const title = newsOf(kind, row, events[event].news, disposition)
    const message = `${title}, by ${person.firstName} ${person.lastName}.`
    const sent = { sent: clock.now.toISOString(), sentFromPersonId: author }
    send(records, { title, message, ...sent, ...aboutRecord(kind, row) }, personIds)
    // Given Disposition and then Update, a person subscribed to both hears of the disposition and
    // is passed over for the update.
    personIds.forEach((personId) => told.add(personId))
  }
}
