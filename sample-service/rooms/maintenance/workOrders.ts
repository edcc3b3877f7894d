/*
 * Defines work orders: their kind, their list and details cards, and the handlers for creating
 * one, updating one and checking for a missing meter reading. Creating and updating save the
 * record first and then carry out what follows from it, such as taking the asset out of service,
 * noting completion or returning parts. An order does not list its requests; requestsOf finds them
 * by their workOrderId, and the asset rule, the return of parts and the reading check all build on
 * it.
 */
import { asRecord, type Call, parameter } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  hasStatus,
  instant,
  is,
  kind,
  lookUp,
  notes,
  now,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { relatedBlock, reportBlock } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { usedParts } from '../inventory/partUsage.ts'
import { countUsed, takeFromStock } from '../inventory/storerooms.ts'
import { noteCompletion, standsAt } from './completion.ts'
import { estimatesOf } from './estimatesOf.ts'
import { numbered, requestRows } from './workRequests.ts'

const orderedFor = ['asset.primaryAssetIdentifier', 'asset.name']

/** On request, the asset is out of service from then on. */
const createWorkOrder = (call: Call) => {
  const order = create('WorkOrder', call.body, call)
  // Just the exact text 'true' counts. Without the parameter, or with any other value, the asset
  // is left as it is.
  if (parameter(call, 'deactivateAsset') === 'true') {
    const outOfService = dispositionId(call.fleet.records, 'Asset', 'Out of Service')
    // The asset is taken from the saved order and not from the body, so both records are sure to
    // be about the same one.
    update('Asset', order.assetId, { dispositionId: outOfService }, call)
  }
  return answer('WorkOrder', order, call)
}

/**
 * The ids are compared strictly, so both must be of the same type. An order without requests gives
 * an empty list.
 */
export const requestsOf = ({ workOrderId }: Row, { fleet: { records } }: Call) =>
  records.all('WorkRequest').filter((request) => request.workOrderId === workOrderId)

/** Puts the parts that were used on an order back in stock. */
const returnParts = (order: Row, call: Call) => {
  const { records } = call.fleet
  // A usage knows its task, the task its request, and the request its order, so the parts are
  // found by going through the ids of the requests.
  const requestIds = requestsOf(order, call).map(({ workRequestId }) => workRequestId)
  const removed = { dispositionId: dispositionId(records, 'TaskPartUsage', 'Removed') }
  usedParts(records)
    .filter(({ taskId }) => requestIds.includes(records.find('Task', taskId)?.workRequestId))
    .forEach((usage) => {
      // A negative amount turns taking into putting back: for a usage of 3 parts, -3 is taken.
      takeFromStock(records, usage, -countUsed(records, usage))
      // The usage stays on record as removed instead of being deleted. It is changed in place,
      // which relies on usedParts handing out the stored rows.
      Object.assign(usage, removed)
    })
}

/** The work requests of an order stay with the asset that they are about. */
const refuseOtherAsset = (order: Row, call: Call) => {
  // A body without assetId leaves the asset alone, so the order's own id stands in for it. Null is
  // not replaced by the default: it becomes 0 below and counts as another asset.
  const { assetId = order.assetId } = asRecord(call.body)
  // Number lets an id sent as text pass, so '3' equals 3. An order that has no requests yet may
  // still change its asset.
  if (Number(assetId) !== order.assetId && requestsOf(order, call).length)
    throw new Refusal(400, { assetId: ['The Work Requests of this Work Order are about another Asset.'] })
}

export const updateWorkOrder = (call: Call) => {
  // A copy, so that the update below cannot change it and the old values remain for comparison.
  const before = { ...existing('WorkOrder', call.place.id, call) }
  // Has to come before the update: a refusal thrown afterwards would leave the order already
  // changed.
  refuseOtherAsset(before, call)
  const order = update('WorkOrder', call.place.id, call.body, call)
  // Needs the order both after and before the change, and the name of the field for the time,
  // which is a different one for work requests.
  noteCompletion(order, before, 'dateTimeCompleted', call)
  // Completed is not among these names, because the parts of a completed order were really used
  // and stay booked.
  if (['Not Needed', 'Not Approved'].some((name) => standsAt(order, name, call))) returnParts(order, call)
  return answer('WorkOrder', order, call)
}

/** Whether a service has no reading yet, from which the next one is counted. */
const missesReading = (call: Call) => {
  const order = existing('WorkOrder', call.place.id, call)
  // One request with a PM interval makes the whole order a service. An order without requests is
  // none, so nothing is missing from it.
  const isService = requestsOf(order, call).some(({ pmIntervalId }) => pmIntervalId)
  const readings = call.fleet.records.all('MeterReading')
  // Any one reading that names this order is enough, whichever meter it was taken from.
  return isService && !readings.some(({ workOrderId }) => workOrderId === order.workOrderId)
}

/**
 * The :id in an action's key is what the handlers read as call.place.id. The steps of the details
 * card follow the usual course of an order, so the closed states 'Not Needed' and 'Not Approved'
 * are left out there, though they are valid dispositions.
 */
export const workOrders: Feature = {
  kinds: [
    kind('WorkOrder', 'maintenance', 'workOrders', {
      entityId: 123,
      shownBy: ['workOrderIdentifier'],
      queries: {
        Open: [hasStatus('Open')],
        'To Be Approved': [is('disposition.dispositionName', 'Awaiting Approval')],
      },
      numbered: { field: 'workOrderIdentifier', prefix: 'WO-', after: 940 },
      dispositions: {
        'Awaiting Approval': 'Open',
        Approved: 'Open',
        Scheduled: 'Open',
        'In Progress': 'Open',
        Review: 'Open',
        Completed: 'Closed',
        'Not Needed': 'Closed',
        'Not Approved': 'Closed',
      },
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        workOrderIdentifier: text('Work Order', { readonly: true, column: true, ...numbered }),
        dispositionId: disposition(),
        workOrderTypeId: lookUp('Type', 'WorkOrderType', { required: true, column: true }),
        assetId: lookUp('Asset', 'Asset', { required: true, column: true, opens: 'asset-details' }),
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        vendorStoreId: lookUp('Vendor Store', 'VendorStore'),
        billingMethodId: lookUp('Billing Method', 'BillingMethod'),
        purchaseOrderId: lookUp('Purchase Order', 'PurchaseOrder', { readonly: true, opens: 'purchase-order-details' }),
        dateTimeCreated: instant('Created', { column: true, initially: now }),
        dateTimeCompleted: instant('Completed', { column: true }),
        notes: notes('Notes'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'work-orders-list',
      title: 'Work Orders',
      for: workshop,
      icon: 'work_order',
      lists: 'WorkOrder',
      rows: [['workOrderIdentifier'], orderedFor, ['site.name', 'disposition.dispositionName']],
      orderBy: 'dateTimeCreated',
      dir: 'desc',
      showExport: true,
    }),
    detailsCard({
      for: workshop,
      shows: 'WorkOrder',
      steps: ['Awaiting Approval', 'Approved', 'Scheduled', 'In Progress', 'Review', 'Completed'],
      related: [
        { lists: 'WorkRequest', by: 'workOrderId', rows: requestRows, orderBy: 'timeReported', inherits: ['assetId'] },
      ],
      first: [
        relatedBlock({
          lists: 'Task',
          by: 'workRequest.workOrderId',
          rows: [['name'], ['componentCode.description'], ['disposition.dispositionName']],
          orderBy: 'taskId',
          groupBy: 'workRequest.workRequestName',
        }),
      ],
      blocks: [
        { name: 'WorkOrderSummary', title: 'Summary', lazyLoad: false },
        { name: 'ToDoList', title: 'To Do' },
        { name: 'MeterReadings', title: 'Meter Readings', sourceValue: 'workOrderId' },
        { name: 'AssetWorkHistoryDetails', title: 'Work History' },
        estimatesOf('workOrderId'),
        reportBlock('WorkOrder', 'work-order-report'),
      ],
      commands: [{ name: 'CreatePurchaseOrderFromWorkOrder' }],
      // Its status says what can still be added, and its purchase order whether another one can be made.
      expands: ['Disposition.Status', 'PurchaseOrder'],
      more: {
        refreshes: ['Asset'],
        specificationsView: {
          name: 'WorkOrderSpecifications',
          customSave: { preSave: 'confirmAssetStatus', processSave: 'processSave' },
        },
      },
    }),
  ],
  actions: {
    'POST maintenance/workorders/create': createWorkOrder,
    'PUT maintenance/workorders/:id/update': updateWorkOrder,
    'GET maintenance/workorders/:id/checkmissingrequiredmeterreadings': missesReading,
  },
}
