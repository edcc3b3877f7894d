/*
 * Records that ordered parts have arrived or that ordered services are done, each time as a
 * receipt tied to its order. Parts and services go separate ways: parts become receipt lines and
 * move into a storeroom, while services are marked by writing the receipt's id on their work
 * requests. Both start from an open order and finish their checks before they create anything.
 * receiveAll only puts together the request body that one of the two would get from a caller, and
 * a last rule keeps a receipt from closing while its open order still waits for something.
 */
import { asRecord, asRecords, type Call, parameter } from '../../../call.ts'
import { detailsCard, listCard } from '../../../definitions/card.ts'
import type { Feature } from '../../../definitions/feature.ts'
import { day, disposition, kind, lookUp, managers, notes, now, text, workshop } from '../../../definitions/kind.ts'
import { answer, create, existing } from '../../../editing.ts'
import { Refusal } from '../../../http.ts'
import type { Row } from '../../../query.ts'
import { stateOf } from '../../accounting/workCosts.ts'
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
  chosenLines,
  countParts,
  createWithLines,
  lineActions,
  linesOf,
  type PartCounts,
  prepareMove,
  requestsOf,
  requireOpen,
  updateWithParts,
} from './lines.ts'
import { isWaiting, stillOnOrder } from './orders.ts'

/** Nobody receives what was not ordered, or has arrived already. */
const requireOnOrder = ({ purchaseOrderId }: Row, changes: PartCounts, { fleet: { records } }: Call) => {
  const order = records.find('PurchaseOrder', purchaseOrderId)
  // A receipt that belongs to no order has nothing to be measured against, so its lines pass.
  if (!order) return
  // Lines already on receipts have been taken off here, those of the receipt being corrected
  // included. That is why the loop looks at the change and not at the new quantity.
  const open = stillOnOrder(records, order)
  for (const [partId, change] of changes) {
    const left = open.get(partId) ?? 0
    // Less can always be received. Correcting a line from 18 to 19 is a change of 1, and with 0
    // left it is refused; from 18 to 5 is -13 and passes. A part that isn't on the order counts as
    // 0 left, so adding it is refused.
    if (change <= 0 || change <= left) continue
    const { manufacturerIdentifier } = records.find('Part', partId) ?? {}
    const { purchaseOrderIdentifier } = order
    throw new Refusal(400, `${purchaseOrderIdentifier} has only ${left} of ${manufacturerIdentifier} still on order.`)
  }
}

const openOrder = (call: Call) => {
  const order = existing('PurchaseOrder', parameter(call, 'purchaseOrderId'), call)
  requireOpen('PurchaseOrder', order, call)
  return order
}

/** Takes the chosen parts of an order into its storeroom. */
const receiveParts = (call: Call) => {
  const { records } = call.fleet
  const order = openOrder(call)
  const { purchaseOrderId, purchaseTypeId, vendorStoreId, partStoreId } = order
  const store = records.find('PartStore', partStoreId)
  if (!store) throw new Refusal(400, `${order.purchaseOrderIdentifier} names no storeroom.`)
  const lines = chosenLines('PurchaseOrder', order, call)
  // Added up per part, so two lines for the same part can't each claim the whole open amount.
  const counts = countParts(lines)
  // Has to come before createWithLines: from then on the new lines count as received themselves
  // and would lower what is left.
  requireOnOrder(order, counts, call)

  // The site follows from the storeroom, so the two agree on the receipt whoever receives the
  // parts.
  const place = { siteId: store.siteId, partStoreId }
  const receipt = createWithLines(
    'PurchaseReceipt',
    { purchaseOrderId, purchaseTypeId, vendorStoreId, ...place },
    lines,
    call,
  )
  // prepareMove gives back a function, and the second pair of parentheses runs it at once. Here
  // all the counts are new, so the whole of each is the change.
  prepareMove('PurchaseReceipt', receipt, counts, records)()
  return answer('PurchaseReceipt', receipt, call)
}

/** Notes that the vendor has done these work requests of an order. */
const receiveServices = (call: Call) => {
  const { records } = call.fleet
  const order = openOrder(call)
  const { purchaseOrderId, purchaseOrderIdentifier, vendorStoreId, workOrderId } = order
  // A set, so a request that was sent twice counts once and the comparison of sizes below still
  // holds.
  const ids = new Set(asRecords(call.body).map(({ workRequestId }) => workRequestId))
  if (!ids.size) throw new Refusal(400, 'Please choose at least one work request.')
  const requests = requestsOf(records, 'PurchaseOrder', order).filter(({ workRequestId }) => ids.has(workRequestId))
  // Two ids of which one belongs to another order find one request, and 1 < 2 refuses them both.
  if (requests.length < ids.size) throw new Refusal(400, `Not all of these belong to ${purchaseOrderIdentifier}.`)
  // One request that has its receipt stops the others too, and nothing has been written yet.
  const received = requests.find(({ purchaseReceiptId }) => purchaseReceiptId)
  if (received) throw new Refusal(400, `${received.workRequestName} has been received already.`)

  // Without a work order, or a site on it, the site of the person who receives is used.
  const siteId = records.find('WorkOrder', workOrderId)?.siteId ?? call.account.person.siteId
  const about = { purchaseOrderId, purchaseTypeId: purchaseTypes.Services, vendorStoreId, workOrderId, siteId }
  const receipt = create('PurchaseReceipt', about, call)
  // This mark is what isWaiting looks for, and what keeps a request from being received a second
  // time.
  for (const request of requests) request.purchaseReceiptId = receipt.purchaseReceiptId
  return answer('PurchaseReceipt', receipt, call)
}

/** Receives all that is still to come, or to be done. */
export const receiveAll = (call: Call) => {
  const { records } = call.fleet
  const order = openOrder(call)
  if (!isWaiting(records, order)) {
    throw new Refusal(400, `Nothing of ${order.purchaseOrderIdentifier} is still on order.`)
  }
  // An order for services has no storeroom to receive into, so the two kinds can't share a path.
  if (isForServices(order)) {
    const requests = requestsOf(records, 'PurchaseOrder', order)
    return receiveServices({ ...call, body: requests.filter(({ purchaseReceiptId }) => !purchaseReceiptId) })
  }
  const lines = linesOf(records, 'PurchaseOrder', order)
  // A part with several order lines becomes one receipt line: the first line for it lends its
  // price and other fields, and the quantity is all that is open for the part. If 18 are open over
  // two lines, one line of 18 results. Parts that have come in full are dropped.
  const body = [...stillOnOrder(records, order)]
    .filter(([, quantity]) => quantity > 0)
    .map(([partId, quantity]) => ({ ...lines.find((line) => line.partId === partId), quantity }))
  // The parameters of the call stay as they are, so receiveParts finds the same order again and
  // repeats its own checks.
  return receiveParts({ ...call, body })
}

/** Why a receipt can't be put there, if it can't: the last one closes with its order complete. */
const alertFor = ({ purchaseOrderId }: Row, dispositionId: unknown, { fleet: { records } }: Call) => {
  const order = records.find('PurchaseOrder', purchaseOrderId)
  const isClosing = stateOf(records, { dispositionId }).status === 'Closed'
  // An order that is no longer open doesn't hold its receipts back, which is why the message
  // offers closing the order first as a way out.
  if (!order || !isClosing || stateOf(records, order).status !== 'Open') return undefined
  if (!isWaiting(records, order)) return undefined
  return `${order.purchaseOrderIdentifier} is not complete yet. Please receive the rest, or close the order first.`
}

const checkClosing = (call: Call) => {
  const receipt = existing('PurchaseReceipt', parameter(call, 'purchaseReceiptId'), call)
  // A parameter from the address is text, while dispositions are looked up by number.
  const message = alertFor(receipt, Number(parameter(call, 'dispositionId')), call)
  // Without an objection the result is undefined, which reaches the caller as null.
  return message && { message }
}

export const updateReceipt = (call: Call) => {
  const receipt = existing('PurchaseReceipt', call.place.id, call)
  // A body that leaves the disposition out gets the present one, so the comparison below sees no
  // change.
  const { dispositionId = receipt.dispositionId } = asRecord(call.body)
  // Only a change of disposition is questioned, so the notes on a closed receipt can still be
  // corrected. The rule is the one that checkClosing reports, applied here as well because a
  // caller need not have asked first.
  const message = dispositionId !== receipt.dispositionId && alertFor(receipt, dispositionId, call)
  if (message) throw new Refusal(400, message)
  return updateWithParts('PurchaseReceipt', call)
}

/** What has arrived, or has been done. */
export const purchaseReceipts: Feature = {
  kinds: [
    kind('PurchaseReceipt', 'procurement', 'purchaseReceipts', {
      entityId: 204,
      shownBy: ['purchaseReceiptIdentifier'],
      numbered: { field: 'purchaseReceiptIdentifier', prefix: 'RC-', after: 5200 },
      // With a template, the parts of a receipt can be filled in together with it.
      templates: { 'Purchase Receipt': {} },
      collections: { purchaseReceiptItems: 'PurchaseReceiptItem' },
      dispositions: { Received: 'Open', Approved: 'Open', 'OK to Pay': 'Open', Closed: 'Closed' },
      may: { create: buyers, update: buyers },
      fields: {
        purchaseReceiptIdentifier: text('Purchase Receipt', numbered),
        dispositionId: disposition(),
        purchaseTypeId,
        vendorStoreId: lookUp('Vendor Store', 'VendorStore', { column: true }),
        purchaseOrderId: lookUp('Purchase Order', 'PurchaseOrder', { column: true, opens: 'purchase-order-details' }),
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        partStoreId: partStoreId({ within: 'siteId' }),
        // Only services are received for a work order.
        workOrderId: { ...workOrderId, control: { readonly: true } },
        receivedDate: day('Date', { column: true, initially: now }),
        notes: notes('Notes'),
      },
    }),
    lineKind('PurchaseReceipt', { entityId: 208, title: 'Purchase Receipt Item' }),
  ],
  cards: [
    listCard({
      name: 'purchase-receipts-list',
      title: 'Purchase Receipts',
      for: ['clerk', ...managers],
      icon: 'parts_receipt',
      lists: 'PurchaseReceiptWithTotal',
      of: 'PurchaseReceipt',
      rows: [
        ['purchaseReceiptIdentifier'],
        ['vendorStore.name', 'purchaseOrder.purchaseOrderIdentifier'],
        ['receivedDate', 'totalCost', 'disposition.dispositionName'],
      ],
      orderBy: 'receivedDate',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseReceipt',
      steps: ['Received', 'Approved', 'OK to Pay', 'Closed'],
      first: [partsBlock('PurchaseReceipt'), requestsBlock('PurchaseReceipt', { showAddButton: false })],
      expands: ['Disposition.Status', 'PurchaseOrder.PartStore'],
      more: {
        specificationsView: { name: 'PurchaseReceiptSpecifications', customSave: { preSave: 'confirmParts' } },
      },
    }),
    detailsCard({ for: workshop, shows: 'PurchaseReceiptItem', title: 'Purchase Receipt Item' }),
  ],
  actions: {
    ...lineActions('PurchaseReceipt', { check: requireOnOrder }),
    'PUT procurement/purchasereceipts/:id/update': updateReceipt,
    'GET procurement/purchasereceipts/checkpurchaseorderdispositionalert': checkClosing,
    'POST procurement/purchasereceipts/createpurchasereceiptfrompurchaseorder': receiveParts,
    'POST procurement/purchasereceipts/createpurchasereceiptforworkrequests': receiveServices,
  },
}
