import { asRecords } from '../../../call.ts'
import { toUtc } from '../../../conditions.ts'
import type { Row } from '../../../query.ts'
import type { Records } from '../../../records.ts'

/** What becomes of duplicates, as definitions say. Where one says nothing, they are refused. */
export const duplicateHandling = { reject: 0, accept: 1, markAsSuspect: 2 }

const keyOf = (...values: unknown[]) => JSON.stringify(values.map(String))

/** The same fuel of the same asset at the same time, or the same reading. */
export const resultKey = (body: Row) => {
  if (!('transactionDate' in body)) return keyOf(body.meterAssociationId, body.reading, toUtc(body.readingTime))
  const [line = {}] = asRecords(body.InventoryTransactionDetailModels)
  return keyOf(body.assetId, line.partId, line.quantity, toUtc(body.transactionDate))
}

export const bookedKeys = ({ all }: Records) =>
  new Set([
    ...all('FluidUsageItem').map((usage) => keyOf(usage.assetId, usage.partId, usage.quantity, usage.detailDate)),
    ...all('MeterReading').map((one) => keyOf(one.meterAssociationId, one.reading, one.readingTime)),
  ])
