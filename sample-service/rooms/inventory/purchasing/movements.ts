/*
 * Derives inventory transactions from purchase receipts and returns. Each call reads the documents
 * anew and stores nothing, so a changed receipt shows up in the next result. `movesOfPurchases`
 * joins a document with its lines, and the two functions after it flatten that into headers and
 * details.
 */
import { lowerFirst, type Sources } from '../../../definitions/kind.ts'
import type { Row } from '../../../query.ts'
import { linesOf } from './lines.ts'

/** What each document moves in one go, by the type of that movement. Their numbers begin far behind all others. */
const documents = [
  { document: 'PurchaseReceipt', type: 'Receipt', after: 100_000, date: 'receivedDate' },
  { document: 'PurchaseReturn', type: 'Return', after: 200_000, date: 'returnedDate' },
]

/**
 * Documents without a storeroom or without lines yield no movement.
 */
export const movesOfPurchases = (records: Sources) =>
  documents.flatMap(({ document, type, after, date }) => {
    const key = `${lowerFirst(document)}Id`
    const types = records.all('InventoryTransactionType')
    const { inventoryTransactionTypeId } = types.find((one) => one.inventoryTransactionTypeName === type) ?? {}
    return records.all(document).flatMap((row) => {
      const lines = row.partStoreId ? linesOf(records, document, row) : []
      if (!lines.length) return []
      const { partStoreId, notes } = row
      // Receipt 7 becomes header 100007 and return 7 becomes 200007, so the two don't collide
      // while receipt ids stay within 100,000.
      const header = { inventoryTransactionHeaderId: after + Number(row[key]), [key]: row[key] }
      const what = { inventoryTransactionTypeId, transactionDate: row[date], partStoreId, notes }
      const idOf = (line: Row) => after + Number(line[`${lowerFirst(document)}ItemId`])
      return { type, header: { ...header, ...what }, lines, idOf }
    })
  })

export const headersOfPurchases = (records: Sources): Row[] => movesOfPurchases(records).map(({ header }) => header)

/**
 * Quantities are passed on as they stand on the line, for returns too; the direction lies in the
 * header's type.
 */
export const detailsOfPurchases = (records: Sources) =>
  movesOfPurchases(records).flatMap(({ header, lines, idOf }) =>
    lines.map((line) => ({
      inventoryTransactionDetailId: idOf(line),
      inventoryTransactionHeaderId: header.inventoryTransactionHeaderId,
      partId: line.partId,
      quantity: line.quantity,
      detailDate: header.transactionDate,
      notes: null,
    })),
  )
