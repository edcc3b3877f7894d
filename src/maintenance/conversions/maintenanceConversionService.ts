/*
 * Wraps the requests by which work requests and estimates become estimates and work orders. All
 * that is sent are ids in the query string, which one helper builds; there is no body. Creating
 * goes by POST and answers with the new record, adding to a record goes by PUT. Nothing is caught
 * here, so a failure reaches the caller.
 */
import { ApiHttpClient } from '../../core/api/ApiHttpClient'
import type { DataRecord } from '../../core/types'

interface WorkOrder extends DataRecord {
  workOrderId: number
}
interface WorkEstimate extends DataRecord {
  workEstimateId: number
}

/** What the service is given to go by; it decides what the new record holds. */
function query(ids: Record<string, number | null | undefined>) {
  // An id that is null, undefined or 0 is left out, or else the words "null" and "undefined" would
  // be sent. With workRequestId 61 and no type or vendor, the query is workRequestId=61.
  const given = Object.entries(ids).flatMap(([name, id]) => (id ? [[name, String(id)]] : []))
  return new URLSearchParams(given)
}

/** Makes one record of maintenance from another, or adds it to one that is there. Each `create` makes a new one. */
export const maintenanceConversionService = {
  createWorkEstimateFromWorkRequest: (workRequestId: number) =>
    ApiHttpClient.post<WorkEstimate>(
      `/maintenance/workestimates/createWorkEstimateFromWorkRequest?${query({ workRequestId })}`,
    ),
  createWorkOrderFromWorkEstimate: (workEstimateId: number) =>
    ApiHttpClient.post<WorkOrder>(
      `/maintenance/workorders/createWorkOrderFromWorkEstimate?${query({ workEstimateId })}`,
    ),
  createWorkOrderFromWorkRequest: (
    workRequestId: number,
    workOrderTypeId?: number | null,
    vendorStoreId?: number | null,
  ) =>
    ApiHttpClient.post<WorkOrder>(
      `/maintenance/workorders/createWorkOrderFromWorkRequest?${query({ workRequestId, workOrderTypeId, vendorStoreId })}`,
    ),
  // In the three updates the record that is added comes first, and the one that receives it
  // second. Both are plain numbers, so the compiler doesn't notice when they are swapped.
  updateWorkEstimateWithWorkRequest: (workRequestId: number, workEstimateId: number) =>
    ApiHttpClient.put(
      `/maintenance/workestimates/addworkrequesttoworkestimate?${query({ workRequestId, workEstimateId })}`,
    ),
  updateWorkOrderWithWorkEstimate: (workEstimateId: number, workOrderId: number) =>
    ApiHttpClient.put(`/maintenance/workorders/addworkestimatetoworkorder?${query({ workEstimateId, workOrderId })}`),
  updateWorkOrderWithWorkRequest: (workRequestId: number, workOrderId: number) =>
    ApiHttpClient.put(`/maintenance/workorders/addworkrequesttoworkorder?${query({ workRequestId, workOrderId })}`),
}
