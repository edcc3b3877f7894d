import { convertToDateObject, convertToUtcDateTimeString, readDate } from '../../../core/dates'
import { camelCase } from '../../../core/text'
import type { DataRecord, DataValue } from '../../../core/types'
import { isRecord } from '../../../core/values'
import { typedChanges } from '../../../screens/saving/typedChanges'

/** What the importer could not book, and the same rows as the person corrects them. */
export interface RefusedRows {
  came: DataRecord[]
  rows: DataRecord[]
}

const LINES = 'InventoryTransactionDetailModels'

const isEmpty = (value: DataValue) => value === undefined || value === null || value === ''
const toNumber = (value: DataValue) => (isEmpty(value) ? value : Number(value))
const toDate = (value: DataValue) => (typeof value === 'string' && value ? convertToDateObject(value) : null)
const toBoolean = (value: DataValue) => (typeof value === 'string' ? value.toLowerCase() === 'true' : value)
const toUtc = (value: DataValue) => (isEmpty(value) ? null : convertToUtcDateTimeString(readDate(value)))

function readBody({ resultJson }: DataRecord): DataRecord | undefined {
  try {
    const body: unknown = JSON.parse(resultJson)
    if (isRecord(body)) return body
    console.error('A refused row holds no record', resultJson)
  } catch (failure) {
    console.error('A refused row can not be read', failure)
  }
}

const isUsage = (body: DataRecord) => 'transactionDate' in body

/** The fields of the refused usage or reading, to be corrected. One that can't be read has none, and no type. */
export function unpack(row: DataRecord): DataRecord {
  const body = readBody(row)
  const { importMessage } = row
  if (!body) return { importMessage }
  const person = { importMessage, assetId: toNumber(body.assetId), personId: toNumber(body.personId) }
  if (!isUsage(body)) {
    const { reading, meterAssociationId, meterMethodId, readingTime } = body
    return { type: 'meter', ...person, readingTime: toDate(readingTime), reading, meterAssociationId, meterMethodId }
  }
  const [line = {}] = body[LINES] ?? []
  return {
    type: 'fluid',
    ...person,
    dispositionId: toNumber(body.dispositionId),
    partStoreId: toNumber(body.partStoreId),
    transactionDate: toDate(body.transactionDate),
    inHouse: toBoolean(body.inHouse),
    isFueling: toBoolean(body.isFueling),
    partId: toNumber(line.partId),
    quantity: toNumber(line.quantity),
  }
}

/** What came out of the own stock has no vendor, and what a vendor sold no storeroom. */
const ofOtherSource = ({ inHouse }: DataRecord, body: DataRecord) =>
  inHouse && body.vendorStoreId ? { vendorStoreId: null } : {}

function usageBody(row: DataRecord, body: DataRecord): DataRecord {
  const { assetId, dispositionId, personId, inHouse, isFueling, partId, quantity } = row
  const [line, ...others] = body[LINES] ?? []
  const correctedLine = { quantity, partId, ...(inHouse && { totalCost: null }) }
  return {
    assetId,
    dispositionId,
    partStoreId: inHouse ? row.partStoreId : null,
    personId,
    inHouse,
    isFueling,
    transactionDate: toUtc(row.transactionDate),
    [LINES]: [{ ...correctedLine, ...line, ...correctedLine }, ...others],
    ...ofOtherSource(row, body),
  }
}

function readingBody(row: DataRecord, { description }: DataRecord): DataRecord {
  const { reading, meterAssociationId, personId, meterMethodId } = row
  return { readingTime: toUtc(row.readingTime), reading, meterAssociationId, personId, description, meterMethodId }
}

/** The whole body that was refused, with what the person has corrected: the service also needs what no field shows. */
export function pack(came: DataRecord, row: DataRecord): DataRecord {
  const body = readBody(came)
  if (!body || !isCorrected(row, unpack(came))) return came
  const corrected = isUsage(body) ? usageBody(row, body) : readingBody(row, { ...body, ...came })
  return { ...came, resultJson: JSON.stringify({ ...corrected, ...body, ...corrected }) }
}

const isCorrected = (row: DataRecord, before: DataRecord) => Object.keys(typedChanges(row, before)).length > 0

/** The names of the fields that were wrong, as rows spell them. */
export const wrongFields = ({ importErrorField }: DataRecord) =>
  String(importErrorField ?? '')
    .split(';')
    .filter(Boolean)
    .map(camelCase)

/**
 * A row of a file, to be corrected. A name that leads to nothing gives way to a choice: it stands in `refused`, and goes back
 * to the service unless something else is chosen.
 */
export function unpackStaged(row: DataRecord, isChosen: (field: string) => boolean): DataRecord {
  const names = wrongFields(row).filter(isChosen)
  const refused = Object.fromEntries(names.map((name) => [name, row[name]]))
  return { ...row, ...Object.fromEntries(names.map((name) => [name, null])), refused }
}

/** With what the person has corrected; `before` is the row as it was shown first. */
export const packStaged = (came: DataRecord, row: DataRecord, before: DataRecord): DataRecord => ({
  ...came,
  ...typedChanges(row, before),
})

/** As it goes to the service. What was wrong stays on the screen until that has answered. */
export function withoutMessage({ ...row }: DataRecord): DataRecord {
  delete row.importAction
  return { ...row, importMessage: null }
}

/** Tells a row when it is read anew: nobody knows which of its fields is its key. */
const identity = (row: DataRecord) => JSON.stringify({ ...row, importMessage: null, importAction: null })

/** Newly read rows, with the corrections that have not reached the service. Of those that are gone it has booked the rows. */
export function takeRows(
  came: DataRecord[],
  toRow: (came: DataRecord) => DataRecord,
  before?: RefusedRows,
): RefusedRows {
  const corrections = new Map<string, DataRecord[]>()
  before?.came.forEach((row, place) => {
    const key = identity(row)
    corrections.set(key, [...(corrections.get(key) ?? []), typedChanges(before.rows[place], toRow(row))])
  })
  return { came, rows: came.map((row) => ({ ...toRow(row), ...corrections.get(identity(row))?.shift() })) }
}
