import { noteChange } from './auditing.ts'
import { asRecord, type Call } from './call.ts'
import { dayIn, toUtc } from './conditions.ts'
import { customFieldsOf, customMetadataOf, customValuesOf } from './customFields.ts'
import { editMetadataOf } from './definitions/describe.ts'
import { type Change, type Kind, lowerFirst, ownFields } from './definitions/kind.ts'
import { dispositionId } from './dispositions.ts'
import { Refusal } from './http.ts'
import { tellSubscribers } from './notifications.ts'
import type { Row } from './query.ts'
import { rightTo } from './rights.ts'
import { templateDefaults, templateRows } from './templates.ts'
import { demandsOf, validate } from './validation.ts'

/** What happens to single records, whether a resource or a named action asks for it. Kinds go by their names. */

const hasRight = (kind: Kind, change: Change, row: Row, { account: { rights, personId } }: Call) => {
  const isOwn = kind.isOwn?.(row, personId)
  return isOwn === undefined ? rights.has(rightTo(change, kind)) : isOwn || rights.has('AllowModificationOfVsnsEntries')
}

export const requireRight = (kind: Kind, change: Change, row: Row, call: Call) => {
  if (hasRight(kind, change, row, call)) return
  throw new Refusal(403, `You are not allowed to ${change} this ${kind.title}.`)
}

/** Values of custom fields are stored after their record, also by those who may make one but not change it. */
export const requireRightToFillIn = (kind: Kind, row: Row, call: Call) => {
  if (!hasRight(kind, 'create', row, call)) requireRight(kind, 'update', row, call)
}

/** A sent value as it is kept: with the type of its field, days where the person is, instants in UTC. */
const kept = (kind: Kind, name: string, value: unknown, { clock }: Call) => {
  const field = kind.fields[name]
  if (value === null || value === undefined) return null
  if (field?.day) return dayIn(value, clock)
  if (field?.type === 'string') return String(value)
  const isNumber = field?.type === 'number' || name in kind.references
  if (!isNumber || typeof value !== 'string') return toUtc(value)
  return value.trim() === '' ? null : Number.isNaN(Number(value)) ? value : Number(value)
}

/** The sent fields under their own names, without the key, related records and what only screens need. */
const cleaned = (kind: Kind, sent: Row, stored: Row, call: Call) => {
  const custom = customFieldsOf(kind, call.fleet.records).map(({ column }) => column)
  const known = [...Object.keys(stored), ...Object.keys(kind.fields), ...Object.keys(kind.references), ...custom]
  const names = new Map(known.map((name) => [name.toLowerCase(), name]))
  const fields = Object.entries(sent).flatMap(([sentName, value]): [string, unknown][] => {
    const name = names.get(sentName.toLowerCase()) ?? lowerFirst(sentName)
    // Rows of lists also carry fields of related records, as "workRequest.assetId".
    const isNested =
      name.includes('.') || names.has(`${name.toLowerCase()}id`) || (typeof value === 'object' && value !== null)
    return isNested || [kind.key, 'id'].includes(name) ? [] : [[name, kept(kind, name, value, call)]]
  })
  return Object.fromEntries(fields)
}

/** A new record begins its workflow at the first disposition. */
export const initialValues = (kind: Kind, { account, fleet: { records } }: Call): Row => {
  const fields = ownFields(kind).map(([name, { initially }]) => [name, initially?.(account.person, records) ?? null])
  const [first] = Object.keys(kind.dispositions)
  return { ...Object.fromEntries(fields), ...(first && { dispositionId: dispositionId(records, kind.name, first) }) }
}

export const existing = (name: string, id: unknown, { fleet: { records }, account }: Call) => {
  const row = records.find(name, id)
  const { title, shownTo } = records.kindNamed(name)
  if (!row || !shownTo(row, account.personId)) throw new Refusal(404, `This ${title} does not exist.`)
  return row
}

/** The record as it is answered, with the related records that the request asks for. */
export const answer = (name: string, row: Row, { fleet, query }: Call) =>
  fleet.records.present(name, row, query.expands)

/** A record with the values of its custom fields, which a form shows among the others. */
export const complete = (name: string, row: Row, call: Call): Row => ({
  ...answer(name, row, call),
  customFieldContent: customValuesOf(call.fleet.records.kindNamed(name), row, call.fleet.records),
})

/** Nobody can change anything in a closed record, whatever their rights. */
export const forEditing = (name: string, row: Row, call: Call, isClosed = false): Row => {
  const { records } = call.fleet
  const kind = records.kindNamed(name)
  const isLocked = isClosed || (Boolean(row[kind.key]) && !hasRight(kind, 'update', row, call))
  const editMetadata = [...editMetadataOf(kind, demandsOf(records, kind, row)), ...customMetadataOf(kind, row, records)]
  return {
    ...complete(name, row, call),
    editMetadata: editMetadata.map((entry) => ({ ...entry, readonly: entry.readonly || isLocked })),
  }
}

export const blank = (name: string, call: Call, templateId: number | null = null): Row => {
  const { records } = call.fleet
  const kind = records.kindNamed(name)
  const hasTemplate = kind.entityId && !kind.isNeverTemplated
  const started = {
    ...initialValues(kind, call),
    ...templateDefaults(records, kind, { templateId }),
    ...(hasTemplate && { templateId }),
  }
  const collections = Object.entries(kind.collections).map(([list, child]): [string, Row[]] => {
    return [list, templateRows(records, templateId, list).map((row) => ({ ...blank(child, call), ...row }))]
  })
  return { ...forEditing(name, { [kind.key]: 0, ...started }, call), ...Object.fromEntries(collections) }
}

const causedBy = ({ account, clock }: Call) => ({ personId: account.personId, at: clock.now.toISOString() })

export const create = (name: string, body: unknown, call: Call) => {
  const { records } = call.fleet
  const kind = records.kindNamed(name)
  const sent = asRecord(body)
  const initial = initialValues(kind, call)
  const row = { ...initial, ...cleaned(kind, sent, initial, call) }
  requireRight(kind, 'create', row, call)
  // What a template locks stays as the template has it.
  validate(records, kind, row, { ...initial, ...templateDefaults(records, kind, row) }, call.clock)
  const created = records.add(name, row)
  noteChange(records, kind, {}, created, { action: 'Created', ...causedBy(call) })
  tellSubscribers(kind, created, ['Insert'], call)
  return created
}

/** Only the sent fields change. */
export const update = (name: string, id: unknown, body: unknown, call: Call) => {
  const kind = call.fleet.records.kindNamed(name)
  const row = existing(name, id, call)
  const changed = { ...row, ...cleaned(kind, asRecord(body), row, call) }
  requireRight(kind, 'update', row, call)
  requireRight(kind, 'update', changed, call)
  validate(call.fleet.records, kind, changed, row, call.clock)
  const hasMoved = row.dispositionId !== changed.dispositionId
  noteChange(call.fleet.records, kind, row, changed, { action: 'Changed', ...causedBy(call) })
  Object.assign(row, changed)
  tellSubscribers(kind, row, hasMoved ? ['Disposition', 'Update'] : ['Update'], call)
  return row
}

export const remove = (name: string, id: unknown, call: Call) => {
  const { records } = call.fleet
  const kind = records.kindNamed(name)
  const row = existing(name, id, call)
  requireRight(kind, 'delete', row, call)
  records.remove(name, id)
  noteChange(records, kind, row, {}, { action: 'Deleted', ...causedBy(call) })
  tellSubscribers(kind, row, ['Delete'], call)
  return {}
}
