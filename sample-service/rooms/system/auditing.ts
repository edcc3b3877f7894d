/*
 * Declares the events that tell of changes and their details, one for each changed field, and the
 * cards on which administrators see them. An event and its details are separate records joined by
 * `auditingEventId`, and the action below picks the details of one event for its section.
 * `fillLast` passes a few assets to `noteChange`, so that there is something to show.
 */
import { noteChange } from '../../auditing.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, lookUp, referTo, type Role, text } from '../../definitions/kind.ts'
import { existing } from '../../editing.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { userNamed } from '../../rights.ts'

const administrators: Role[] = ['administrator']
/**
 * Spread over every field of both kinds, so that all are columns and none can be edited by hand.
 */
const told = { readonly: true, column: true }

/** Some vehicles were entered not long ago. */
const fillLast = (records: Records) => {
  const { all, kindNamed } = records
  // Without such a user the id is `undefined`, and the changes are noted all the same.
  const personId = userNamed('maya.okafor', records)?.personId
  // The empty record stands where the earlier state would be, as the assets are new. The days
  // count down: 9, 8 and 7 days ago.
  all('Asset')
    .slice(0, 3)
    .forEach((asset, index) =>
      noteChange(records, kindNamed('Asset'), {}, asset, { action: 'Created', personId, at: daysAgo(9 - index) }),
    )
}

/** Who has changed what, and when. */
export const auditing: Feature = {
  kinds: [
    kind('AuditingEvent', 'auditing', 'events', {
      entityId: 390,
      isNeverTemplated: true,
      shownBy: ['recordKind', 'recordName'],
      fields: {
        recordKind: text('Kind of Record', told),
        recordName: text('Record', told),
        action: text('Action', told),
        personId: lookUp('Person', 'Person', told),
        happenedOn: instant('Time', told),
      },
    }),
    kind('AuditingEventDetail', 'auditing', 'eventDetails', {
      schema: 'auditingevent-detail-for-grid',
      shownBy: ['fieldName'],
      references: referTo('AuditingEvent'),
      fields: { fieldName: text('Field', told), oldValue: text('Old Value', told), newValue: text('New Value', told) },
    }),
  ],
  cards: [
    listCard({
      name: 'auditing-events-list',
      title: 'Auditing Events',
      for: administrators,
      section: 'admin',
      icon: 'eye',
      lists: 'AuditingEvent',
      rows: [['recordKind', 'recordName'], ['action'], ['person.firstName', 'person.lastName', 'happenedOn']],
      orderBy: 'happenedOn',
      dir: 'desc',
      canAdd: false,
    }),
    detailsCard({
      shows: 'AuditingEvent',
      for: administrators,
      blocks: [{ name: 'AuditingEventDetailList', title: 'Changes' }],
    }),
  ],
  actions: {
    'GET auditing/events/:id/detailssection': (call) => {
      // The id comes from the stored event and not from the path, as the strict comparison below
      // needs the same type on both sides.
      const { auditingEventId } = existing('AuditingEvent', call.place.id, call)
      const lines = call.fleet.records.all('AuditingEventDetail')
      return list(
        'AuditingEventDetail',
        call,
        lines.filter((line) => line.auditingEventId === auditingEventId),
      )
    },
  },
  fillLast,
}
