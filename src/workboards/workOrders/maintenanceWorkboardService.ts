/*
 * Names the requests that the work order board sends to the maintenance service: one that reads
 * the open work, and others that create or update documents when a tile is dropped.
 * `boardRequests` turns each name into a function.
 */
import { boardRequests } from '../board/boardRequests'

const { read, create, update } = boardRequests('maintenance')

/**
 * After the name of the operation come the ids it sends, so a caller has to hand over ids under
 * just these names, `dispositionId` included where a new order is created.
 */
export const maintenanceWorkboardService = {
  getAssetsOpenWork: read('GetAssetsOpenWork'),
  createWorkEstimateFromWorkRequest: create('CreateWorkEstimateFromWorkRequest', 'workRequestId'),
  createWorkOrderFromWorkEstimate: create('CreateWorkOrderFromWorkEstimate', 'workEstimateId', 'dispositionId'),
  createWorkOrderFromWorkRequest: create('CreateWorkOrderFromWorkRequest', 'workRequestId', 'dispositionId'),
  updateWorkEstimateWithWorkRequest: update('UpdateWorkEstimateWithWorkRequest', 'workRequestId', 'workEstimateId'),
  updateWorkOrderWithWorkRequest: update('UpdateWorkOrderWithWorkRequest', 'workRequestId', 'workOrderId'),
  updateWorkOrderWithWorkEstimate: update('UpdateWorkOrderWithWorkEstimate', 'workEstimateId', 'workOrderId'),
  updateWorkOrderToScheduled: update('UpdateWorkOrderToScheduled', 'workOrderId'),
  updateWorkOrderToInProgress: update('UpdateWorkOrderToInProgress', 'workOrderId'),
  updateWorkOrderToReview: update('UpdateWorkOrderToReview', 'workOrderId'),
  updateWorkOrderToComplete: update('UpdateWorkOrderToComplete', 'workOrderId'),
}
