/*
 * Keeps the records of one fleet in a map for each kind and answers lookups, lists and pages from
 * them. A list is filtered, sorted, then cut into a page or into groups, and related records are
 * put in last. Paths in filters and orders run through `valuesIn` and `follow`, which step between
 * rows by way of `related`; expansion leans on the same `related`. Kinds with `figures` get their
 * rows from that function instead of from the map. Rows are handed out as the stored objects
 * themselves, so a change to one is seen by whoever reads it later.
 */
import type { Clock } from './conditions.ts'
import { type Kind, ownFields } from './definitions/kind.ts'
import { relationOf as findRelation, same, spelling } from './definitions/paths.ts'
import { type Expansion, expansionOf, grouped, matches, meant, type Query, type Row, sorted, total } from './query.ts'

export const member = (row: Row, name: string) => row[spelling(row, name) ?? name]
/**
 * Lists and null are also of type "object", and `follow` must not walk into either as if they had
 * named fields.
 */
const isRecord = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Everything one fleet keeps, in memory. Rows hold foreign keys; related records are found through them. */
export const createRecords = (kinds: Kind[]) => {
  // Ids count up from `lastId`, so the first record without an id of its own gets 1.
  const tables = new Map(kinds.map((kind) => [kind.name, { kind, rows: new Map<string, Row>(), lastId: 0 }]))
  const tableOf = (name: string) => {
    const table = tables.get(name)
    if (!table) throw new Error(`There is no kind of record named ${name}.`)
    return table
  }
  const kindNamed = (name: string) => tableOf(name).kind
  const kindAt = (area: string, resource: string) =>
    kinds.find((kind) => same(kind.area, area) && same(kind.resource, resource))

  // Figures receive `all` and `find` and may thus build on other kinds, but two kinds whose
  // figures ask for each other would never come to an end.
  const all = (name: string): Row[] => kindNamed(name).figures?.({ all, find }) ?? [...tableOf(name).rows.values()]
  // Stored ids are compared as text without regard to case, as `add` files them in lower case.
  // Figures are searched row by row and need the exact text.
  const find = (name: string, id: unknown): Row | undefined => {
    const { kind, rows } = tableOf(name)
    if (kind.figures) return all(name).find((row) => String(row[kind.key]) === String(id))
    return rows.get(String(id).toLowerCase())
  }

  // Some lists ask this for fifty thousand rows.
  const relations = new Map<string, ReturnType<typeof findRelation>>()
  // The test is `has` and not the value, so that a name without a relation is remembered too and
  // not searched again.
  const relationOf = (kind: Kind, name: string) => {
    const place = `${kind.name}.${name}`
    if (!relations.has(place)) relations.set(place, findRelation(kind, name, kinds))
    return relations.get(place)
  }

  /** The one record of a foreign key, or the list of those that point back. */
  const related = (kind: Kind, row: Row, name: string) => {
    const relation = relationOf(kind, name)
    if (!relation) return undefined
    const { field, kind: target } = relation
    // A foreign key gives a list of one, which holds undefined if the record is gone. Otherwise
    // the rows count that hold this row's key under the same field name, compared strictly: 7 does
    // not find "7".
    const rows = field
      ? [find(target.name, row[field])]
      : all(target.name).filter((other) => other[kind.key] === row[kind.key])
    return { name: relation.name, kind: target, isList: !field, rows }
  }

  /** The values at the end of a path: null for a missing record, undefined when the path holds an unknown name. */
  const follow = (kind: Kind | undefined, row: Row, [name, ...rest]: string[]): unknown[] | undefined => {
    const own = member(row, name)
    // Null is a known value and ends the search here; undefined alone sends the name on to the
    // relations.
    if (!rest.length && own !== undefined) return Array.isArray(own) ? own : [own]
    // A nested object has no kind, so from there on plain fields can be followed but no relations.
    if (isRecord(own)) return follow(undefined, own, rest)
    const found = kind && related(kind, row, name)
    if (!found) return undefined
    if (!rest.length) return found.rows.length ? found.rows : [null]
    const values = found.rows.map((one) => one && follow(found.kind, one, rest))
    // With [[5], undefined] the answer is [5, null]. If no record yields anything, undefined lets
    // `valuesIn` try its next spelling.
    return values.some(Boolean) ? values.flatMap((value) => value ?? [null]) : undefined
  }

  // For "asset_name" the field of exactly that name is tried first, then the path asset, name. The
  // order matters, since the first spelling that is known wins.
  const valuesIn = (kind: Kind) => (row: Row, path: string) => {
    // Senders may write "_" for "."; the names of custom fields really hold it.
    const spellings = path.includes('_') ? [path.split('.'), path.split(/[._]/)] : [path.split('.')]
    // A saved filter for assets also finds their figures.
    const wanted = kind.figures ? [...spellings, ...spellings.map((names) => ['asset', ...names])] : spellings
    for (const names of wanted) {
      const values = follow(kind, row, names)
      if (values) return values
    }
    // An unknown path reads as null and raises no error.
    return [null]
  }

  const expanded = (kind: Kind, row: Row, expansion: Expansion): Row => {
    // Works on a copy, because writing related records onto `row` would put them into the table.
    const answer = { ...row }
    for (const [name, inner] of expansion) {
      const found = related(kind, row, name)
      if (!found) continue
      const records = found.rows.map((one) => (one ? expanded(found.kind, one, inner) : null))
      answer[found.name] = found.isList ? records : records[0]
    }
    return answer
  }

  /** The record as it is answered: with the related records that were asked for. */
  const present = (name: string, row: Row, expands: Query['expands']) =>
    expanded(kindNamed(name), row, expansionOf(expands))

  /** The rows of one page, or its groups, and how many there are in all. */
  const list = (name: string, query: Query, clock: Clock, rows = all(name)) => {
    const kind = kindNamed(name)
    const valuesAt = valuesIn(kind)
    const filter = meant(query.filter ?? {}, clock)
    const chosen = rows.filter((row) => matches(row, filter, valuesAt, clock))
    // The fields of the groups come first in the order, and the wishes of the query then sort
    // within them.
    const orderBy = [...(query.groupBy ?? []), ...(query.orderBy ?? [])]
    const ordered = sorted(chosen, orderBy, valuesAt, clock)
    const expansion = expansionOf(query.expands)
    // Runs after paging, so related records are looked up just for the rows that are answered.
    const shown = (some: Row[]) => some.map((row) => expanded(kind, row, expansion))

    const pageOf = <Entry>(entries: Entry[]) => {
      // Without an amount, or with 0, everything is one page. Page 3 with an amount of 20 starts
      // at 40 and ends before 60; a page past the end is empty.
      const amount = query.amount || entries.length
      const start = ((query.page || 1) - 1) * amount
      return entries.slice(start, start + amount)
    }

    if (!query.groupBy?.length) return { data: shown(pageOf(ordered)), total: ordered.length }
    const groups = grouped(ordered, query.groupBy, valuesAt)
    const data = pageOf(groups).map((group) => ({ ...group, items: shown(group.items) }))
    const { globalAggregates } = query
    // These aggregates cover all chosen rows, not just those on the page.
    const answer = globalAggregates ? { groups: data, aggregates: [total(ordered, globalAggregates, valuesAt)] } : data
    return { data: answer, total: groups.length }
  }

  const add = (name: string, fields: Row) => {
    const table = tableOf(name)
    const { key, entityId, isNeverTemplated, numbered } = table.kind
    // Own fields start as null, so that `follow` takes them for known even when nobody has set
    // them.
    const unset = Object.fromEntries(ownFields(table.kind).map(([field]) => [field, null]))
    const templateId = entityId && !isNeverTemplated && { templateId: null }
    // Later parts win: given fields replace the nulls and may even bring their own key.
    const row: Row = { [key]: table.lastId + 1, ...templateId, ...unset, ...fields }
    // A given key of 40 makes the next one 41, while a key that is no number leaves the count
    // alone.
    table.lastId = Math.max(table.lastId, Number(row[key]) || 0)
    if (numbered) row[numbered.field] ||= `${numbered.prefix}${numbered.after + Number(row[key])}`
    // A record with the same key replaces the earlier one.
    table.rows.set(String(row[key]).toLowerCase(), row)
    return row
  }
  // Tells whether there was such a record. `lastId` stays, so its number is not given out again,
  // and rows that point to it are left as they are.
  const remove = (name: string, id: unknown) => tableOf(name).rows.delete(String(id).toLowerCase())

  return { kinds, kindNamed, kindAt, all, find, list, present, add, remove }
}

export type Records = ReturnType<typeof createRecords>
