/*
 * Stores news about a row as one NotificationMessage with a NotificationRecipient for each person.
 * tellSubscribers takes the events in the order given, finds who subscribed to each for this kind
 * of record, words the message with newsOf and stores it through send. The set of people already
 * told is carried from event to event, so the order of the events decides which news a person
 * gets.
 */
import type { Call } from './call.ts'
import type { Kind } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** What can happen to records, under the names and numbers that subscriptions have for it. */
const events = {
  Insert: { number: 1, told: 'was created' },
  Update: { number: 2, told: 'was updated' },
  Delete: { number: 4, told: 'was deleted' },
  Disposition: { number: 5, told: 'is now' },
}

export const aboutRecord = ({ entityId, key }: Kind, row: Row) => ({ entityId, referenceId: row[key] })
/**
 * Falsy parts drop out, so an event without a disposition leaves no stray "false", and an empty
 * field no double blank. A field holding 0 drops out as well.
 */
export const newsOf = ({ title, shownBy }: Kind, row: Row, ...told: unknown[]) =>
  [title, ...shownBy.map((field) => row[field]), ...told].filter(Boolean).join(' ')

export const send = ({ add }: Records, message: Row, personIds: Iterable<unknown>, received: string | null = null) => {
  const { notificationMessageId } = add('NotificationMessage', { entityId: null, referenceId: null, ...message })
  for (const personId of personIds) add('NotificationRecipient', { notificationMessageId, personId, received })
}

/** Each subscriber gets one message, about the first of the events. Whoever caused it knows already. */
export const tellSubscribers = (
  kind: Kind,
  row: Row,
  happened: (keyof typeof events)[],
  { fleet: { records }, account: { person, personId: author }, clock }: Call,
) => {
  const told = new Set<unknown>([author])
  for (const event of happened) {
    const { number, told: verb } = events[event]
    // A subscription may hold the event's name or its number: for Update, "Update", "2" and 2 all
    // fit.
    const subscribers = records.all('NotificationSubscriber').filter((subscriber) => {
      const subscription = records.find('NotificationSubscription', subscriber.notificationSubscriptionId)
      const isWanted = [event, String(number)].includes(String(subscription?.subscriptionType))
      return isWanted && subscription?.entityId === kind.entityId && !told.has(subscriber.personId)
    })
    const personIds = new Set(subscribers.map(({ personId }) => personId))
    // Without this, an event that nobody is waiting for would leave a message without recipients.
    if (!personIds.size) continue

    const disposition = event === 'Disposition' && records.find('Disposition', row.dispositionId)?.dispositionName
    const title = newsOf(kind, row, verb, disposition)
    const message = `${title}, by ${person.firstName} ${person.lastName}.`
    const sent = { sent: clock.now.toISOString(), sentFromPersonId: author }
    send(records, { title, message, ...sent, ...aboutRecord(kind, row) }, personIds)
    personIds.forEach((personId) => told.add(personId))
  }
}
