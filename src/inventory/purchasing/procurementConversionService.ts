import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import type { DataRecord } from '../../core/types'

interface PurchaseOrder extends DataRecord {
  purchaseOrderId: number
}
interface PurchaseReceipt extends DataRecord {
  purchaseReceiptId: number
  purchaseOrderId: number
}

async function convert<Document>(action: string, body?: unknown) {
  return (await ApiHttpClient.post<Document>(`/procurement/${action}`, body)).data
}

/**
 * Has the service make one purchase document from another record. Each call makes a new one. It gets the chosen lines
 * as the screen holds them, and decides what the document takes from them.
 */
export const procurementConversionService = {
  /** An order for services takes all their requests, and no lines. */
  createPurchaseOrderFromPurchaseRequisition: ({ purchaseRequisitionId }: DataRecord, lines: DataRecord[]) =>
    convert<PurchaseOrder>(
      `purchaseorders/CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=${purchaseRequisitionId}`,
      lines,
    ),
  createPurchaseOrderFromWorkOrder: (workOrderId: number) =>
    convert<PurchaseOrder>(`purchaseorders/CreatePurchaseOrderFromWorkOrder?workOrderId=${workOrderId}`),
  createPurchaseReceiptFromPurchaseOrder: ({ purchaseOrderId }: DataRecord, lines: DataRecord[]) =>
    convert<PurchaseReceipt>(
      `purchasereceipts/CreatePurchaseReceiptFromPurchaseOrder?purchaseOrderId=${purchaseOrderId}`,
      lines,
    ),
  createPurchaseReceiptFromReceiveServices: (purchaseOrderId: number, workRequests: DataRecord[]) =>
    convert<PurchaseReceipt>(
      `purchasereceipts/CreatePurchaseReceiptForWorkRequests?purchaseOrderId=${purchaseOrderId}`,
      workRequests.map(({ workRequestId, workRequestName }) => ({ workRequestId, workRequestName })),
    ),
}
