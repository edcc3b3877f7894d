/*
 * Shows the maintenance work of an asset in three columns, requests, estimates and orders, and
 * carries the actions that push work from one to the next. workOf builds the columns for one asset
 * row, and boardOf turns that into page, which answers with boards, and after, which wraps an
 * action so that the answer is the board as it stands once the action is done. Changes of
 * disposition go through move. Completing an order takes a detour through completeOrder, which
 * refuses while tasks or requests are open.
 */
import type { Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { managers } from '../../definitions/kind.ts'
import { existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { stateOf } from '../accounting/workCosts.ts'
import {
  addEstimateToOrder,
  addRequestToEstimate,
  addRequestToOrder,
  estimateFromRequest,
  orderFromEstimate,
  orderFromRequest,
} from '../maintenance/conversions.ts'
import { requestsOf, updateWorkOrder } from '../maintenance/workOrders.ts'
import { boardOf, moveTo } from './board.ts'

/** Orders that wait to be approved have no place on the board yet. */
const steps = ['Approved', 'Scheduled', 'In Progress', 'Review']

/** Each piece of work stands where it has got to: a request until it is estimated or ordered, an estimate until it is ordered. */
const workOf = ({ assetId }: Row, { fleet: { records }, clock }: Call) => {
  const { all, find, present } = records
  const ofAsset = (kind: string) => all(kind).filter((row) => row.assetId === assetId)
  const isOpen = (row?: Row) => stateOf(records, row).status === 'Open'

  // An estimate leaves its column as soon as it carries a workOrderId, even while its status is
  // still Open.
  const estimates = ofAsset('WorkEstimate').filter((estimate) => isOpen(estimate) && !estimate.workOrderId)
  const estimateIds = new Set(estimates.map(({ workEstimateId }) => workEstimateId))
  // Built from the estimates kept above, not from all mappings: a request is hidden only by an
  // estimate that stands on the board itself. If that estimate is closed without an order, an open
  // request without an order shows up again.
  const estimated = new Set(
    all('WorkRequestWorkEstimateMapping').flatMap(({ workEstimateId, workRequestId }) =>
      estimateIds.has(workEstimateId) ? [workRequestId] : [],
    ),
  )
  const requests = ofAsset('WorkRequest').filter(
    (request) => isOpen(request) && !request.workOrderId && !estimated.has(request.workRequestId),
  )

  const today = clock.days.format(clock.now)
  // A completed order stays until the day changes on the call's clock, so people still see what
  // they finished today. Others need a disposition listed in steps; one that is Awaiting Approval
  // matches neither case and is left out.
  const orders = ofAsset('WorkOrder').filter((order) => {
    const { disposition } = stateOf(records, order)
    return disposition === 'Completed'
      ? dayIn(order.dateTimeCompleted, clock) === today
      : steps.includes(String(disposition))
  })
  // The vendor is reached through the order's vendor store. When either lookup finds nothing,
  // vendorId is an explicit null. The result is spread after the presented order, so it wins over
  // fields of the same name.
  const vendorOf = ({ vendorStoreId }: Row) => {
    const vendor = find('Vendor', find('VendorStore', vendorStoreId)?.vendorId)
    return vendor ? { vendorId: vendor.vendorId, vendor: { ...vendor, vendorName: vendor.name } } : { vendorId: null }
  }
  return {
    workRequests: requests.map((row) => present('WorkRequest', row, ['Disposition', 'Complaint', 'Priority'])),
    workEstimates: estimates.map((row) =>
      present('WorkEstimate', row, ['Disposition', 'WorkRequestWorkEstimateMappings']),
    ),
    workOrders: orders.map((row) => ({
      ...present('WorkOrder', row, ['Disposition', 'WorkRequests']),
      ...vendorOf(row),
    })),
  }
}

/** Work that is still open would be forgotten. */
const completeOrder = (call: Call) => {
  const { records } = call.fleet
  const order = existing('WorkOrder', call.place.id, call)
  // Tasks know their request but are not looked up by order, so the way to them leads through the
  // requests. An order without requests has nothing open and passes.
  const requests = requestsOf(order, call)
  const requestIds = new Set(requests.map(({ workRequestId }) => workRequestId))
  const tasks = records.all('Task').filter(({ workRequestId }) => requestIds.has(workRequestId))
  const open = [...tasks, ...requests].filter((row) => stateOf(records, row).status === 'Open')
  if (open.length) {
    // Tasks carry name and requests carry workRequestName, so the fallback gives a readable label
    // for both kinds in one list.
    const work = open.map(({ name, workRequestName }) => name ?? workRequestName).join(', ')
    throw new Refusal(400, `${order.workOrderIdentifier} can’t be completed yet. Still open: ${work}.`)
  }
  // Reached only after the check above, so a refusal leaves the order unchanged.
  return updateWorkOrder(call)
}

const { page, after } = boardOf('Asset', ['Site', 'AssetType'], workOf)
/**
 * The update can be swapped so that a move may check something first; without one, the order is
 * simply updated.
 */
const move = (dispositionName: string, update = updateWorkOrder) => after(moveTo('WorkOrder', dispositionName, update))

/** The work on each asset, from the request to the finished order. */
export const workOrderBoard: Feature = {
  cards: [
    plainCard('work-order-workboard', 'Work Order Workboard', 'WorkOrderWorkboard', {
      for: managers,
      section: 'operations',
      icon: 'work_order_workboard',
    }),
  ],
  actions: {
    'GET maintenance/workboard/getassetsopenwork': page,
    'POST maintenance/workboard/createworkestimatefromworkrequest': after(estimateFromRequest),
    'POST maintenance/workboard/createworkorderfromworkestimate': after(orderFromEstimate),
    'POST maintenance/workboard/createworkorderfromworkrequest': after(orderFromRequest),
    'PUT maintenance/workboard/updateworkestimatewithworkrequest': after(addRequestToEstimate),
    'PUT maintenance/workboard/updateworkorderwithworkrequest': after(addRequestToOrder),
    'PUT maintenance/workboard/updateworkorderwithworkestimate': after(addEstimateToOrder),
    'PUT maintenance/workboard/updateworkordertoscheduled': move('Scheduled'),
    'PUT maintenance/workboard/updateworkordertoinprogress': move('In Progress'),
    'PUT maintenance/workboard/updateworkordertoreview': move('Review'),
    'PUT maintenance/workboard/updateworkordertocomplete': move('Completed', completeOrder),
  },
}
