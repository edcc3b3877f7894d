/*
 * Writes the audit trail: one event for a change to a record, and one detail for each field that
 * differs, with the old and new value as text. The event is added first, since its id ties the
 * details to it.
 */
import type { Kind } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

interface Cause {
  action: 'Created' | 'Changed' | 'Deleted'
  personId: unknown
  at: string
}

const nameOf = ({ shownBy }: Kind, record: Row) =>
  shownBy
    .map((field) => record[field])
    .filter(Boolean)
    .join(' ')

/** What a field holds, as people would say it. */
const valueText = ({ fields }: Kind, name: string, value: unknown, { find, kindNamed }: Records) => {
  // A reference is shown by the name of the record it points to; when that can't be found, the
  // bare id is noted. Empty values stay null, while 0 and false become text.
  const { to } = fields[name]
  const chosen = to && find(to, value)
  if (to && chosen) return nameOf(kindNamed(to), chosen)
  return value === null || value === undefined ? null : String(value)
}

/** Notes which fields of a record somebody has changed. What belongs to one person is nobody else's concern. */
export const noteChange = (records: Records, kind: Kind, before: Row, after: Row, cause: Cause) => {
  if (!kind.entityId || kind.isOwn || kind.area === 'auditing') return
  // Missing and null count as the same, so a field that goes from undefined to null is no change.
  const changed = Object.keys(kind.fields).filter((name) => (before[name] ?? null) !== (after[name] ?? null))
  if (!changed.length) return
  // Merged, so the name can still be built when one side lacks some of the fields.
  const record = { ...before, ...after }
  const { action, personId, at } = cause
  const { auditingEventId } = records.add('AuditingEvent', {
    recordKind: kind.title,
    recordName: nameOf(kind, record) || String(record[kind.key]),
    action,
    personId,
    happenedOn: at,
  })
  for (const name of changed) {
    records.add('AuditingEventDetail', {
      auditingEventId,
      fieldName: kind.fields[name].title,
      oldValue: valueText(kind, name, before[name], records),
      newValue: valueText(kind, name, after[name], records),
    })
  }
}
