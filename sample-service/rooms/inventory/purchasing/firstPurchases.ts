/*
 * Fills the records with a first set of requisitions, orders, receipts and returns that hang
 * together with existing sites, parts, vendors and work. A writer made for the records offers one
 * helper per document, each adding the document first and its lines after it, because the lines
 * carry its key. Four fill steps use these helpers and pass the returned rows on, so that a
 * receipt takes over the vendor and place of its order. Links back from work requests are set
 * last, once the ids exist. Records looked up by name or number have to be there beforehand.
 */
import { daysAgo } from '../../../daysAgo.ts'
import { lowerFirst } from '../../../definitions/kind.ts'
import type { Row } from '../../../query.ts'
import type { Records } from '../../../records.ts'
import { templateId } from '../../../templates.ts'
import { createWorkWriter } from '../../maintenance/workWriter.ts'
import { purchaseTypes } from './documents.ts'
import { tieToWork } from './orders.ts'

/** How many of which part, by its identifier. */
type Lines = [part: string, quantity: number][]

const brakes: Lines = [
  ['BPS-1074', 6],
  ['BD-1091', 4],
  ['WB-1108', 12],
]
const forWorkOrder: Lines = [
  ['T-1193', 4],
  ['HB-1125', 6],
  ['DB-1159', 2],
]
/**
 * OF-1040 stands on two lines, 20 and 10, so that 30 are ordered in all and a receipt has to be
 * matched against both.
 */
const twiceTheSame: Lines = [
  ['OF-1040', 20],
  ['AF-1057', 8],
  ['OF-1040', 10],
]

/** Work of a vendor that is bought with one order: what it is, how far it has come, and what it costs. */
const bodywork = [
  { complaint: 'Light does not work', state: 'Completed', task: 'Replace the headlight housing', cost: 264 },
  { complaint: 'Steering is stiff', state: 'Completed', task: 'Straighten the tie rod', cost: 418.5 },
  { complaint: 'Leaks oil', state: 'In Progress', task: 'Weld the oil pan', cost: 350 },
]

/**
 * Binds the helpers to one set of records. The buyer and the technician are looked up once, here,
 * so people have to be added before the writer is made. Without a match their ids stay undefined.
 */
export const createPurchaseWriter = (records: Records) => {
  const { add, all, find } = records
  const { named, stands } = createWorkWriter(records)
  const buyer = all('Person').find(({ jobTitle }) => jobTitle === 'Fleet Manager')
  const technician = all('Person').find(({ isTechnician }) => isTechnician)
  // A name alone doesn't settle it, since storerooms are told apart by name and site together.
  // When none fits, the empty object makes `partStoreId` undefined instead of throwing.
  const storeAt = (site: string, name = 'Parts Room') =>
    all('PartStore').find((store) => store.name === name && store.siteId === named('Site', site).siteId) ?? {}

  const addLines = (document: string, row: Row, lines: Lines) => {
    // For 'PurchaseOrder' the key is `purchaseOrderId`, read from the document and written to each
    // line.
    const key = `${lowerFirst(document)}Id`
    for (const [identifier, quantity] of lines) {
      // The price is the part's list price at this moment, copied to the line.
      const { partId, listPrice: price } = named('Part', identifier)
      // For other documents this is `false`, and spreading `false` adds no field. A requisition
      // line of 6 parts at 10 each gets a total of 60.
      const total = document === 'PurchaseRequisition' && { totalPrice: quantity * Number(price) }
      add(`${document}Item`, { [key]: row[key], partId, quantity, price, ...total })
    }
  }

  const addOrder = (vendor: string, days: number, more: Row, lines: Lines = []) => {
    // `more` is spread last and can replace what stands before it. `fillServices` uses that to
    // turn the default type into services.
    const order = add('PurchaseOrder', {
      purchaseTypeId: purchaseTypes.Parts,
      vendorStoreId: named('VendorStore', vendor).vendorStoreId,
      purchaseOrderDate: daysAgo(days).slice(0, 10),
      billingMethodId: named('BillingMethod', 'Invoice').billingMethodId,
      openedByPersonId: buyer?.personId,
      ...stands('PurchaseOrder', 'Ordered'),
      ...more,
    })
    // Needs the `purchaseOrderId` of the row just added. Without lines, as for services, nothing
    // happens.
    addLines('PurchaseOrder', order, lines)
    return order
  }

  /** At the site and in the storeroom of its order, unless it says another one. */
  const addReceipt = (order: Row, state: string, days: number, lines: Lines = [], more: Row = {}) => {
    const { purchaseOrderId, purchaseTypeId, vendorStoreId, partStoreId = null, workOrderId } = order
    // A storeroom decides the site if the order has one. An order for services has none, so the
    // site comes from its work order.
    const place = find('PartStore', partStoreId) ?? find('WorkOrder', workOrderId)
    // The work order is kept for services only, so a receipt of parts has null there even if its
    // order names one. Site and storeroom can still be replaced through `more`.
    const receipt = add('PurchaseReceipt', {
      purchaseOrderId,
      purchaseTypeId,
      vendorStoreId,
      siteId: place?.siteId,
      partStoreId,
      workOrderId: purchaseTypeId === purchaseTypes.Services ? workOrderId : null,
      receivedDate: daysAgo(days).slice(0, 10),
      templateId: templateId(records, 'Purchase Receipt'),
      ...stands('PurchaseReceipt', state),
      ...more,
    })
    addLines('PurchaseReceipt', receipt, lines)
    return receipt
  }

  const addRequisition = (state: string, more: Row, lines: Lines = []) => {
    // Parts are the default here as well, and the technician is the one who asks. The caller
    // supplies site, storeroom and vendor through `more`.
    const requisition = add('PurchaseRequisition', {
      purchaseTypeId: purchaseTypes.Parts,
      templateId: templateId(records, 'Purchase Requisition'),
      requestedByPersonId: technician?.personId,
      ...stands('PurchaseRequisition', state),
      ...more,
    })
    addLines('PurchaseRequisition', requisition, lines)
    return requisition
  }

  return { named, stands, storeAt, addLines, addOrder, addReceipt, addRequisition }
}

const fillRequisitions = (records: Records) => {
  const { named, stands, storeAt, addRequisition } = createPurchaseWriter(records)

  // What a blocked task waits for is asked for.
  const { dispositionId } = stands('Task', 'Blocked')
  // The first blocked task is taken, and its request and work order lead to the site.
  const task = records.all('Task').find((one) => one.dispositionId === dispositionId)
  const { workOrderId } = records.find('WorkRequest', task?.workRequestId) ?? {}
  const siteId = records.find('WorkOrder', workOrderId)?.siteId
  // Any storeroom of that site will do, so the first one found is used.
  const { partStoreId } = records.all('PartStore').find((store) => store.siteId === siteId) ?? {}
  addRequisition('Requested', { siteId, partStoreId, taskId: task?.taskId, workOrderId }, [['T-1194', 2]])

  const store = storeAt('Harbor Street Yard')
  const { vendorStoreId } = named('VendorStore', 'Oakridge Truck Service')
  addRequisition('Approved', { siteId: store.siteId, partStoreId: store.partStoreId, vendorStoreId }, brakes)

  // This one asks for services: the site, vendor and work order come from the work order behind
  // the request, and there are no lines.
  const request = named('WorkRequest', 'WR-1045')
  const order = records.find('WorkOrder', request.workOrderId)
  const { purchaseRequisitionId } = addRequisition('Requested', {
    purchaseTypeId: purchaseTypes.Services,
    siteId: order?.siteId,
    vendorStoreId: order?.vendorStoreId,
    workOrderId: order?.workOrderId,
  })
  // Links the request back to the requisition, which is possible only now that the requisition has
  // its id.
  Object.assign(request, { purchaseRequisitionId })
}

const fillPartsOrders = (records: Records) => {
  const { named, storeAt, addOrder, addReceipt } = createPurchaseWriter(records)
  const { partStoreId } = storeAt('Harbor Street Yard')
  const { workOrderId, assetId } = named('WorkOrder', 'WO-1010')
  addOrder('Halvers Tire Lakeside', 9, { partStoreId, workOrderId, assetId }, forWorkOrder)

  const notes = 'Please deliver to Gate 2 before noon.\nBoxes heavier than 20 kg on a pallet.'
  // `String` guards against a part without a description, on which `startsWith` would throw.
  const screws = records.all('Part').filter(({ description }) => String(description).startsWith('Hex Screw'))
  // Makes one line of 200 for each of the first sixty screws, which gives an order with a long
  // list. With fewer screws the list is just shorter.
  const sixty = screws.slice(0, 60).map((part): Lines[number] => [String(part.manufacturerIdentifier), 200])
  const smallParts = storeAt('Harbor Street Yard', 'Small Parts Store')
  addOrder('Oakridge Truck Service', 8, { partStoreId: smallParts.partStoreId, notes }, sixty)

  const begun = addOrder('Oakridge Truck Service', 12, { partStoreId }, twiceTheSame)
  // 12 of the 30 ordered have come, so 18 are still to be delivered.
  addReceipt(begun, 'Received', 6, [['OF-1040', 12]])

  // This order was delivered to another site.
  const complete = addOrder('Pinecrest Field Service', 16, { partStoreId }, [['HH-1176', 5]])
  // `partStoreId` is renamed because the storeroom of the order is still in scope. Both values
  // replace what `addReceipt` would take from the order.
  const { siteId, partStoreId: elsewhere } = storeAt('North Depot')
  addReceipt(complete, 'Received', 11, [['HH-1176', 5]], { siteId, partStoreId: elsewhere })
}

const fillServices = (records: Records) => {
  const { named, addOrder, addReceipt } = createPurchaseWriter(records)
  // The purchase writer hands out no helpers for work, so the work order, requests and tasks come
  // from a writer of their own.
  const work = createWorkWriter(records)

  const asset = named('Asset', '1204')
  const { vendorStoreId } = named('VendorStore', 'Oakridge Body Shop')
  const workOrder = work.addOrder(asset, 'External', 'In Progress', 25, { vendorStoreId })
  const { workOrderId, assetId } = workOrder
  // The callback adds a request, a task and a labor charge for every entry of `bodywork`. Only the
  // first request, the one about the light, is kept for the receipt below.
  const [received] = bodywork.map(({ complaint, state, task, cost }) => {
    const request = work.addRequest(asset, complaint, state, 25, { workOrderId })
    const { taskId } = work.addTask(request, task, 'Headlight', state)
    // Hours follow from the cost: 418.5 / 90 gives 4.65, and 264 / 90 about 2.93.
    const charge = { laborDescription: task, laborHours: cost / 90, laborCost: cost, taxCost: 0 }
    records.add('ExternalWorkOrderLaborItem', { taskId, ...charge })
    return request
  })
  const order = addOrder('Oakridge Body Shop', 24, {
    purchaseTypeId: purchaseTypes.Services,
    workOrderId,
    assetId,
  })
  // Runs after the loop, so that all three requests exist and get the order's id.
  tieToWork(order, records)
  // Just the first request is marked as received. The other two belong to the same order but stay
  // without a receipt.
  received.purchaseReceiptId = addReceipt(order, 'Approved', 14).purchaseReceiptId

  // Found by its number, so this order must be in the records before this step, and so must the
  // request below.
  const finished = named('PurchaseOrder', 'PO-7402')
  const { purchaseReceiptId } = addReceipt(finished, 'Closed', 27)
  Object.assign(named('WorkRequest', 'WR-1044'), { purchaseReceiptId })
}

const fillReturns = (records: Records) => {
  const { named, stands, storeAt, addLines } = createPurchaseWriter(records)
  // `type` has to be a key of `purchaseTypes`, here 'Parts' or 'Services', and is stored as its
  // id.
  const addReturn = (vendor: string, type: keyof typeof purchaseTypes, state: string, days: number, more: Row) =>
    records.add('PurchaseReturn', {
      purchaseReturnTypeId: purchaseTypes[type],
      vendorStoreId: named('VendorStore', vendor).vendorStoreId,
      returnedDate: daysAgo(days).slice(0, 10),
      ...stands('PurchaseReturn', state),
      ...more,
    })

  const { partStoreId } = storeAt('Harbor Street Yard')
  const wrong = { partStoreId, notes: 'These are for another model.' }
  // A return of parts names the storeroom they leave, and its lines are added separately.
  const parts = addReturn('Oakridge Truck Service', 'Parts', 'Requested', 5, wrong)
  addLines('PurchaseReturn', parts, [['OF-1040', 2]])
  const { workOrderId } = named('WorkOrder', 'WO-1030')
  // A return of services names a work order instead, and has neither storeroom nor lines.
  addReturn('Pinecrest Field Service', 'Services', 'Returned', 20, { workOrderId, notes: 'The hose leaks again.' })
}

/** What the fleet has bought of late, and is about to buy. */
export const fillPurchases = (records: Records) => {
  // One after the other on the same records. No step gets a result from another; they meet only in
  // what is stored.
  for (const fill of [fillRequisitions, fillPartsOrders, fillServices, fillReturns]) fill(records)
}
