/*
 * Describes how requisitions, orders, receipts and parts to order look on a board: title, line and
 * the name-value pairs about them. The first three read all they show from the record itself.
 * Parts to order need a second step: `readDetails` asks for the amounts on open documents, and
 * `about` takes them in to work out what is still to be ordered.
 */
import { ApiService } from '../../core/api/ApiService'
import { equals } from '../../core/api/query'
import type { DataRecord } from '../../core/types'
import type { TileKind } from '../board/boardKind'

const blue = '#1488ca'

const fromVendor = ({ vendorStore }: DataRecord) => ({ name: 'Vendor Store:', value: vendorStore?.name ?? '–' })

export const purchaseRequisitionTile: TileKind = {
  key: 'purchaseRequisitionId',
  card: 'purchase-requisition-details',
  color: blue,
  title: ({ purchaseRequisitionIdentifier }) => purchaseRequisitionIdentifier,
  about: (requisition) => [
    { name: 'Purchase Req ID:', value: requisition.purchaseRequisitionIdentifier },
    fromVendor(requisition),
  ],
}

export const purchaseOrderTile: TileKind = {
  key: 'purchaseOrderId',
  card: 'purchase-order-details',
  color: blue,
  title: ({ purchaseOrderIdentifier }) => purchaseOrderIdentifier,
  about: (order) => [{ name: 'PO ID:', value: order.purchaseOrderIdentifier }, fromVendor(order)],
}

export const purchaseReceiptTile: TileKind = {
  key: 'purchaseReceiptId',
  card: 'purchase-receipt-details',
  color: blue,
  title: ({ purchaseReceiptIdentifier }) => purchaseReceiptIdentifier,
  line: ({ purchaseReceiptParts: parts }) => `Parts: ${parts?.length ?? 0}`,
  // The line for the order appears just for a receipt that has one; the dash for a missing vendor
  // store keeps its line in place.
  about: (receipt) => [
    { name: 'Purchase Receipt ID:', value: receipt.purchaseReceiptIdentifier },
    ...(receipt.purchaseOrder
      ? [{ name: 'Purchase Order ID:', value: receipt.purchaseOrder.purchaseOrderIdentifier }]
      : []),
    fromVendor(receipt),
  ],
}

/**
 * A line without a quantity counts as 0, so [2, null] gives 2 and an empty list 0.
 */
const sumOf = (lines: DataRecord[]) => lines.reduce((sum, { quantity }) => sum + (quantity ?? 0), 0)

/** How many of a part are on open documents of that kind, for whatever storeroom. */
async function countAskedFor(document: 'purchaseOrder' | 'purchaseRequisition', partId: number) {
  const filters = [equals(`${document}.disposition.status.name`, 'Open'), equals('partId', partId)]
  // The resource is all lower case, 'purchaseorderitems' for 'purchaseOrder', while the filter
  // above needs the name in camel case.
  const resource = `${document.toLowerCase()}items`
  return sumOf((await ApiService.fetchItemList<DataRecord[]>('procurement', resource, { filter: { filters } })).data)
}

/** What is missing of a part until there are as many as its storeroom wants to have this month. */
function toOrder({ partRestockLevels, quantity }: DataRecord, onOrder: number) {
  // `getMonth` counts from 0, the restock levels from 1.
  const month = new Date().getMonth() + 1
  const level = partRestockLevels?.find((level: DataRecord) => level.month === month)
  // Without a level for this month nothing is wanted, and a null stock counts as none. With a
  // minimum of 5, 3 in stock and 4 on order the sum is -2, which becomes 0: a surplus is never
  // shown as a negative order.
  return Math.max(0, (level?.minimumQuantity ?? 0) - (quantity ?? 0) - onOrder)
}

/** A part that a storeroom runs out of. */
export const partToOrderTile: TileKind = {
  key: 'partId',
  card: 'part-details',
  color: '#fdc41f',
  title: ({ part }) => part.manufacturerIdentifier,
  line: ({ part }) => part.description,
  // Before the details are there, the two lines of the part stand alone. An amount of 0 on order
  // still shows, as the test is on the object and not on the number.
  about: (stock, details) => [
    { name: 'Part ID:', value: stock.part.manufacturerIdentifier },
    { name: 'Description', value: stock.part.description },
    ...(details
      ? [
          { name: 'To Order:', value: String(toOrder(stock, details.onOrder)) },
          { name: 'On Order:', value: String(details.onOrder) },
        ]
      : []),
  ],
  async readDetails({ partId }) {
    // Both counts run at the same time, and if one fails, `readDetails` fails as a whole rather
    // than giving half a sum.
    const [ordered, requested] = await Promise.all([
      countAskedFor('purchaseOrder', partId),
      countAskedFor('purchaseRequisition', partId),
    ])
    return { onOrder: ordered + requested }
  },
}
