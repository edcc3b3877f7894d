import { applyTemplateValue } from './applyTemplateValue.ts'
import { asRecords, type Call } from './call.ts'
import { answer, blank, complete, create, existing, forEditing, remove, update } from './editing.ts'
import type { Fleet } from './fleet.ts'
import { json } from './http.ts'
import type { Row } from './query.ts'
import { member } from './records.ts'
import { findRoute } from './routes.ts'

const readable = (name: string, { fleet: { records }, account }: Call) => {
  const { shownTo } = records.kindNamed(name)
  const shown = records.all(name).map((row) => shownTo(row, account.personId))
  return shown.filter((row) => row !== undefined)
}

/** One page of the records that the request asks for, out of all that the person may read or out of the given ones. */
export const list = (name: string, call: Call, rows = readable(name, call)) => {
  const { fleet, query, clock } = call
  const { data, total } = fleet.records.list(name, query, clock, rows)
  return json(data, 200, { 'vantrel-total-count': String(total) })
}

const createOne = (name: string, call: Call) => answer(name, create(name, call.body, call), call)
const updateOne = (name: string, call: Call) => answer(name, update(name, call.place.id, call.body, call), call)

const eachOf = (name: string, call: Call, act: (row: Row, id: unknown) => Row) => {
  const { key } = call.fleet.records.kindNamed(name)
  return asRecords(call.body).map((row) => act(row, member(row, key)))
}

/** What every kind of record can do, by method and the end of the path. The first match counts. */
const verbs: Record<string, (name: string, call: Call) => unknown> = {
  'GET ': (name, call) => list(name, call),
  'GET add': (name, call) => blank(name, call),
  'GET default/:template': (name, call) => blank(name, call, Number(call.place.template)),
  'POST applytemplatevalue': applyTemplateValue,
  'GET :id': (name, call) => complete(name, existing(name, call.place.id, call), call),
  'GET :id/edit': (name, call) => forEditing(name, existing(name, call.place.id, call), call),
  'POST create': createOne,
  'PUT :id/update': updateOne,
  'DELETE :id/delete': (name, call) => remove(name, call.place.id, call),
  'POST createcollection': (name, call) => eachOf(name, call, (row) => answer(name, create(name, row, call), call)),
  'POST updatecollection': (name, call) =>
    eachOf(name, call, (row, id) => answer(name, update(name, id, row, call), call)),
  'POST deletecollection': (name, call) => eachOf(name, call, (_, id) => remove(name, id, call)),
  // Users and security groups are saved without the last word.
  'POST ': createOne,
  'PUT :id': updateOne,
}

export const findResource = ({ records }: Fleet, method: string, [area = '', resource = '', ...end]: string[]) => {
  const kind = records.kindAt(area, resource)
  const name = kind?.figures && method !== 'GET' ? undefined : kind?.name
  // A trailing "list" is another name of the resource itself.
  const found = name && findRoute(verbs, method, end[0]?.toLowerCase() === 'list' ? end.slice(1) : end)
  return found ? { place: found.place, handle: (call: Call) => found.handle(name, call) } : undefined
}
