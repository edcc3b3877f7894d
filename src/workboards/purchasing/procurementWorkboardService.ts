/*
 * Gives each request of the purchasing board a name, so that the board's drops can refer to it.
 * All but the last are built by `boardRequests` from an endpoint and the names of its parameters:
 * `create` sends a POST and `update` a PUT. The last one is called with an id and the chosen
 * lines, which it posts as the body.
 */
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import type { DataRecord } from '../../core/types'
import { boardRequests } from '../board/boardRequests'

/**
 * The names become the query in the order given: for part 2 in storeroom 1, 'partId' and
 * 'partStoreId' make ?partId=2&partStoreId=1.
 */
const { read, create, update } = boardRequests('procurement')

/**
 * To create something from a part takes the storeroom, as there is no document yet. To add a part
 * to a document takes the key of that document instead.
 */
export const procurementWorkboardService = {
  fetchPartsToOrder: read('GetPartStoresPartsToOrder'),
  createPurchaseRequisitionFromPart: create('CreatePurchaseRequisitionFromPart', 'partId', 'partStoreId'),
  updatePurchaseRequisitionFromPart: update('UpdatePurchaseRequisitionFromPart', 'partId', 'purchaseRequisitionId'),
  updatePurchaseRequisitionToApproved: update('UpdatePurchaseRequisitionToApproved', 'purchaseRequisitionId'),
  createPurchaseOrderFromPart: create('CreatePurchaseOrderFromPart', 'partId', 'partStoreId'),
  createPurchaseOrderFromPurchaseRequisition: create(
    'CreatePurchaseOrderFromPurchaseRequisition',
    'purchaseRequisitionId',
  ),
  updatePurchaseOrderFromPart: update('UpdatePurchaseOrderFromPart', 'partId', 'purchaseOrderId'),
  // The service takes requisitions under the same name.
  updatePurchaseOrderFromPurchaseRequisition: update(
    'UpdatePurchaseOrderFromPart',
    'purchaseRequisitionId',
    'purchaseOrderId',
  ),
  createPurchaseReceiptFromPart: create('CreatePurchaseReceiptFromPart', 'partId', 'partStoreId'),
  createPurchaseReceiptFromPurchaseOrder: create('createPurchaseReceiptFromPurchaseOrder', 'purchaseOrderId'),
  updatePurchaseReceiptFromPart: update('UpdatePurchaseReceiptFromPart', 'partId', 'purchaseReceiptId'),
  updatePurchaseReceiptToApproved: update('UpdatePurchaseReceiptToApproved', 'purchaseReceiptId'),
  updatePurchaseReceiptToOkToPay: update('UpdatePurchaseReceiptToOkToPay', 'purchaseReceiptId'),
  updatePurchaseReceiptToClosed: update('UpdatePurchaseReceiptToClosed', 'purchaseReceiptId'),

  /** Orders these lines alone. Only the requisition, read anew, says which order that is. */
  createPurchaseOrderFromPurchaseRequisitionWithParts: (purchaseRequisitionId: number, lines: DataRecord[]) =>
    ApiHttpClient.post(
      `/procurement/workboard/CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=${purchaseRequisitionId}`,
      lines,
    ),
}
