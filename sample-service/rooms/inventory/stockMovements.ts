/*
 * Shows stock movements as headers and details drawn from three sources, used parts, corrections
 * and purchases, and books the use of parts on tasks. The two movement kinds are computed from
 * those records, so a booked use appears in them without being written twice. A use goes through
 * `sentUse`, then through checks of the order, the count and the stock, and only then are the
 * record and the stock written. The checks have to stay ahead of the writing, or a refusal would
 * leave half a booking.
 */
import { asRecord, asRecords, type Call, parameter } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, notes, number, referTo, type Sources, workshop } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, forEditing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import { isBooked, requireOpenOrder } from '../accounting/closedOrders.ts'
import { requireCountable } from './corrections.ts'
import { charged, unitCostOf, usedParts } from './partUsage.ts'
import { detailsOfPurchases, headersOfPurchases } from './purchasing/movements.ts'
import { countUsed, requireStock, takeFromStock } from './storerooms.ts'

/** Each used part has left the stock once. */
const headersOfUses = (records: Sources) =>
  usedParts(records).map(({ inventoryTransactionHeaderId, taskPartUsageId, partStoreId, personId, detailDate }) => ({
    inventoryTransactionHeaderId,
    taskPartUsageId,
    partStoreId,
    personId,
    transactionDate: detailDate,
  }))

/**
 * Details refer to headers by `inventoryTransactionHeaderId` alone, so an id may not occur in two
 * of the sources.
 */
const headers = (records: Sources) => [
  ...headersOfUses(records),
  ...records.all('StockCorrection'),
  ...headersOfPurchases(records),
]

/**
 * Carries the same header id as `headersOfUses`, so the single line of a use finds its header.
 */
const detailsOfUses = (records: Sources) =>
  usedParts(records).map((usage) => ({
    inventoryTransactionDetailId: usage.inventoryTransactionDetailId,
    inventoryTransactionHeaderId: usage.inventoryTransactionHeaderId,
    partId: usage.partId,
    quantity: usage.quantity,
    detailDate: usage.detailDate,
    notes: usage.notes,
  }))

const details = (records: Sources) => [
  ...detailsOfUses(records),
  ...records.all('StockCorrectionLine'),
  ...detailsOfPurchases(records),
]

const editDetail = (call: Call) => {
  const detail = existing('InventoryTransactionDetail', call.place.id, call)
  // Lines of corrections and purchases match no use. Then `usage` is undefined, and so is the last
  // argument of `forEditing`.
  const usage = usedParts(call.fleet.records).find(
    (one) => one.inventoryTransactionDetailId === detail.inventoryTransactionDetailId,
  )
  return forEditing('InventoryTransactionDetail', detail, call, usage && isBooked(usage.taskId, call))
}

/** What was sent of a use, with the one line of its movement. */
const sentUse = (call: Call) => {
  const { inventoryTransactionDetailModels, transactionDate, ...sent } = asRecord(call.body)
  const [line] = asRecords(inventoryTransactionDetailModels)
  // A quantity of 0 takes back what was booked by mistake.
  const isAnswered = call.place.id ? Number(line?.quantity ?? -1) >= 0 : Number(line?.quantity) > 0
  // A missing quantity fails both ways: as NaN for a new use, as -1 for a change. A call without a
  // line fails too, so `line` exists from here on.
  if (!isAnswered) throw new Refusal(400, { quantity: ['Quantity is required.'] })
  const { assetPositionCodeId, detailDate = transactionDate, notes } = sent
  const { quantity, measureId } = line
  return { sent, line, changes: { assetPositionCodeId, detailDate, notes, quantity, measureId } }
}

const usePart = (call: Call) => {
  const { records } = call.fleet
  const { sent, line, changes } = sentUse(call)
  const { taskId, partStoreId, personId } = sent
  const { partId } = existing('Part', line.partId, call)
  const unitCost = unitCostOf(records, { partId, ...changes })
  const use = { taskId, partStoreId, personId, partId, unitCost, ...changes }
  requireOpenOrder(taskId, call)
  const count = countUsed(records, use)
  // `count` is in the part's own measure: 2 pairs are 4 parts. So half a pair can pass where half
  // a part cannot.
  requireCountable({ partId, quantity: count }, call)
  requireStock(records, use, count)
  const usage = create('TaskPartUsage', use, call)
  takeFromStock(records, usage, count)
  return answer('TaskPartUsage', charged(usage, records), call)
}

const changeUse = (call: Call) => {
  const { records } = call.fleet
  const usage = existing('TaskPartUsage', call.place.id, call)
  requireOpenOrder(usage.taskId, call)
  // Compares rows by identity, so `usage` must be the stored row and not a copy. Without this
  // check, parts that were put back could be put back again.
  if (!usedParts(records).includes(usage)) throw new Refusal(400, 'These parts are back in stock already.')
  const { changes } = sentUse(call)
  const count = countUsed(records, { ...usage, ...changes })
  requireCountable({ partId: usage.partId, quantity: count }, call)
  // Has to be worked out before `update` overwrites the former quantity. From 4 used parts to 5 it
  // is 1, and down to 0 it is -4, which puts all of them back and needs no check of the stock.
  const difference = count - countUsed(records, usage)
  if (difference > 0) requireStock(records, usage, difference)
  const { measureId, unitCost } = usage
  // The former measure and cost are read before this call, because it changes the `usage` row that
  // is compared with them below.
  update('TaskPartUsage', usage.taskPartUsageId, changes, call)
  // What has been used keeps its price, whatever the part costs by now.
  usage.unitCost = usage.measureId === measureId ? unitCost : unitCostOf(records, usage)
  takeFromStock(records, usage, difference)
  // A count of 0 closes the use: further changes no longer find it among the used parts.
  if (!count) usage.dispositionId = dispositionId(records, 'TaskPartUsage', 'Removed')
  return answer('TaskPartUsage', charged(usage, records), call)
}

/** Batteries are the maker's to replace. */
const partWarranty = (call: Call) => {
  const { description } = existing('Part', parameter(call, 'partId'), call)
  // Goes by the beginning of the description, capital letter included. For other parts the message
  // is empty.
  const isCovered = String(description).startsWith('Battery')
  return { message: isCovered ? `${description} is under warranty.\nPlease keep the old part for the claim.` : '' }
}

/** All that has moved stock: the work on tasks, what people correct, and what was bought. */
export const stockMovements: Feature = {
  kinds: [
    kind('InventoryTransactionHeader', 'inventory', 'inventoryTransactionHeaders', {
      entityId: 37,
      figures: headers,
      dispositions: { Pending: 'Open', Completed: 'Closed' },
      references: referTo(
        'TaskPartUsage',
        'PurchaseReceipt',
        'PurchaseReturn',
        'PartStore',
        'Person',
        'Disposition',
        'InventoryTransactionType',
        'InventoryTransactionReason',
      ),
    }),
    kind('InventoryTransactionDetail', 'inventory', 'inventoryTransactionDetails', {
      figures: details,
      references: referTo('InventoryTransactionHeader', 'Part'),
      may: { update: workshop },
      fields: { quantity: number('Quantity'), detailDate: instant('Date'), notes: notes('Notes') },
    }),
  ],
  actions: {
    'GET inventory/inventorytransactiondetails/:id/edit': editDetail,
    'POST maintenance/taskpartusages/createwithinventorytransaction': usePart,
    'PUT maintenance/taskpartusages/:id/updatewithinventorytransaction': changeUse,
    'GET warranties/warrantyclaims/checkpartwarrantynotifications': partWarranty,
  },
}
