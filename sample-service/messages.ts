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

export const send = ({ add }: Records, message: Row, personIds: Iterable<unknown>) => {
  const { notificationMessageId } = add('NotificationMessage', { entityId: null, referenceId: null, ...message })
  for (const personId of personIds) add('NotificationRecipient', { notificationMessageId, personId, received: null })
}

/** Each subscriber gets one message, about the first of the events. Whoever caused it knows already. */
export const tellSubscribers = (
  { entityId, key, title, shownBy }: Kind,
  row: Row,
  happened: (keyof typeof events)[],
  { fleet: { records }, account: { person, personId: author }, clock }: Call,
) => {
  const told = new Set<unknown>([author])
  for (const event of happened) {
    const { number, told: verb } = events[event]
    const subscribers = records.all('NotificationSubscriber').filter((subscriber) => {
      const subscription = records.find('NotificationSubscription', subscriber.notificationSubscriptionId)
      const isWanted = [event, String(number)].includes(String(subscription?.subscriptionType))
      return isWanted && subscription?.entityId === entityId && !told.has(subscriber.personId)
    })
    const personIds = new Set(subscribers.map(({ personId }) => personId))
    if (!personIds.size) continue

    const disposition = event === 'Disposition' && records.find('Disposition', row.dispositionId)?.dispositionName
    const news = [title, ...shownBy.map((field) => row[field]), verb, disposition].filter(Boolean).join(' ')
    const message = `${news}, by ${person.firstName} ${person.lastName}.`
    const about = { entityId, referenceId: row[key] }
    send(
      records,
      { title: news, message, sent: clock.now.toISOString(), sentFromPersonId: author, ...about },
      personIds,
    )
    personIds.forEach((personId) => told.add(personId))
  }
}
