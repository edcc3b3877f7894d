/*
 * Describes the purchasing board as data, and makes its store. Each row is a storeroom, the
 * columns say which of its records become tiles, and the drops say which request takes a tile from
 * one column to another. Drops name columns by their `field`, so the two lists must change
 * together. Where a tile lands matters: requisition 3 dropped into 'inProcess' creates an order,
 * but dropped onto order 5 there it joins that order by an update. The three columns of receipts
 * share one path and differ by disposition.
 */
import { constants } from '../../core/constants'
import { useSettings } from '../../core/stores/settings'
import type { DataRecord } from '../../core/types'
import type { BoardColumn, BoardKind } from '../board/boardKind'
import { workboardStore } from '../board/workboardStore'
import { procurementWorkboardService as service } from './procurementWorkboardService'
import { partToOrderTile, purchaseOrderTile, purchaseReceiptTile, purchaseRequisitionTile } from './tiles'

/**
 * Taken once as the module loads. The first is only the key of a setting, whose value is looked up
 * at each use.
 */
const { APPROVAL_PROCESS_ENABLED, PURCHASE_REQUISITION_TYPE } = constants.Procurement

/** A column for the receipts that have this disposition. */
const receipts = (field: string, title: string, disposition: string): BoardColumn => ({
  field,
  title,
  path: 'purchaseReceipts',
  tile: purchaseReceiptTile,
  disposition,
})

/** For a requisition of parts, people choose which of them are ordered. */
const hasParts = ({ purchaseTypeId, purchaseRequisitionItems: lines }: DataRecord) =>
  purchaseTypeId === PURCHASE_REQUISITION_TYPE.PARTS && lines?.length > 0

/** What is bought for each storeroom, from what is asked for to what is paid. */
export const purchaseOrderBoard: BoardKind = {
  name: 'Purchase Order Workboard',
  rowName: 'storeroom',
  rowKey: 'partStoreId',
  schema: 'part-store',
  documents: [
    {
      name: 'Purchase Requisition',
      entityName: 'Vantrel.PurchaseRequisition',
      resource: 'purchaserequisitions',
      listCard: 'purchase-requisitions-list',
      tile: purchaseRequisitionTile,
    },
    {
      name: 'Purchase Order',
      entityName: 'Vantrel.PurchaseOrder',
      resource: 'purchaseorders',
      listCard: 'purchase-orders-list',
      tile: purchaseOrderTile,
    },
    {
      name: 'Purchase Receipt',
      entityName: 'Vantrel.PurchaseReceipt',
      resource: 'purchasereceipts',
      listCard: 'purchase-receipts-list',
      tile: purchaseReceiptTile,
    },
  ],
  columns: [
    { field: 'name', title: 'Part Storeroom', width: 150 },
    { field: 'site.name', title: 'Site', width: 150 },
    { field: 'toOrder', title: 'To Order', path: 'partInventories', tile: partToOrderTile, isShown: () => false },
    {
      field: 'awaitingApproval',
      title: 'Awaiting Approval',
      path: 'purchaseRequisitions',
      tile: purchaseRequisitionTile,
      disposition: 'Requested',
      // A function, as the setting has to be looked up when the board is drawn: while this module
      // loads, there may be no active Pinia yet, and a value taken then would not follow a later
      // change. With 'True' the column shows; with 'false' or no setting it does not.
      isShown: () => useSettings().isOn(APPROVAL_PROCESS_ENABLED),
    },
    { field: 'approved', title: 'Approved', tile: purchaseRequisitionTile, isShown: () => false },
    { field: 'inProcess', title: 'On Order/In Process', path: 'purchaseOrders', tile: purchaseOrderTile },
    receipts('receipt', 'Receipt', 'Received'),
    receipts('receiptApproved', 'Receipt Approved', 'Approved'),
    receipts('okToPay', 'OK to Pay', 'OK to Pay'),
    // What is closed leaves the board.
    { field: 'closed', title: 'Closed', tile: purchaseReceiptTile },
  ],
  drops: [
    { from: ['toOrder'], to: 'awaitingApproval', request: service.createPurchaseRequisitionFromPart },
    { from: ['toOrder'], to: 'awaitingApproval', isOntoTile: true, request: service.updatePurchaseRequisitionFromPart },
    { from: ['toOrder'], to: 'approved', request: service.createPurchaseRequisitionFromPart },
    { from: ['toOrder'], to: 'approved', isOntoTile: true, request: service.updatePurchaseRequisitionFromPart },
    { from: ['awaitingApproval'], to: 'approved', request: service.updatePurchaseRequisitionToApproved },
    { from: ['toOrder'], to: 'inProcess', request: service.createPurchaseOrderFromPart },
    { from: ['toOrder'], to: 'inProcess', isOntoTile: true, request: service.updatePurchaseOrderFromPart },
    {
      from: ['awaitingApproval', 'approved'],
      to: 'inProcess',
      asksFirst: hasParts,
      request: service.createPurchaseOrderFromPurchaseRequisition,
    },
    {
      from: ['awaitingApproval', 'approved'],
      to: 'inProcess',
      isOntoTile: true,
      request: service.updatePurchaseOrderFromPurchaseRequisition,
    },
    { from: ['toOrder'], to: 'receipt', request: service.createPurchaseReceiptFromPart },
    { from: ['toOrder'], to: 'receipt', isOntoTile: true, request: service.updatePurchaseReceiptFromPart },
    { from: ['inProcess'], to: 'receipt', request: service.createPurchaseReceiptFromPurchaseOrder },
    { from: ['receipt'], to: 'receiptApproved', request: service.updatePurchaseReceiptToApproved },
    { from: ['receipt', 'receiptApproved'], to: 'okToPay', request: service.updatePurchaseReceiptToOkToPay },
    {
      from: ['receipt', 'receiptApproved', 'okToPay'],
      to: 'closed',
      request: service.updatePurchaseReceiptToClosed,
    },
  ],
}

/**
 * Pinia knows a store by this name, so no other store may use it. An open board is read again
 * every five minutes, or 30 seconds after a failure. The same `read` serves the look before each
 * drop, so it must heed the filter: a storeroom that is no longer as expected on the page is
 * looked up alone by its `partStoreId`.
 */
export const usePurchaseOrderWorkboardStore = workboardStore('purchaseOrderWorkboardStore', purchaseOrderBoard, {
  read: service.fetchPartsToOrder,
  every: 300_000,
})
