/*
 * Declares the records that describe other records, such as entities, templates and custom fields,
 * along with settings, currencies, notifications and documents, and the cards and action
 * permissions that go with them. Rights come in two ways: may lists roles, while isOwn looks at
 * the single row and, where a kind has it, takes the place of the role's right in editing.ts. A
 * message is stored once as a NotificationMessage, and each NotificationRecipient points to it for
 * one person, so the notification list reads title and sender through that reference.
 */
import { type Card, listCard } from './card.ts'
import { everyone, instant, isTheirs, kind, notes, referTo, type Role, text, workshop, yesNo } from './kind.ts'

/** The scope of what a person keeps for themselves; screens know it by this id. */
const userSettingType = 2

/**
 * Shared by custom field values and notification subscriptions. Neither declares an isOwn, so the
 * rights of the role alone decide on their changes.
 */
const open = { create: everyone, update: everyone, delete: everyone }

/** What the service keeps about its own records, and about who is told and who set what. */
export const systemKinds = [
  kind('Entity', 'entities', 'entities', { shownBy: ['friendlyName'] }),
  kind('EntityProperty', 'entities', 'entityProperties', { references: referTo('Entity', 'FieldType') }),
  kind('DataType', 'entities', 'dataTypes'),
  kind('FieldType', 'entities', 'fieldTypes', { references: referTo('DataType') }),
  kind('RuleOperator', 'entities', 'ruleOperators'),
  kind('DataTypeRuleOperatorMapping', 'entities', 'dataTypeRuleOperatorMappings', {
    references: referTo('DataType', 'RuleOperator'),
  }),
  kind('Status', 'entities', 'statuses'),
  kind('Disposition', 'entities', 'dispositions', {
    shownBy: ['dispositionName', 'status.name'],
    references: referTo('Status'),
  }),
  kind('EntityDispositionMapping', 'entities', 'entityDispositionMappings', {
    references: referTo('Entity', 'Disposition'),
  }),
  kind('Template', 'entities', 'templates', { references: { ...referTo('Entity'), parentTemplateId: 'Template' } }),
  kind('CustomField', 'entities', 'customFields', { references: referTo('Entity', 'FieldType') }),
  kind('AvailableCustomFieldValue', 'entities', 'availableCustomFieldValues', {
    references: referTo('CustomField'),
  }),
  kind('HiddenField', 'entities', 'hiddenFields', {
    references: referTo('Template', 'EntityProperty', 'CustomField'),
  }),
  kind('EntityCustomFieldValue', 'entities', 'entityCustomFieldValues', {
    references: referTo('CustomField'),
    may: open,
    fields: { value: notes('Value') },
  }),

  kind('SettingType', 'settings', 'settingTypes'),
  kind('Setting', 'settings', 'settings', {
    references: referTo('SettingType'),
    // Both parts must hold: for person 7, a setting of type 2 with referencedEntityId 7 is their
    // own, but one of another type with the same number is not. Any other setting takes
    // AllowModificationOfVsnsEntries to change. Since update in editing.ts tests the row before
    // and after the change, nobody can hand their own setting to someone else without that right.
    isOwn: ({ settingTypeId, referencedEntityId }, personId) =>
      settingTypeId === userSettingType && referencedEntityId === personId,
    fields: { key: text('Key', { required: true }), value: notes('Value') },
  }),
  kind('CurrencyCode', 'accounting', 'currencyCodes'),
  kind('CustomerCurrency', 'accounting', 'customerCurrencies', { references: referTo('CurrencyCode') }),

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
    // A delivery that is still being made has no id yet and passes whoever it is addressed to;
    // without this first test, people could write only to themselves unless they held
    // AllowModificationOfVsnsEntries. Once stored, it can be changed by its recipient.
    isOwn: (delivery, personId) => !delivery.notificationRecipientId || isTheirs(delivery, personId),
    // Only the recipient sees a delivery; for others the result is undefined, which existing in
    // editing.ts turns into a 404. The state is worked out on a copy at each reading, Read as soon
    // as received holds a value, so the stored row never carries it and it can't go stale.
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
    may: open,
  }),
  kind('NotificationSubscriber', 'notifications', 'notificationSubscribers', {
    references: referTo('NotificationSubscription', 'Person'),
    isOwn: isTheirs,
  }),

  kind('Document', 'documents', 'attachment', {
    may: { create: everyone },
    fields: { name: text('Name'), isActive: yesNo('Active') },
  }),
]

/** A screen that needs no description beyond its name. */
const plainCard = (name: string, title: string, component: string, more: Partial<Card> = {}): Card => ({
  name,
  title,
  for: everyone,
  // What is passed as more is spread after this, so it can replace these values as well as add to
  // them.
  view: () => ({ name: component, title, type: 'NONE' }),
  ...more,
})

/**
 * Of the plain cards, only settings has a section and so an entry in the menu; the others are
 * opened by name. The notification list names notification-recipient-details as its details, so
 * that card must keep its name. It sorts by the time of sending, latest first.
 */
export const systemCards: Card[] = [
  plainCard('settings', 'Settings', 'Settings', { section: 'admin', icon: 'settings' }),
  plainCard('navigation-settings', 'Navigation Settings', 'NavigationSettings'),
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
  plainCard('entity-creation', 'New Record', 'CreateTemplatedEntity'),
]

/** What people may do beside changing records and opening cards. */
export const actionPermissions: Record<string, Role[]> = {
  PrintBarcodes: ['technician', 'clerk', 'manager', 'administrator'],
  VantrelWebApiDocumentation: ['administrator'],
  AllowModificationOfVsnsEntries: ['administrator'],
}
