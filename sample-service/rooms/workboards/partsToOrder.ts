/*
 * Finds out which parts a storeroom is short of and puts a part on a purchase document, either one
 * that exists or a new one. The shortage decides the quantity in both cases. New lines go through
 * the same actions that the documents' own screens use, so they follow the same rules. Beginning a
 * document means creating it first and then adding the part as its first line.
 */
import { type Call, parameter } from '../../call.ts'
import { join } from '../../definitions/feature.ts'
import { lowerFirst } from '../../definitions/kind.ts'
import { create, existing } from '../../editing.ts'
import type { Row } from '../../query.ts'
import { purchaseTypes } from '../inventory/purchasing/documents.ts'
import { linesOf } from '../inventory/purchasing/lines.ts'
import { purchaseOrders } from '../inventory/purchasing/orders.ts'
import { purchaseReceipts } from '../inventory/purchasing/receipts.ts'
import { purchaseRequisitions } from '../inventory/purchasing/requisitions.ts'

/** What storerooms have less of than they want to have this month, and how many are missing. */
const shortages = ({ fleet: { records }, clock }: Call) => {
  // The date is formatted with the year first, so places 5 and 6 hold the month: "2026-03-09"
  // gives 3.
  const month = Number(clock.days.format(clock.now).slice(5, 7))
  return records.all('PartRestockLevel').flatMap((level) => {
    const stock = records.find('PartInventory', level.partInventoryId)
    // Stock with the quantity null is left out. Number would turn the null into 0, and the whole
    // minimum would count as missing.
    if (!stock || stock.quantity === null || level.month !== month) return []
    // With a minimum of 10 and 4 in stock, 6 are missing. Stock that is exactly at its minimum is
    // not short.
    const count = Number(level.minimumQuantity) - Number(stock.quantity)
    return count > 0 ? [{ stock, count }] : []
  })
}

export const partsToOrder = ({ partStoreId }: Row, call: Call) =>
  shortages(call).flatMap(({ stock }) =>
    stock.partStoreId === partStoreId
      ? [call.fleet.records.present('PartInventory', stock, ['Part', 'PartRestockLevels'])]
      : [],
  )

const { actions } = join(purchaseRequisitions, purchaseOrders, purchaseReceipts)

/** Adds as many as are missing, by what the document's own screen does with a new line. */
const addPart = (document: string, row: Row, call: Call) => {
  const { partId, listPrice: price } = existing('Part', parameter(call, 'partId'), call)
  // The same part may be short in several storerooms, so the document's own storeroom has to match
  // too.
  const missing = shortages(call).find(({ stock }) => stock.partId === partId && stock.partStoreId === row.partStoreId)
  const key = `${lowerFirst(document)}Id`
  // The key follows from the document's name: "PurchaseOrder" gives "purchaseOrderId". A part that
  // is not short is ordered once.
  const body = { [key]: row[key], partId, quantity: missing?.count ?? 1, price }
  // The action is found by its address, "POST procurement/purchaseorderitems/create" for an order,
  // so this text must match the key there exactly.
  return actions[`POST procurement/${document.toLowerCase()}items/create`]({ ...call, body })
}

export const addPartTo = (document: string) => (call: Call) =>
  addPart(document, existing(document, parameter(call, `${lowerFirst(document)}Id`), call), call)

/** Begins a document for a part. Whoever has sold it last gets the order. */
export const beginWithPart = (document: string) => (call: Call) => {
  const { records } = call.fleet
  const { partId } = existing('Part', parameter(call, 'partId'), call)
  const { siteId, partStoreId } = existing('PartStore', parameter(call, 'partStoreId'), call)
  // Searches from the end, so the order added last with this part counts. If there is none, the
  // vendor stays open.
  const last = records
    .all('PurchaseOrder')
    .findLast((order) => linesOf(records, 'PurchaseOrder', order).some((line) => line.partId === partId))
  const fields: Row = { purchaseTypeId: purchaseTypes.Parts, siteId, partStoreId, vendorStoreId: last?.vendorStoreId }
  // The documents do not share one set of fields, so those that the kind does not define are
  // dropped before it is created.
  const known = Object.entries(fields).filter(([name]) => name in records.kindNamed(document).fields)
  return addPart(document, create(document, Object.fromEntries(known), call), call)
}
