/*
 * Turns requisitions and work orders into purchase orders, and works out what on an order has yet
 * to come. The ordering functions make their own checks first, then create or extend the order,
 * and last write its purchaseOrderId into the records that it came from; that same id is what bars
 * a second order for them. The open amounts aren't kept in a field: stillOnOrder derives them from
 * the order's lines and its receipts whenever they are needed. The check on corrected lines, the
 * listing of open amounts and the receiving code build on that sum.
 */
import { type Call, parameter } from '../../../call.ts'
import { detailsCard, listCard } from '../../../definitions/card.ts'
import type { Feature } from '../../../definitions/feature.ts'
import {
  day,
  disposition,
  kind,
  lookUp,
  managers,
  notes,
  now,
  type Sources,
  text,
  workshop,
} from '../../../definitions/kind.ts'
import { relatedBlock, reportBlock } from '../../../definitions/related.ts'
import { answer, create, existing } from '../../../editing.ts'
import { Refusal } from '../../../http.ts'
import type { Row } from '../../../query.ts'
import type { Records } from '../../../records.ts'
import {
  buyers,
  isForServices,
  lineKind,
  numbered,
  partsBlock,
  partStoreId,
  purchaseTypeId,
  purchaseTypes,
  requestsBlock,
  workOrderId,
} from './documents.ts'
import {
  addLines,
  chosenLines,
  countParts,
  createWithLines,
  lineActions,
  linesOf,
  type PartCounts,
  requestsOf,
  requireLines,
  requireOpen,
} from './lines.ts'

/** The purchase order belongs to the work order, and to each of its requests. */
export const tieToWork = (order: Row, records: Records) => {
  const { purchaseOrderId, workOrderId } = order
  // The order stands in for a WorkOrder row here, since it carries the workOrderId too. If no work
  // order is found, the empty object takes the assignment and is dropped, so the loop needs no
  // special case.
  const tied = [records.find('WorkOrder', workOrderId) ?? {}, ...requestsOf(records, 'WorkOrder', order)]
  for (const record of tied) Object.assign(record, { purchaseOrderId })
}

/** Orders from the vendor what a work order has it do. */
const orderServices = (call: Call) => {
  const workOrder = existing('WorkOrder', parameter(call, 'workOrderId'), call)
  const { workOrderId, workOrderIdentifier, vendorStoreId, billingMethodId, assetId } = workOrder
  // The same field that tieToWork fills in at the end, so a second order for this work order stops
  // here. Both refusals come before create and so leave no order behind.
  if (workOrder.purchaseOrderId) throw new Refusal(400, `${workOrderIdentifier} has a purchase order already.`)
  if (!vendorStoreId) throw new Refusal(400, `${workOrderIdentifier} names no vendor store.`)

  const purchaseOrderDate = call.clock.now.toISOString()
  const ordered = { workOrderId, assetId, vendorStoreId, billingMethodId, purchaseOrderDate }
  const openedBy = { purchaseTypeId: purchaseTypes.Services, openedByPersonId: call.account.personId }
  const order = create('PurchaseOrder', { ...ordered, ...openedBy }, call)
  // Has to follow create, which gives the order the purchaseOrderId that is copied here.
  tieToWork(order, call.fleet.records)
  return answer('PurchaseOrder', order, call)
}

/** A requisition that nobody has ordered yet, with the work order and the work requests that it is for. */
const openRequisition = (call: Call) => {
  const { records } = call.fleet
  const requisition = existing('PurchaseRequisition', parameter(call, 'purchaseRequisitionId'), call)
  const { purchaseRequisitionIdentifier: name, workOrderId } = requisition
  requireOpen('PurchaseRequisition', requisition, call)
  // Ordering is all or nothing for a requisition: once tieToOrder has set this id, parts left out
  // of the first order can't be ordered from it later.
  if (requisition.purchaseOrderId) throw new Refusal(400, `${name} has a purchase order already.`)

  const workOrder = records.find('WorkOrder', workOrderId)
  const isService = isForServices(requisition)
  // Stays empty for parts, so tieToOrder then marks the requisition alone.
  const requests = isService ? requestsOf(records, 'PurchaseRequisition', requisition) : []
  if (isService && !requests.length) throw new Refusal(400, `${name} names no work requests.`)
  // The requisition's own vendor wins over that of its work order. Both may be missing:
  // orderRequisition refuses that, while addRequisitionToOrder accepts it, because the order names
  // a vendor already.
  const vendorStoreId = requisition.vendorStoreId ?? workOrder?.vendorStoreId
  return { requisition, name, isService, requests, workOrder, vendorStoreId }
}
/**
 * Derived from the function, so a field added to its result reaches the helpers below without a
 * second declaration.
 */
type OpenRequisition = ReturnType<typeof openRequisition>

/** The chosen parts of a requisition. Services are ordered as a whole. */
const wantedLines = ({ requisition, isService }: OpenRequisition, call: Call) =>
  isService ? [] : chosenLines('PurchaseRequisition', requisition, call)

const tieToOrder = ({ requisition, requests, isService, workOrder }: OpenRequisition, { purchaseOrderId }: Row) => {
  // On the requisition, this id is what makes openRequisition refuse it the next time.
  for (const record of [requisition, ...requests]) Object.assign(record, { purchaseOrderId })
  // A work order takes the id only from an order for services. Parts bought for it leave it free,
  // so that orderServices can still order its services.
  if (workOrder && isService) Object.assign(workOrder, { purchaseOrderId })
}

/** Orders the chosen parts of a requisition, or the services that it is about. */
export const orderRequisition = (call: Call) => {
  const open = openRequisition(call)
  const { requisition, name, isService, workOrder, vendorStoreId } = open
  if (!vendorStoreId) throw new Refusal(400, `${name} names no vendor store.`)

  const { purchaseTypeId, partStoreId, workOrderId } = requisition
  // An order for services has no storeroom, even if the requisition names one. The asset comes
  // from the work order, and stays undefined without one.
  const place = { partStoreId: isService ? null : partStoreId, workOrderId, assetId: workOrder?.assetId }
  // Chosen before the order is created, so that lines which are refused don't leave an empty order
  // behind.
  const lines = wantedLines(open, call)
  const order = createWithLines('PurchaseOrder', { purchaseTypeId, vendorStoreId, ...place }, lines, call)
  tieToOrder(open, order)
  return answer('PurchaseOrder', order, call)
}

/** Has a vendor bring what a requisition asks for together with what is on order there. */
export const addRequisitionToOrder = (call: Call) => {
  const { records } = call.fleet
  const open = openRequisition(call)
  const { requisition, name, vendorStoreId } = open
  const order = existing('PurchaseOrder', parameter(call, 'purchaseOrderId'), call)
  const { purchaseOrderIdentifier } = order
  requireOpen('PurchaseOrder', order, call)
  // Compares the two answers, so parts go with parts and services with services; a mixed pair is
  // refused whichever of the two is for services.
  if (isForServices(order) !== open.isService) {
    throw new Refusal(400, `Only one of ${name} and ${purchaseOrderIdentifier} is for services.`)
  }
  // A requisition that has no vendor, not even through its work order, fits any order.
  if (vendorStoreId && vendorStoreId !== order.vendorStoreId) {
    throw new Refusal(400, `${name} and ${purchaseOrderIdentifier} are for different vendors.`)
  }
  // The caller picks no lines here: the requisition's own lines take the place of the request
  // body, so chosenLines gets them all. For services the result is an empty list, and only the
  // ties below change.
  const lines = wantedLines(open, { ...call, body: linesOf(records, 'PurchaseRequisition', requisition) })
  requireLines('PurchaseOrder', lines, call)
  addLines('PurchaseOrder', order, lines, call)
  tieToOrder(open, order)
}

/** How many of each part are still to come. */
export const stillOnOrder = (records: Sources, order: Row) => {
  const receipts = records.all('PurchaseReceipt').filter((one) => one.purchaseOrderId === order.purchaseOrderId)
  const received = receipts.flatMap((receipt) => linesOf(records, 'PurchaseReceipt', receipt))
  // Adds up the ordered lines per part, then takes off what the receipts hold. With 30 ordered and
  // 12 received, 18 are left. A part that has come in full stays in the result with 0, so callers
  // that want open parts must filter.
  return countParts(received, -1, countParts(linesOf(records, 'PurchaseOrder', order)))
}

/** What has arrived was ordered. */
const keepReceived = (order: Row, changes: PartCounts, { fleet: { records } }: Call) => {
  // Must see the order as it is before the correction, since the change is added to these counts
  // below.
  const open = stillOnOrder(records, order)
  for (const [partId, change] of changes) {
    // Only a reduction can go below what has arrived. With 30 ordered and 12 received, 18 are
    // open: a change of -18 leaves 0 and passes, -19 gives -1 and is refused. A part without an
    // entry becomes NaN, which fails the comparison, so reducing it is refused as well.
    if (change >= 0 || Number(open.get(partId)) + change >= 0) continue
    const { manufacturerIdentifier } = records.find('Part', partId) ?? {}
    throw new Refusal(400, `More of ${manufacturerIdentifier} than that has arrived already.`)
  }
}

/** Whether parts are still to come, or services to be done. */
export const isWaiting = (records: Sources, order: Row) =>
  [...stillOnOrder(records, order).values()].some((count) => count > 0) ||
  requestsOf(records, 'PurchaseOrder', order).some(({ purchaseReceiptId }) => !purchaseReceiptId)

const listOnOrder = (call: Call) => {
  const order = existing('PurchaseOrder', call.place.id, call)
  // Keeps the parts with nothing left, as rows with a qtyOnOrder of 0.
  return [...stillOnOrder(call.fleet.records, order)].map(([partId, qtyOnOrder]) => ({ partId, qtyOnOrder }))
}

/** What is ordered from a vendor. */
export const purchaseOrders: Feature = {
  kinds: [
    kind('PurchaseOrder', 'procurement', 'purchaseOrders', {
      entityId: 52,
      shownBy: ['purchaseOrderIdentifier'],
      numbered: { field: 'purchaseOrderIdentifier', prefix: 'PO-', after: 7400 },
      dispositions: { Ordered: 'Open', Received: 'Closed', Cancelled: 'Closed' },
      may: { create: buyers, update: buyers },
      fields: {
        purchaseOrderIdentifier: text('Purchase Order', numbered),
        dispositionId: disposition(),
        purchaseTypeId,
        vendorStoreId: lookUp('Vendor Store', 'VendorStore', { required: true, column: true }),
        partStoreId: partStoreId({ column: true }),
        workOrderId,
        assetId: lookUp('Asset', 'Asset', { opens: 'asset-details' }),
        purchaseOrderDate: day('Date', { column: true, initially: now }),
        billingMethodId: lookUp('Billing Method', 'BillingMethod'),
        openedByPersonId: lookUp('Opened By', 'Person', { initially: ({ personId }) => personId }),
        notes: notes('Notes'),
      },
    }),
    lineKind('PurchaseOrder', { entityId: 78 }),
  ],
  cards: [
    listCard({
      name: 'purchase-orders-list',
      title: 'Purchase Orders',
      for: ['clerk', ...managers],
      icon: 'purchase_order',
      lists: 'PurchaseOrder',
      rows: [['purchaseOrderIdentifier'], ['vendorStore.name'], ['purchaseOrderDate', 'disposition.dispositionName']],
      orderBy: 'purchaseOrderDate',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseOrder',
      steps: ['Ordered', 'Received'],
      first: [partsBlock('PurchaseOrder'), requestsBlock('PurchaseOrder')],
      blocks: [
        relatedBlock({
          lists: 'PurchaseReceipt',
          by: 'purchaseOrderId',
          rows: [['purchaseReceiptIdentifier'], ['receivedDate', 'disposition.dispositionName']],
          orderBy: 'purchaseReceiptId',
          canAdd: false,
        }),
        reportBlock('PurchaseOrder', 'purchase-order-report'),
      ],
      commands: [{ name: 'CreatePartsPurchaseReceipt' }, { name: 'CreateServicesPurchaseReceipt' }],
      expands: ['Disposition.Status', 'PartStore.Site'],
      more: { specificationsView: { name: 'PurchaseOrderSpecifications', customSave: { postSave: 'postSave' } } },
    }),
    detailsCard({ for: workshop, shows: 'PurchaseOrderItem', title: 'Purchase Order Part' }),
  ],
  actions: {
    ...lineActions('PurchaseOrder', { check: keepReceived }),
    'GET procurement/purchaseorders/:id/onorderquantities': listOnOrder,
    'POST procurement/purchaseorders/createpurchaseorderfrompurchaserequisition': orderRequisition,
    'POST procurement/purchaseorders/createpurchaseorderfromworkorder': orderServices,
  },
}
