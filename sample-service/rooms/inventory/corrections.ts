/*
 * Corrects stock counts and moves parts between storerooms, and describes the forms and cards for
 * both. An adjustment finds the storeroom through its movement header and then overwrites the
 * stock there. A transfer checks its lines, writes one header, and then for each line a detail
 * record and two changes of stock. Both run their checks before the first create, so a request
 * that fails them leaves records and stock as they were. Creating or updating a header by itself
 * goes straight to the shared editing functions.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, instant, kind, lookUp, notes, number, referTo, yesNo } from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { requireStock, stockKeepers, stockOf, takeFromStock } from './storerooms.ts'

/** By their ids, from 1. */
const types = ['Adjustment', 'Transfer', 'Issue', 'Receipt', 'Return']

/** By their ids, from 1. Counts go by the last one. */
const reasons = [
  'Damaged',
  'Lost',
  'Found',
  'Expired',
  'Returned Unused',
  'Wrong Bin',
  'Wrong Part Delivered',
  'Given Away',
  'Shop Supplies',
  'Tested',
  'Scrapped',
  'Stolen',
  'General Transfer',
  'Physical Inventory',
]

/**
 * The test is turned round so that what is not a number is refused too: "abc" gives NaN, and NaN >
 * 0 is false. Null counts as 0 and is refused as well.
 */
const requirePositive = (quantity: unknown) => {
  if (!(Number(quantity) > 0)) throw new Refusal(400, { quantity: ['Quantity is required.'] })
}

/**
 * Checks a quantity against the part that it counts. The part is looked up first, even for a null
 * quantity, and its description goes into the messages. Zero passes here, so a transfer, which has
 * to move something, calls requirePositive before this.
 */
export const requireCountable = ({ partId, quantity }: Row, call: Call) => {
  const { description, canHaveFractionalQuantities } = existing('Part', partId, call)
  // Null passes as no count given. A quantity that is left out is undefined instead, becomes NaN,
  // and is refused by the next check.
  if (quantity === null) return
  if (!(Number(quantity) >= 0)) throw new Refusal(400, { quantity: [`There can't be ${quantity} of ${description}.`] })
  // For a part in whole numbers, 2.5 falls through to the refusal, while 4 and the text "4" pass,
  // because Number is applied before isInteger.
  if (canHaveFractionalQuantities || Number.isInteger(Number(quantity))) return
  throw new Refusal(400, { quantity: [`${description} is counted in whole numbers.`] })
}

/** The line says how many there are from now on. */
const adjust = (call: Call) => {
  const line = asRecord(call.body)
  // The storeroom comes from the header, so a partStoreId in the line has no say in which stock
  // changes.
  const { partStoreId } = existing('StockCorrection', line.inventoryTransactionHeaderId, call)
  const stock = stockOf(call.fleet.records, { partStoreId, partId: line.partId })
  // An adjustment changes a stock record that exists already; it does not start one.
  if (!stock) throw new Refusal(400, 'This storeroom does not keep the part.')
  requireCountable(line, call)
  const stored = create('StockCorrectionLine', line, call)
  // Replaces the number instead of adding to it: with 10 in stock, a line of 7 leaves 7. It comes
  // after create, so if create throws, the stock keeps its old number.
  stock.quantity = stored.quantity
  return answer('StockCorrectionLine', stored, call)
}

const transfer = (call: Call) => {
  const { records } = call.fleet
  // The lines and the name of the reason are taken out here, because what remains in sent is
  // spread into the header.
  const { inventoryTransactionDetailModels, inventoryTransactionReasonName, ...sent } = asRecord(call.body)
  const { transferFromPartStoreId: partStoreId, transferToPartStoreId } = sent
  if (partStoreId === transferToPartStoreId) throw new Refusal(400, 'The part is in this storeroom already.')
  const from = existing('PartStore', partStoreId, call)
  const to = existing('PartStore', transferToPartStoreId, call)
  const lines = asRecords(inventoryTransactionDetailModels)
  // The lines have a loop of their own for the checks. In a single loop, a refusal at the third
  // line would come after the first two had moved.
  for (const line of lines) {
    requirePositive(line.quantity)
    requireCountable(line, call)
    // partStoreId stands after the spread, so the source storeroom wins over one that the line may
    // carry.
    requireStock(records, { ...line, partStoreId }, Number(line.quantity))
  }

  // A name that matches no reason gives undefined, and spreading that below adds no fields.
  const reason = records
    .all('InventoryTransactionReason')
    .find((one) => one.inventoryTransactionReasonName === inventoryTransactionReasonName)
  // Transfer is at index 1, so its type id is 2. The header spreads chosen after sent, which
  // replaces a type that the caller sent.
  const chosen = { inventoryTransactionTypeId: types.indexOf('Transfer') + 1, ...reason }
  const header = create('StockCorrection', { ...sent, ...chosen, partStoreId }, call)
  for (const line of lines) {
    // Lines take the key and the date of their header, in place of those they may have brought.
    const { inventoryTransactionHeaderId, transactionDate: detailDate } = header
    create('StockCorrectionLine', { ...line, inventoryTransactionHeaderId, detailDate }, call)
    takeFromStock(records, { ...line, partStoreId: from.partStoreId }, Number(line.quantity))
    // Taking a negative amount is how parts come in: for a line of 3, the source gives 3 and the
    // target gives -3.
    takeFromStock(records, { ...line, partStoreId: to.partStoreId }, -Number(line.quantity))
  }
  return answer('StockCorrection', header, call)
}

const storeroom = (title: string) => lookUp(title, 'PartStore', { required: true })
/**
 * These small groups are spread into the transfer forms, which differ in what they ask:
 * PartTransferPart has no part, PartTransferPartStore no source. Inside transfer, from and to are
 * the storeroom records instead.
 */
const from = { transferFromPartStoreId: storeroom('From Storeroom') }
const to = { transferToPartStoreId: storeroom('To Storeroom') }
const part = { partId: lookUp('Part', 'Part', { required: true }) }
const amount = { quantity: number('Quantity', { required: true, control: { min: 0 } }), notes: notes('Notes') }

/**
 * Shared by the forms for adding and updating stock. The quantity is optional here, unlike in the
 * transfer forms.
 */
const change = {
  isTracked: yesNo('Track Quantity'),
  quantity: number('Quantity', { control: { min: 0 } }),
  inventoryTransactionReasonId: lookUp('Reason', 'InventoryTransactionReason', { required: true }),
  glAccountId: lookUp('GL Account', 'GlAccount', { within: 'organizationalUnitId' }),
}

/** What people correct on the shelves, and carry from one storeroom to another. */
export const corrections: Feature = {
  kinds: [
    kind('InventoryTransactionType', 'inventory', 'inventoryTransactionTypes', {
      shownBy: ['inventoryTransactionTypeName'],
    }),
    kind('InventoryTransactionReason', 'inventory', 'inventoryTransactionReasons', {
      shownBy: ['inventoryTransactionReasonName'],
    }),
    // Movements are listed together with those that follow from the work on tasks.
    kind('StockCorrection', 'inventory', 'stockCorrections', {
      key: 'inventoryTransactionHeaderId',
      may: { create: stockKeepers, update: stockKeepers },
      references: referTo('PurchaseOrder', 'Person'),
      fields: {
        inventoryTransactionTypeId: lookUp('Type', 'InventoryTransactionType', { required: true }),
        inventoryTransactionReasonId: lookUp('Reason', 'InventoryTransactionReason', { required: true }),
        transactionDate: instant('Date', { required: true }),
        dispositionId: disposition(),
        partStoreId: lookUp('Storeroom', 'PartStore', { required: true }),
        transferToPartStoreId: lookUp('To Storeroom', 'PartStore'),
        notes: notes('Notes'),
      },
    }),
    kind('StockCorrectionLine', 'inventory', 'stockCorrectionLines', {
      key: 'inventoryTransactionDetailId',
      may: { create: stockKeepers },
      fields: {
        inventoryTransactionHeaderId: lookUp('Movement', 'StockCorrection', { required: true }),
        partId: lookUp('Part', 'Part', { required: true }),
        quantity: number('Quantity'),
        glAccountId: lookUp('GL Account', 'GlAccount'),
        detailDate: instant('Date', { required: true }),
        notes: notes('Notes'),
      },
    }),
    // Nothing is kept of these: they are forms.
    kind('PartInventoryAdd', 'inventory', 'partInventoryAdds', {
      fields: { partStoreId: storeroom('Storeroom'), ...change },
    }),
    kind('PartInventoryUpdate', 'inventory', 'partInventoryUpdates', { fields: change }),
    kind('PartTransfer', 'inventory', 'partTransfers', { fields: { ...part, ...from, ...to, ...amount } }),
    kind('PartTransferPart', 'inventory', 'partTransferParts', { fields: { ...from, ...to, ...amount } }),
    kind('PartTransferPartStore', 'inventory', 'partTransferPartStores', { fields: { ...part, ...to, ...amount } }),
  ],
  cards: [
    plainCard('part-transfer', 'Part Transfer', 'PartTransfer', {
      for: [...stockKeepers, 'administrator'],
      section: 'operations',
      icon: 'parts',
    }),
    plainCard('part-adjustment', 'Part Adjustment', 'PartAdjustment', {
      for: [...stockKeepers, 'administrator'],
      view: () => ({
        name: 'PartAdjustment',
        title: 'Part Adjustment',
        type: 'DETAIL',
        schema: 'part-inventory',
        data: { service: 'inventory', resource: 'partinventories' },
      }),
    }),
  ],
  actions: {
    'POST inventory/inventorytransactionheaders/create': (call) =>
      answer('StockCorrection', create('StockCorrection', call.body, call), call),
    'PUT inventory/inventorytransactionheaders/:id/update': (call) =>
      answer('StockCorrection', update('StockCorrection', call.place.id, call.body, call), call),
    'POST inventory/inventorytransactionheaders/createtransfer': transfer,
    'POST inventory/inventorytransactiondetails/createadjustmentdetail': adjust,
  },
  // Types have to be added in the order of their array, with none before them, as transfer takes a
  // position plus 1 for the id.
  fill({ add }) {
    types.forEach((inventoryTransactionTypeName) => add('InventoryTransactionType', { inventoryTransactionTypeName }))
    reasons.forEach((inventoryTransactionReasonName) =>
      add('InventoryTransactionReason', { inventoryTransactionReasonName }),
    )
  },
}
