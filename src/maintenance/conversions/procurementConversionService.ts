/*
 * Posts the id of a work order and hands back the purchase order that was made from it.
 */
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import type { DataRecord } from '../../core/types'

interface PurchaseOrder extends DataRecord {
  purchaseOrderId: number
}

/** Has the service make one purchase document from another record. */
export const procurementConversionService = {
  async createPurchaseOrderFromWorkOrder(workOrderId: number) {
    const { data } = await ApiHttpClient.post<PurchaseOrder>(
      `/procurement/purchaseorders/CreatePurchaseOrderFromWorkOrder?workOrderId=${workOrderId}`,
    )
    // Callers get the record itself, without the answer around it.
    return data
  },
}
