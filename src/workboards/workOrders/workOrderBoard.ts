/*
 * Defines the board on which maintenance moves from request over estimate to order, and the store
 * that keeps it filled. Columns say where their tiles come from and when they show, drops say
 * which request of the service moves a tile. The helpers on top build the parts that repeat for
 * each step of an order. They are called while the board is being built, so they have to stand
 * above it.
 */
import { isStepEnabled, requireDisposition } from '../../core/workflowSteps'
import type { BoardColumn, BoardKind, BoardRequest, Drop } from '../board/boardKind'
import { workboardStore } from '../board/workboardStore'
import { maintenanceWorkboardService as service } from './maintenanceWorkboardService'
import { workEstimateTile, workOrderTile, workRequestTile } from './tiles'

/** A column for the orders that have this disposition. */
const orders = (field: string, disposition: string): BoardColumn => ({
  field,
  title: disposition,
  path: 'workOrders',
  tile: workOrderTile,
  disposition,
  // A function, so that the settings are asked when the columns are shown and not once while the
  // module loads.
  isShown: () => isStepEnabled('WorkOrder', disposition),
})

/** A new order begins at the step that it is dropped on. */
const beginning =
  (dispositionName: string, request: BoardRequest): BoardRequest =>
  async (ids, operation) => {
    // The id is looked up by name at the time of the drop. If the disposition is unknown this
    // throws, and `request` is never called.
    const { dispositionId } = await requireDisposition('WorkOrder', dispositionName)
    return request({ ...ids, dispositionId }, operation)
  }

/** Requests and estimates become a new order in that column, or join one that stands there. */
const intoOrders = (to: string, disposition: string): Drop[] => {
  // Each column gets four drops, for a request and an estimate, each beside the tiles or onto one.
  // Beside them a new order is created with the disposition of the column. Onto a tile, the ids of
  // both documents are sent without a disposition, as that order has its own already.
  const caption = 'Drop here for new Work Order'
  return [
    { from: ['requested'], to, caption, request: beginning(disposition, service.createWorkOrderFromWorkRequest) },
    { from: ['requested'], to, isOntoTile: true, request: service.updateWorkOrderWithWorkRequest },
    { from: ['evaluating'], to, caption, request: beginning(disposition, service.createWorkOrderFromWorkEstimate) },
    { from: ['evaluating'], to, isOntoTile: true, request: service.updateWorkOrderWithWorkEstimate },
  ]
}

/** The open maintenance of each asset, from what is requested to what is done. */
export const workOrderBoard: BoardKind = {
  name: 'Work Order Workboard',
  rowName: 'asset',
  rowKey: 'assetId',
  schema: 'asset',
  documents: [
    {
      name: 'Work Request',
      entityName: 'Vantrel.WorkRequest',
      resource: 'workrequests',
      listCard: 'work-requests-list',
      tile: workRequestTile,
    },
    {
      name: 'Work Estimate',
      entityName: 'Vantrel.WorkEstimate',
      resource: 'workestimates',
      listCard: 'work-estimates-list',
      tile: workEstimateTile,
    },
    {
      name: 'Work Order',
      entityName: 'Vantrel.WorkOrder',
      resource: 'workorders',
      listCard: 'work-orders-list',
      tile: workOrderTile,
    },
  ],
  columns: [
    { field: 'primaryAssetIdentifier', title: 'Asset ID', width: 100 },
    { field: 'assetType.type', title: 'Asset Type', width: 100 },
    { field: 'site.name', title: 'Site', width: 100 },
    { field: 'requested', title: 'Requested', path: 'workRequests', tile: workRequestTile },
    {
      field: 'evaluating',
      title: 'Evaluating',
      path: 'workEstimates',
      tile: workEstimateTile,
      // Estimates have no step of their own here: the column comes and goes with that for approved
      // orders.
      isShown: () => isStepEnabled('WorkOrder', 'Approved'),
    },
    orders('approved', 'Approved'),
    orders('scheduled', 'Scheduled'),
    orders('inprogress', 'In Progress'),
    orders('review', 'Review'),
    orders('completed', 'Completed'),
  ],
  drops: [
    {
      from: ['requested'],
      to: 'evaluating',
      caption: 'Drop here for new Work Estimate',
      request: service.createWorkEstimateFromWorkRequest,
    },
    { from: ['requested'], to: 'evaluating', isOntoTile: true, request: service.updateWorkEstimateWithWorkRequest },
    ...intoOrders('approved', 'Approved'),
    ...intoOrders('scheduled', 'Scheduled'),
    ...intoOrders('inprogress', 'In Progress'),
    { from: ['approved'], to: 'scheduled', request: service.updateWorkOrderToScheduled },
    { from: ['approved', 'scheduled'], to: 'inprogress', request: service.updateWorkOrderToInProgress },
    { from: ['inprogress'], to: 'review', request: service.updateWorkOrderToReview },
    {
      from: ['inprogress', 'review'],
      to: 'completed',
      caption: 'Drop here to complete',
      request: service.updateWorkOrderToComplete,
    },
  ],
}

/**
 * Has to follow the board, which is handed over as the module loads. The open work of the assets
 * is what fills the rows.
 */
export const useWorkOrderWorkboardStore = workboardStore('workOrderWorkboardStore', workOrderBoard, {
  read: service.getAssetsOpenWork,
  every: 120_000,
})
