/*
 * Shows for each storeroom the open requisitions, orders and receipts, along with the parts that
 * run short, and lets people move them on. A document is placed with a storeroom first, then
 * filtered by how far it has come, so that it leaves one list as it enters the next. The actions
 * do their work through the purchasing features and then answer with the whole board as it has
 * become. Storerooms without an open document do not appear.
 */
import { type Call, parameter } from '../../call.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { managers } from '../../definitions/kind.ts'
import { update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import { stateOf } from '../accounting/workCosts.ts'
import { linesOf } from '../inventory/purchasing/lines.ts'
import { addRequisitionToOrder, isWaiting, orderRequisition } from '../inventory/purchasing/orders.ts'
import { receiveAll, updateReceipt } from '../inventory/purchasing/receipts.ts'
import { boardOf, moveTo } from './board.ts'
import { addPartTo, beginWithPart, partsToOrder } from './partsToOrder.ts'

/** What is bought for a storeroom. Services name none: they stand with the first one at their site. */
const purchasesOf = (storeroom: Row, call: Call) => {
  const { records } = call.fleet
  const { all, find, present } = records
  // Takes the nearest source that names a site: the document, then its work order, then the person
  // who opened it.
  const siteOf = ({ siteId, workOrderId, openedByPersonId }: Row) =>
    siteId ?? find('WorkOrder', workOrderId)?.siteId ?? find('Person', openedByPersonId)?.siteId
  // The document's own storeroom counts if it has one. Otherwise the first storeroom of the site
  // takes it, so it shows up once and not with each storeroom there.
  const placeOf = (row: Row) =>
    row.partStoreId ?? all('PartStore').find((store) => store.siteId === siteOf(row))?.partStoreId
  const openOnes = (kind: string) =>
    all(kind).filter((row) => placeOf(row) === storeroom.partStoreId && stateOf(records, row).status === 'Open')

  // A requisition is listed while it still waits for a decision. Once it is approved or belongs to
  // an order, it is gone from here.
  const requisitions = openOnes('PurchaseRequisition').filter(
    (row) => !row.purchaseOrderId && stateOf(records, row).disposition === 'Requested',
  )
  // An order that has arrived as a whole goes on as its receipts.
  const isReceived = (order: Row) =>
    all('PurchaseReceipt').some((receipt) => receipt.purchaseOrderId === order.purchaseOrderId) &&
    !isWaiting(records, order)
  // Both conditions are needed: an order without a receipt has not arrived, and one with a receipt
  // may still wait for the rest. In that case the order stays, next to its receipt.
  const orders = openOnes('PurchaseOrder').filter((order) => !isReceived(order))
  const documents = {
    purchaseRequisitions: requisitions.map((row) =>
      present('PurchaseRequisition', row, ['Disposition', 'VendorStore', 'PurchaseRequisitionItems']),
    ),
    purchaseOrders: orders.map((row) => present('PurchaseOrder', row, ['Disposition', 'VendorStore'])),
    purchaseReceipts: openOnes('PurchaseReceipt').map((row) => ({
      ...present('PurchaseReceipt', row, ['Disposition', 'PurchaseOrder']),
      vendorStore: find('VendorStore', find('PurchaseOrder', row.purchaseOrderId)?.vendorStoreId),
      purchaseReceiptParts: linesOf(records, 'PurchaseReceipt', row),
    })),
  }
  // No card shows yet what runs out: that alone brings no storeroom onto the board.
  const isListed = Object.values(documents).some((some) => some.length)
  // The parts are worked out only for storerooms that are listed anyway. An empty list keeps the
  // shape of the row the same and does not count as something on the board.
  return { ...documents, partInventories: isListed ? partsToOrder(storeroom, call) : [] }
}

/**
 * Both come from one board, so what an action answers with is built the same way as the page
 * itself.
 */
const { page, after } = boardOf('PartStore', ['Site'], purchasesOf)
/**
 * Makes one action for each disposition a receipt can be moved to. The change goes through
 * updateReceipt, the receipts' own way, and not through the general update.
 */
const move = (dispositionName: string) => after(moveTo('PurchaseReceipt', dispositionName, updateReceipt))
/**
 * moveTo has put the id into the place and the new disposition into the body by the time this
 * runs, and has refused requisitions that are not open.
 */
const approve = moveTo('PurchaseRequisition', 'Approved', (call) =>
  update('PurchaseRequisition', call.place.id, call.body, call),
)

/** What each storeroom buys, from the requisition to the paid receipt. */
export const purchaseOrderBoard: Feature = {
  cards: [
    plainCard('purchase-order-workboard', 'Purchase Order Workboard', 'PurchaseOrderWorkboard', {
      for: ['clerk', ...managers],
      section: 'operations',
      icon: 'purchase_order_workboard',
    }),
  ],
  actions: {
    'GET procurement/workboard/getpartstorespartstoorder': page,
    'POST procurement/workboard/createpurchaserequisitionfrompart': after(beginWithPart('PurchaseRequisition')),
    'POST procurement/workboard/createpurchaseorderfrompart': after(beginWithPart('PurchaseOrder')),
    'POST procurement/workboard/createpurchasereceiptfrompart': after(beginWithPart('PurchaseReceipt')),
    'PUT procurement/workboard/updatepurchaserequisitionfrompart': after(addPartTo('PurchaseRequisition')),
    'PUT procurement/workboard/updatepurchasereceiptfrompart': after(addPartTo('PurchaseReceipt')),
    'PUT procurement/workboard/updatepurchaserequisitiontoapproved': after(approve),
    'POST procurement/workboard/createpurchaseorderfrompurchaserequisition': after(orderRequisition),
    'POST procurement/workboard/createpurchasereceiptfrompurchaseorder': after(receiveAll),
    // A part or a requisition.
    'PUT procurement/workboard/updatepurchaseorderfrompart': after((call) =>
      parameter(call, 'partId') ? addPartTo('PurchaseOrder')(call) : addRequisitionToOrder(call),
    ),
    'PUT procurement/workboard/updatepurchasereceipttoapproved': move('Approved'),
    'PUT procurement/workboard/updatepurchasereceipttooktopay': move('OK to Pay'),
    'PUT procurement/workboard/updatepurchasereceipttoclosed': move('Closed'),
  },
}
