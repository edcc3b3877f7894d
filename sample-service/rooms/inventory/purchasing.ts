/*
 * Declares purchase types, orders and requisitions with their fields, states, permissions and
 * cards, and turns a work order into an order for services. That action reads the work order,
 * refuses it if it can't be ordered, creates the purchase order and then writes the new id back
 * onto the work order and its requests. The id written back is also what the action checks first,
 * so the same work isn't ordered twice. Of the two fill steps, one adds the types and the other a
 * requisition that reads tasks, requests and work orders, which therefore have to be there before
 * it.
 */
import { type Call, parameter } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  day,
  disposition,
  kind,
  lookUp,
  managers,
  notes,
  now,
  referTo,
  type Role,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'

/** By their ids, from 1. */
const purchaseTypes = ['Parts', 'Services']
/**
 * Position decides the id: 'Parts' at index 0 becomes 1 and 'Services' at index 1 becomes 2.
 * `fill` adds the names in this same order, so moving one changes what `parts` and `services`
 * point to.
 */
const [parts, services] = purchaseTypes.map((_, index) => index + 1)

/** Belongs to the work order, and to each of its requests. */
export const tieToWork = ({ purchaseOrderId, workOrderId }: Row, { all, find }: Records) => {
  // The requests are found through their work order, so one that joins the work order later
  // doesn't get the order's id from here.
  const requests = all('WorkRequest').filter((request) => request.workOrderId === workOrderId)
  // Where no work order is found, the empty object takes the assignment and the requests are still
  // written.
  for (const record of [find('WorkOrder', workOrderId) ?? {}, ...requests]) Object.assign(record, { purchaseOrderId })
}

/** Orders from the vendor what a work order has it do. */
const orderServices = (call: Call) => {
  const workOrder = existing('WorkOrder', parameter(call, 'workOrderId'), call)
  const { workOrderId, workOrderIdentifier, vendorStoreId, billingMethodId } = workOrder
  // `tieToWork` sets this id at the end of a successful call, so a second call for the same work
  // order stops here before anything is created.
  if (workOrder.purchaseOrderId) throw new Refusal(400, `${workOrderIdentifier} has a purchase order already.`)
  // The order's vendor store is a required field. Checking it here lets the refusal name the work
  // order that lacks it.
  if (!vendorStoreId) throw new Refusal(400, `${workOrderIdentifier} names no vendor store.`)

  const purchaseOrderDate = call.clock.now.toISOString()
  // The type is stated because the field starts out as `parts`, while work done by a vendor is a
  // service.
  const ordered = { workOrderId, vendorStoreId, billingMethodId, purchaseTypeId: services, purchaseOrderDate }
  const order = create('PurchaseOrder', { ...ordered, openedByPersonId: call.account.personId }, call)
  // Has to follow `create`, since it copies the `purchaseOrderId` of the finished order.
  tieToWork(order, call.fleet.records)
  return answer('PurchaseOrder', order, call)
}

const buyers: Role[] = ['clerk', 'manager']
const numbered = { readonly: true, column: true, control: { placeholder: 'Numbered when saved' } }
/**
 * Shared by orders and requisitions, so a change to the starting type or to the column shows in
 * both.
 */
const purchaseTypeId = lookUp('Type', 'PurchaseType', { required: true, column: true, initially: () => parts })
const workOrderId = lookUp('Work Order', 'WorkOrder', { column: true, opens: 'work-order-details' })

export const purchasing: Feature = {
  kinds: [
    kind('PurchaseType', 'procurement', 'purchaseTypes', { shownBy: ['purchaseTypeName'] }),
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
        workOrderId,
        purchaseOrderDate: day('Date', { column: true, initially: now }),
        billingMethodId: lookUp('Billing Method', 'BillingMethod'),
        openedByPersonId: lookUp('Opened By', 'Person', { initially: ({ personId }) => personId }),
        notes: notes('Notes'),
      },
    }),
    kind('PurchaseRequisition', 'procurement', 'purchaseRequisitions', {
      entityId: 73,
      shownBy: ['purchaseRequisitionIdentifier'],
      numbered: { field: 'purchaseRequisitionIdentifier', prefix: 'PR-', after: 3100 },
      templates: {
        'Purchase Requisition': {},
        'Rush Requisition': {
          under: 'Purchase Requisition',
          presets: { notes: 'Needed today: please call the vendor.' },
        },
      },
      references: referTo('PurchaseOrder'),
      dispositions: { Requested: 'Open', Approved: 'Closed', Rejected: 'Closed' },
      may: { create: workshop, update: buyers },
      fields: {
        purchaseRequisitionIdentifier: text('Purchase Requisition', numbered),
        dispositionId: disposition(),
        purchaseTypeId,
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        taskId: lookUp('Task', 'Task', { column: true, opens: 'task-details' }),
        workOrderId,
        notes: notes('Notes'),
      },
    }),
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
    detailsCard({ for: workshop, shows: 'PurchaseOrder' }),
    listCard({
      name: 'purchase-requisitions-list',
      title: 'Purchase Requisitions',
      for: workshop,
      icon: 'purchase_order',
      lists: 'PurchaseRequisition',
      rows: [['purchaseRequisitionIdentifier'], ['task.name'], ['site.name', 'disposition.dispositionName']],
      orderBy: 'purchaseRequisitionId',
      dir: 'desc',
    }),
    detailsCard({ for: workshop, shows: 'PurchaseRequisition' }),
  ],
  actions: { 'POST procurement/purchaseorders/createpurchaseorderfromworkorder': orderServices },
  // What a blocked task waits for is asked for.
  fillLast: (records) => {
    // The id is looked up by name within the dispositions of tasks.
    const blocked = dispositionId(records, 'Task', 'Blocked')
    // Takes the first blocked task, however many there are. Without one, `task` is undefined and
    // the optional chaining below leaves the task of the requisition empty.
    const task = records.all('Task').find((one) => one.dispositionId === blocked)
    // The way to the site leads from the task to its work request, on to the work order, and from
    // there to `siteId`. The empty object keeps the destructuring from throwing when there is no
    // request.
    const { workOrderId } = records.find('WorkRequest', task?.workRequestId) ?? {}
    // This goes through `records.add` and not `create`, and states the type, template and
    // disposition itself.
    records.add('PurchaseRequisition', {
      purchaseTypeId: parts,
      siteId: records.find('WorkOrder', workOrderId)?.siteId,
      taskId: task?.taskId,
      workOrderId,
      notes: null,
      templateId: templateId(records, 'Purchase Requisition'),
      dispositionId: dispositionId(records, 'PurchaseRequisition', 'Requested'),
    })
  },
  // Must add the names in the order of the array, because the ids above are counted from it.
  fill: ({ add }) => purchaseTypes.forEach((purchaseTypeName) => add('PurchaseType', { purchaseTypeName })),
}
