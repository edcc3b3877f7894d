import { asRecord, asRecords, type Call } from '../../../call.ts'
import type { Actions } from '../../../definitions/feature.ts'
import { lowerFirst, type Sources } from '../../../definitions/kind.ts'
import { answer, create, existing, remove, update } from '../../../editing.ts'
import { Refusal } from '../../../http.ts'
import type { Row } from '../../../query.ts'
import type { Records } from '../../../records.ts'
import { validate } from '../../../validation.ts'
import { stateOf } from '../../accounting/workCosts.ts'
import { requireCountable } from '../corrections.ts'
import { isForServices } from './documents.ts'
import { exactCount, requireStock, takeFromStock } from '../storerooms.ts'

/** How many there are of each part, by its key. */
export type PartCounts = Map<unknown, number>

/** Adds what the lines name; with a sign of -1 it takes it away. */
export const countParts = (lines: Row[], sign = 1, counts: PartCounts = new Map()) => {
  for (const { partId, quantity } of lines) {
    counts.set(partId, exactCount((counts.get(partId) ?? 0) + sign * Number(quantity)))
  }
  return counts
}

export const linesOf = ({ all }: Sources, document: string, row: Row) => {
  const key = `${lowerFirst(document)}Id`
  return all(`${document}Item`).filter((line) => line[key] === row[key])
}

/** The work requests that name a document, or a work order. */
export const requestsOf = ({ all }: Sources, document: string, row: Row) => {
  const key = `${lowerFirst(document)}Id`
  return all('WorkRequest').filter((request) => request[key] === row[key])
}

const identifierOf = (document: string, row: Row) => String(row[`${lowerFirst(document)}Identifier`])

export const requireOpen = (document: string, row: Row, { fleet: { records } }: Call) => {
  if (stateOf(records, row).status !== 'Open') throw new Refusal(400, `${identifierOf(document, row)} is closed.`)
}

const requireQuantity = (line: Row, call: Call) => {
  const { manufacturerIdentifier } = existing('Part', line.partId, call)
  if (!Number(line.quantity)) throw new Refusal(400, { quantity: [`How many of ${manufacturerIdentifier}?`] })
  requireCountable(line, call)
}

/** Receipts bring parts into their storeroom, and returns take them out again. */
const directions: Record<string, number> = { PurchaseReceipt: 1, PurchaseReturn: -1 }

/** Refuses what the storeroom can't give. Nothing has moved until the answer is called. */
export const prepareMove = (document: string, { partStoreId }: Row, counts: PartCounts, records: Records) => {
  const direction = partStoreId ? (directions[document] ?? 0) : 0
  const taken = [...counts].map(([partId, count]) => ({ use: { partStoreId, partId }, count: -direction * count }))
  taken.filter(({ count }) => count > 0).forEach(({ use, count }) => requireStock(records, use, count))
  return () => taken.filter(({ count }) => count).forEach(({ use, count }) => takeFromStock(records, use, count))
}

/** The lines of a document that were chosen for the next one, with what people have changed in them. */
export const chosenLines = (document: string, row: Row, call: Call) => {
  const own = linesOf(call.fleet.records, document, row)
  const key = `${lowerFirst(document)}ItemId`
  const lines = asRecords(call.body ?? [])
  const sent = new Map(lines.map((line) => [line[key], line]))
  const chosen = own.filter((line) => sent.has(line[key]))
  if (chosen.length !== lines.length) {
    throw new Refusal(400, `Not all of these are parts of ${identifierOf(document, row)}.`)
  }
  if (!chosen.length) throw new Refusal(400, 'Please choose at least one part.')
  return chosen.map((line) => {
    const { quantity, price } = { ...line, ...sent.get(line[key]) }
    return { partId: line.partId, quantity, price }
  })
}

/** Refuses lines that can't be, also before there is a document for them. */
export const requireLines = (document: string, lines: Row[], call: Call) => {
  const kind = call.fleet.records.kindNamed(`${document}Item`)
  for (const line of lines) {
    requireQuantity(line, call)
    validate(call.fleet.records, kind, { ...line, [`${lowerFirst(document)}Id`]: -1 }, {}, call.clock)
  }
}

export const addLines = (document: string, row: Row, lines: Row[], call: Call) => {
  const key = `${lowerFirst(document)}Id`
  for (const line of lines) create(`${document}Item`, { ...line, [key]: row[key] }, call)
}

/** Makes a document with all its lines, or refuses it as a whole. */
export const createWithLines = (document: string, row: Row, lines: Row[], call: Call) => {
  requireLines(document, lines, call)
  const created = create(document, row, call)
  addLines(document, created, lines, call)
  return created
}

/** Whoever names another storeroom has the parts carried there. */
export const updateWithParts = (document: string, call: Call) => {
  const { records } = call.fleet
  const former = { ...existing(document, call.place.id, call) }
  const changed: Row = { ...former, ...asRecord(call.body) }
  const lines = linesOf(records, document, former)
  if (lines.length && isForServices(changed)) {
    throw new Refusal(400, `Please take the parts out of ${identifierOf(document, former)} before it is for services.`)
  }
  const moved = former.partStoreId === changed.partStoreId ? [] : lines
  const moves = [
    prepareMove(document, former, countParts(moved, -1), records),
    prepareMove(document, changed, countParts(moved), records),
  ]
  const row = update(document, call.place.id, call.body, call)
  moves.forEach((move) => move())
  return answer(document, row, call)
}

interface LineRules {
  /** Refuses a change that can't be: how many more of each part there would be. */
  check?: (row: Row, changes: PartCounts, call: Call) => void
  /** Fills in what follows from the rest of a line. */
  complete?: (line: Row) => Row
}

/** People also add, change and remove single lines. */
export const lineActions = (document: string, { check, complete = (line) => line }: LineRules = {}): Actions => {
  const item = `${document}Item`
  const key = `${lowerFirst(document)}Id`
  const path = `procurement/${item.toLowerCase()}s`

  const change = <Result>(call: Call, before: Row[], after: Row[], store: () => Result) => {
    const row = existing(document, [...before, ...after][0][key], call)
    requireOpen(document, row, call)
    if (after.length && isForServices(row)) {
      throw new Refusal(400, `${identifierOf(document, row)} is for services, and takes no parts.`)
    }
    if (after.length && document in directions && !row.partStoreId) {
      throw new Refusal(400, `Please save ${identifierOf(document, row)} with a storeroom first.`)
    }
    for (const line of after) requireQuantity(line, call)
    const changes = countParts(after, 1, countParts(before, -1))
    check?.(row, changes, call)
    const move = prepareMove(document, row, changes, call.fleet.records)
    const stored = store()
    move()
    return stored
  }

  return {
    [`POST ${path}/create`]: (call) => {
      const line = complete(asRecord(call.body))
      return change(call, [], [line], () => answer(item, create(item, line, call), call))
    },
    [`PUT ${path}/:id/update`]: (call) => {
      const former = { ...existing(item, call.place.id, call) }
      const line = complete({ ...former, ...asRecord(call.body), [key]: former[key] })
      return change(call, [former], [line], () => answer(item, update(item, call.place.id, line, call), call))
    },
    [`DELETE ${path}/:id/delete`]: (call) => {
      const former = existing(item, call.place.id, call)
      return change(call, [former], [], () => remove(item, call.place.id, call))
    },
  }
}
