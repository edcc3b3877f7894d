import type { Feature } from '../../../definitions/feature.ts'
import { kind, lowerFirst, money, type Sources } from '../../../definitions/kind.ts'
import { existing } from '../../../editing.ts'
import { inCents } from '../../../inCents.ts'
import type { Row } from '../../../query.ts'
import { chargesOf } from '../../maintenance/vendorWork.ts'
import { isForServices } from './documents.ts'
import { linesOf, requestsOf } from './lines.ts'

const sum = (amounts: number[]) => inCents(amounts.reduce((total, amount) => total + amount, 0))

/** The work that a document is about. What goes back has been received for the same work order. */
const workOf = (records: Sources, document: string, row: Row) =>
  document === 'PurchaseReturn'
    ? requestsOf(records, 'WorkOrder', row).filter(({ purchaseReceiptId }) => purchaseReceiptId)
    : requestsOf(records, document, row)

const totalOf = (records: Sources, document: string, row: Row) =>
  isForServices(row)
    ? sum(workOf(records, document, row).map((request) => chargesOf(records, request)))
    : sum(linesOf(records, document, row).map(({ quantity, price }) => Number(quantity) * Number(price)))

const documents = ['PurchaseRequisition', 'PurchaseOrder', 'PurchaseReceipt', 'PurchaseReturn']

/** What each document comes to. */
export const purchaseTotals: Feature = {
  kinds: documents.map((document) =>
    kind(`${document}WithTotal`, 'procurement', `${lowerFirst(document)}sWithTotal`, {
      key: `${lowerFirst(document)}Id`,
      figures: (records) =>
        records.all(document).map((row) => ({ ...row, totalCost: totalOf(records, document, row) })),
      fields: { totalCost: money('Total Cost', { control: { readonly: true } }) },
    }),
  ),
  actions: Object.fromEntries(
    documents.map((document) => [
      `GET procurement/${document.toLowerCase()}swithtotal/:id/totalcost`,
      (call) => ({ totalCost: existing(`${document}WithTotal`, call.place.id, call).totalCost }),
    ]),
  ),
}
