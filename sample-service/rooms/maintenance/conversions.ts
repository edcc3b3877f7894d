/*
 * Makes an estimate from a work request, makes a work order from either, or adds an existing
 * request or estimate to an existing estimate or order. An action looks up what the address names,
 * runs its refusals, and only then writes, so these checks stop a call before it has changed
 * anything. An order made from an estimate takes the estimate's requests along, by the same path
 * as a request that is ordered by itself.
 */
import { type Call, parameter } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, requireRight, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { choiceId } from './choices.ts'
import { addFirstTask } from './tasks.ts'

/** The record that the address names by its key. */
const asked = (name: string, call: Call) =>
  existing(name, parameter(call, call.fleet.records.kindNamed(name).key), call)

/** One record leads to one other, however often it is asked for. */
const refuseOrdered = ({ workOrderId }: Row, { fleet: { records } }: Call) => {
  // What counts is the order that is found, not the key alone: a key that leads to no order
  // refuses nothing.
  const order = records.find('WorkOrder', workOrderId)
  if (order) throw new Refusal(400, `This is part of ${order.workOrderIdentifier} already.`)
}
const requireSameAsset = (one: Row, other: Row) => {
  if (one.assetId !== other.assetId) throw new Refusal(400, 'These are about different assets.')
}

/** The order takes work requests along, which change with that. The address may say more about the order. */
const createOrder = ({ assetId }: Row, call: Call) => {
  const { records } = call.fleet
  // Asked before the order is created, because orderRequest changes requests afterwards. Asked
  // later, a refusal would leave an order behind without its request.
  requireRight(records.kindNamed('WorkRequest'), 'update', {}, call)
  const siteId = records.find('Asset', assetId)?.siteId
  const workOrderTypeId = choiceId(records, 'WorkOrderType', 'Internal')
  // A name that the address leaves out yields no pair at all, so it cannot overwrite a default
  // below. With only vendorStoreId given, the list is one pair and the type stays Internal.
  const given = ['workOrderTypeId', 'vendorStoreId', 'dispositionId'].flatMap((name) => {
    const id = parameter(call, name)
    return id ? [[name, id]] : []
  })
  // What the address gives is spread last, so its workOrderTypeId wins over Internal. Asset and
  // site come from the source record and cannot be given.
  return create('WorkOrder', { assetId, siteId, workOrderTypeId, ...Object.fromEntries(given) }, call)
}

/**
 * The request gets its order first, and addFirstTask works on what that update returns.
 */
const orderRequest = ({ workRequestId }: Row, { workOrderId }: Row, call: Call) =>
  addFirstTask(update('WorkRequest', workRequestId, { workOrderId }, call), call)

/** An order approves its estimate, and does all that this was made for. */
const orderEstimate = (estimate: Row, order: Row, call: Call) => {
  const { records } = call.fleet
  for (const { workRequestId, workEstimateId } of records.all('WorkRequestWorkEstimateMapping')) {
    // False for a mapping of another estimate, and undefined where the request is not found; the
    // next line passes over both.
    const request = workEstimateId === estimate.workEstimateId && records.find('WorkRequest', workRequestId)
    // A request that already has an order keeps it, though its estimate is now ordered elsewhere.
    if (request && !request.workOrderId) orderRequest(request, order, call)
  }
  const { workOrderId } = order
  // Set on the estimate itself, not through update as for a request. The workOrderId is what
  // refuseOrdered looks at when the estimate is to be ordered again.
  Object.assign(estimate, { workOrderId, dispositionId: dispositionId(records, 'WorkEstimate', 'Approved') })
}

export const orderFromRequest = (call: Call) => {
  const request = asked('WorkRequest', call)
  refuseOrdered(request, call)
  const order = createOrder(request, call)
  orderRequest(request, order, call)
  return answer('WorkOrder', order, call)
}

export const orderFromEstimate = (call: Call) => {
  const estimate = asked('WorkEstimate', call)
  refuseOrdered(estimate, call)
  const order = createOrder(estimate, call)
  orderEstimate(estimate, order, call)
  return answer('WorkOrder', order, call)
}

/** A request is estimated by one at a time. */
const refuseEstimated = ({ workRequestId }: Row, { fleet: { records } }: Call) => {
  // Only an estimate that is still Evaluating stands in the way; after any other disposition the
  // request can be estimated anew.
  const open = dispositionId(records, 'WorkEstimate', 'Evaluating')
  const estimate = records
    .all('WorkRequestWorkEstimateMapping')
    .filter((mapping) => mapping.workRequestId === workRequestId)
    .map(({ workEstimateId }) => records.find('WorkEstimate', workEstimateId))
    .find((one) => one?.dispositionId === open)
  if (estimate) throw new Refusal(400, `This is part of ${estimate.workEstimateIdentifier} already.`)
}

const estimateRequest = ({ workRequestId }: Row, { workEstimateId }: Row, call: Call) =>
  create('WorkRequestWorkEstimateMapping', { workRequestId, workEstimateId }, call)

export const estimateFromRequest = (call: Call) => {
  const request = asked('WorkRequest', call)
  refuseOrdered(request, call)
  refuseEstimated(request, call)
  const { workRequestId, assetId, description } = request
  const estimate = create('WorkEstimate', { assetId, description }, call)
  const { workEstimateId } = estimate
  // Whoever may make an estimate may say what it is about.
  call.fleet.records.add('WorkRequestWorkEstimateMapping', { workRequestId, workEstimateId })
  return answer('WorkEstimate', estimate, call)
}

/** Adds what the address names first to the second one. */
const addTo =
  (name: string, to: string, refuse: typeof refuseOrdered, tie: (one: Row, other: Row, call: Call) => unknown) =>
  (call: Call) => {
    // The refusal looks at the first record alone, so an order or estimate that already holds
    // others can take more. The answer is the second record, the one that was added to.
    const [one, other] = [asked(name, call), asked(to, call)]
    requireSameAsset(one, other)
    refuse(one, call)
    tie(one, other, call)
    return answer(to, other, call)
  }

export const addRequestToEstimate = addTo('WorkRequest', 'WorkEstimate', refuseEstimated, estimateRequest)
export const addEstimateToOrder = addTo('WorkEstimate', 'WorkOrder', refuseOrdered, orderEstimate)
export const addRequestToOrder = addTo('WorkRequest', 'WorkOrder', refuseOrdered, orderRequest)

/** From a request to an estimate, and from either to an order. */
export const conversions: Feature = {
  actions: {
    'POST maintenance/workestimates/createworkestimatefromworkrequest': estimateFromRequest,
    'POST maintenance/workorders/createworkorderfromworkestimate': orderFromEstimate,
    'POST maintenance/workorders/createworkorderfromworkrequest': orderFromRequest,
    'PUT maintenance/workestimates/addworkrequesttoworkestimate': addRequestToEstimate,
    'PUT maintenance/workorders/addworkestimatetoworkorder': addEstimateToOrder,
    'PUT maintenance/workorders/addworkrequesttoworkorder': addRequestToOrder,
  },
}
