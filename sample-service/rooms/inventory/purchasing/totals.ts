/*
 * Gives the numbered purchasing documents a second kind, named with `WithTotal`, that shows the
 * same rows with a `totalCost` beside them. The cost comes from a document's lines or, for
 * services, from the charges of its work, and is derived from the records instead of being stored.
 * The actions look up that derived record by its id, so a single total and the list rest on the
 * same sum.
 */
import type { Feature } from '../../../definitions/feature.ts'
import { kind, lowerFirst, money, type Sources } from '../../../definitions/kind.ts'
import { existing } from '../../../editing.ts'
import { inCents } from '../../../inCents.ts'
import type { Row } from '../../../query.ts'
import { chargesOf } from '../../maintenance/vendorWork.ts'
import { isForServices } from './documents.ts'
import { linesOf, requestsOf } from './lines.ts'
import { purchaseOrders } from './orders.ts'
import { purchaseReceipts } from './receipts.ts'
import { purchaseRequisitions } from './requisitions.ts'
import { purchaseReturns } from './returns.ts'

/**
 * The starting 0 lets a document without lines come to nothing, where `reduce` would throw.
 */
const sum = (amounts: number[]) => inCents(amounts.reduce((total, amount) => total + amount, 0))

/** The work that a document is about. What goes back has been received for the same work order. */
const workOf = (records: Sources, document: string, row: Row) =>
  document === 'PurchaseReturn'
    ? requestsOf(records, 'WorkOrder', row).filter(({ purchaseReceiptId }) => purchaseReceiptId)
    : requestsOf(records, document, row)

/**
 * Lines of 3 at 2.50 and 1 at 4 come to 11.50. For services the lines are not looked at.
 */
const totalOf = (records: Sources, document: string, row: Row) =>
  isForServices(row)
    ? sum(workOf(records, document, row).map((request) => chargesOf(records, request)))
    : sum(linesOf(records, document, row).map(({ quantity, price }) => Number(quantity) * Number(price)))

const features = [purchaseRequisitions, purchaseOrders, purchaseReceipts, purchaseReturns]
/** Documents have a number, other than their lines and types. */
const documents = features.flatMap(({ kinds = [] }) => kinds.filter(({ numbered }) => numbered))

/** What each document comes to. */
export const purchaseTotals: Feature = {
  kinds: documents.map(({ name, key, shownBy, fields }) =>
    kind(`${name}WithTotal`, 'analytics', `${lowerFirst(name)}sWithTotal`, {
      key,
      shownBy,
      // Each row is copied, so the total does not get into the stored one.
      figures: (records) => records.all(name).map((row) => ({ ...row, totalCost: totalOf(records, name, row) })),
      fields: { ...fields, totalCost: money('Total Cost', { column: true, control: { readonly: true } }) },
    }),
  ),
  actions: Object.fromEntries(
    documents.map(({ name }) => [
      `GET procurement/${name.toLowerCase()}swithtotal/:id/totalcost`,
      (call) => ({ totalCost: existing(`${name}WithTotal`, call.place.id, call).totalCost }),
    ]),
  ),
}
