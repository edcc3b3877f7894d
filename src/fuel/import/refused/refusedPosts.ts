import { convertToDateObject, convertToUtcDateTimeString, readDate } from '../../../core/dates'
import type { DataRecord, DataValue } from '../../../core/types'
import { isRecord } from '../../../core/values'
import { corrections, type RowKind } from './refusedRows'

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

/** The fields of the refused usage or reading, to be corrected. A body that can't be read has none, and no type. */
function unpack(row: DataRecord): DataRecord {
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
    // The fuel came out of the own stock after all.
    ...(inHouse && body.vendorStoreId && { vendorStoreId: null }),
  }
}

function readingBody(row: DataRecord, { description }: DataRecord): DataRecord {
  const { reading, meterAssociationId, personId, meterMethodId } = row
  return { readingTime: toUtc(row.readingTime), reading, meterAssociationId, personId, description, meterMethodId }
}

/** The whole body that was refused, with what the person has corrected: the service also needs what no field shows. */
function pack(came: DataRecord, row: DataRecord): DataRecord {
  const body = readBody(came)
  if (!body || !Object.keys(corrections(row, unpack(came))).length) return came
  const corrected = isUsage(body) ? usageBody(row, body) : readingBody(row, { ...body, ...came })
  return { ...came, resultJson: JSON.stringify({ ...corrected, ...body, ...corrected }) }
}

/** Usages and readings that the service has not taken. What it was sent stands in them as a text. */
export const refusedPosts: RowKind = { unpack, pack }
