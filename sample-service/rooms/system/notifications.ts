/*
 * Defines messages, their deliveries to people, and subscriptions, and seeds some conversations.
 * Message and delivery are separate kinds, so whether something was read belongs to the delivery
 * and can differ between recipients. In fill, both helpers end in send: write takes its words as
 * given, while tell makes them from a record first. Seeding needs users, tasks, work requests,
 * orders and assets to be there, and the order of its calls sets the hours of the messages.
 */
import { daysAgo } from '../../daysAgo.ts'
import { listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { everyone, instant, isTheirs, kind, notes, referTo, text, workshop } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { aboutRecord, newsOf, send } from '../../notifications.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/** What people wrote to each other and were told about records: some of it read, and the latest still waiting. */
const fill = (records: Records) => {
  const { all, find, kindNamed } = records
  // People are taken by position, so the first five users must stay in this order, or the messages
  // below would go out under other names.
  const [dana, theo, maya, piotr, alice] = all('User').map(({ personId }) => personId)

  // One task of theo's that is in progress leads to its request, then to the order and the asset,
  // so that the later messages tell of the same piece of work.
  const inProgress = dispositionId(records, 'Task', 'In Progress')
  const task = all('PersonsTasks')
    .filter(({ personId }) => personId === theo)
    .map(({ taskId }) => find('Task', taskId))
    .findLast((one) => one?.dispositionId === inProgress)
  const request = find('WorkRequest', task?.workRequestId)
  const order = find('WorkOrder', request?.workOrderId)
  const asset = find('Asset', request?.assetId)
  const vehicle = asset?.primaryAssetIdentifier

  // The hour grows with the number of messages already kept: if there are none, the first is sent
  // at hour 9 and the ninth, the last one here, at hour 17.
  const write = (from: unknown, to: unknown[], days: number, title: string, message: string, about?: Row) => {
    // Each one an hour after the one before.
    const sent = daysAgo(days, 9 + all('NotificationMessage').length)
    // A message from 6 days ago is passed on with a date 5 days ago as its last argument, while
    // those from 1 day ago get null and stay unread.
    send(records, { title, message, sent, sentFromPersonId: from, ...about }, to, days > 2 ? daysAgo(days - 1) : null)
  }
  // The lookups above may find nothing; the default then puts an empty record in place of
  // undefined.
  const tell = (name: string, record: Row = {}, from: unknown, to: unknown[], days: number, told: string) => {
    const kind = kindNamed(name)
    const news = newsOf(kind, record, told)
    write(from, to, days, news, `${news}.`, aboutRecord(kind, record))
  }

  write(theo, [dana, maya], 6, 'Tires have arrived', 'We can fit them this week. Which day suits you?')
  write(dana, [theo], 5, 'Tires', 'Thursday, please. I will bring it to the workshop.')
  write(alice, [theo, maya, piotr], 4, 'New scanners', 'They are in the parts store. Please try them this week.')
  tell('Asset', asset, alice, [maya], 3, 'was updated')
  write(
    maya,
    [dana, theo, piotr, alice],
    1,
    'Yard closed on Saturday',
    'The Harbor Street Yard is being resurfaced. Please park at the North Depot.',
  )
  tell('WorkOrder', order, maya, [theo, alice], 1, 'is now In Progress')
  tell('Task', task, maya, [theo, piotr], 1, 'was updated')
  tell('WorkRequest', request, theo, [dana, maya], 1, 'is now In Progress')
  write(theo, [maya, piotr], 1, `Parts for ${vehicle}`, 'The last ones went into it today. Can we order more?')
}

export const notifications: Feature = {
  kinds: [
    kind('NotificationMessage', 'notifications', 'notificationMessages', {
      references: { ...referTo('Entity'), sentFromPersonId: 'Person' },
      may: { create: everyone },
      fields: { title: text('Title', { required: true }), message: notes('Message', { required: true }) },
    }),
    kind('NotificationRecipient', 'notifications', 'notificationRecipients', {
      entityId: 303,
      title: 'Message',
      references: referTo('NotificationMessage', 'Person'),
      // Whoever can't look up colleagues has nobody to begin a message to, but may answer, which makes a new record.
      may: { create: workshop },
      // A delivery without an id is still being written and is addressed to somebody else, so
      // isTheirs alone would refuse it to its sender.
      isOwn: (delivery, personId) => !delivery.notificationRecipientId || isTheirs(delivery, personId),
      // The state is worked out from received at each reading and not stored, so the two can't
      // disagree. Other people's deliveries come back as undefined.
      shownTo: (delivery, personId) =>
        isTheirs(delivery, personId) ? { ...delivery, state: delivery.received ? 'Read' : 'Unread' } : undefined,
      columns: {
        'notificationMessage.title': text('Title'),
        'notificationMessage.sentFromPerson.firstName': text('Sender First Name'),
        'notificationMessage.sentFromPerson.lastName': text('Sender Last Name'),
        'notificationMessage.sent': instant('Sent'),
        state: text('State'),
      },
    }),
    kind('NotificationSubscription', 'notifications', 'notificationSubscriptions', {
      references: referTo('Entity'),
      may: { create: everyone, update: everyone, delete: everyone },
    }),
    kind('NotificationSubscriber', 'notifications', 'notificationSubscribers', {
      references: referTo('NotificationSubscription', 'Person'),
      isOwn: isTheirs,
    }),
  ],
  cards: [
    plainCard('notification-settings', 'Notification Settings', 'NotificationSettings'),
    plainCard('create-new-message', 'New Message', 'CreateNewMessage'),
    listCard({
      name: 'notification-recipients-list',
      title: 'Notifications',
      for: everyone,
      section: undefined,
      lists: 'NotificationRecipient',
      details: 'notification-recipient-details',
      rows: [
        ['notificationMessage.title'],
        ['notificationMessage.sentFromPerson.firstName', 'notificationMessage.sentFromPerson.lastName'],
        ['notificationMessage.sent', 'state'],
      ],
      orderBy: 'notificationMessage.sent',
      dir: 'desc',
    }),
    plainCard('notification-recipient-details', 'Notification', 'NotificationRecipientDetail'),
  ],
  fill,
}
