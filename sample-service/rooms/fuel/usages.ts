/*
 * Keeps usages of fuel and other fluids in step with the stock they come from. A usage is spread
 * over three records: its own, a `StockCorrection` as header and one `StockCorrectionLine`, tied
 * together by `inventoryTransactionHeaderId`. Creating and updating go through `sentUsage`, which
 * splits the body into these three, and stock is taken for the new state only once the usage
 * itself has been accepted. Part, quantity and cost stand on the line alone, so the lists of
 * usages are worked out from there.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { toUtc } from '../../conditions.ts'
import { plainCard } from '../../definitions/card.ts'
import { expandsFor, schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  everyone,
  instant,
  kind,
  kindNamed,
  lookUp,
  money,
  notes,
  number,
  referTo,
  type Role,
  type Sources,
  text,
  yesNo,
} from '../../definitions/kind.ts'
import { rowLines } from '../../definitions/related.ts'
import { answer, create, existing, remove, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { member, type Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { requireCountable } from '../inventory/corrections.ts'
import { requireStock, stockOf, takeFromStock } from '../inventory/storerooms.ts'

/** Who enters a day's usages in the office. */
export const office: Role[] = ['clerk', 'manager', 'administrator']

/** What left the stock with a usage, or was bought for it. It has a single line. */
interface Movement {
  /**
   * Its `partStoreId` tells whether stock is involved: where it is empty, nothing is checked,
   * taken or put back.
   */
  header: Row
  line: Row
}

/**
 * `updateUsage` writes into the header and line it gets from here, so these have to be the stored
 * records and not copies. A usage without a movement gets empty objects, for which `take` does
 * nothing.
 */
const movementOf = ({ all, find }: Sources, { inventoryTransactionHeaderId: id }: Row): Movement => ({
  header: find('StockCorrection', id) ?? {},
  line: all('StockCorrectionLine').find((one) => one.inventoryTransactionHeaderId === id) ?? {},
})

/**
 * One item for each usage, worked out on reading and not stored. As a movement has a single line,
 * the usage's id can serve as the item's id too.
 */
const items = (records: Sources) =>
  records.all('FluidUsage').map((usage) => {
    const { fluidUsageId, assetId, isFueling } = usage
    const { partId, quantity, totalCost, detailDate } = movementOf(records, usage).line
    const own = { fluidUsageItemId: fluidUsageId, fluidUsageId, assetId, isFueling }
    return { ...own, partId, quantity, totalCost, detailDate }
  })

/** What the fleet's own stock has cost, by its way of pricing. */
const priced = (records: Records, { partStoreId }: Row, { partId, quantity }: Row) => {
  const method = records.all('Setting').find(({ key }) => key === 'Vantrel.Inventory.PartPricingMethod')?.value
  // The setting's value in small letters, followed by "Cost", names the field to read: "FIFO"
  // leads to `fifoCost`. A further way of pricing needs a field named like that in the stock
  // record.
  const cost = stockOf(records, { partStoreId, partId })?.[`${String(method).toLowerCase()}Cost`]
  return inCents(Number(cost) * Number(quantity))
}

const required = (fields: Record<string, unknown>) => {
  // Ids and quantities alike have to be above 0, so null, an absent field, 0 and text that is no
  // number all count as missing. They are gathered first, so that one refusal names them all by
  // their titles.
  const missing = Object.keys(fields).filter((title) => !(Number(fields[title]) > 0))
  if (!missing.length) return
  throw new Refusal(400, Object.fromEntries(missing.map((title) => [title, [`${title} is required.`]])))
}

/** A usage as it is sent: together with what it takes out of a storeroom, or what a vendor asks for it. */
const sentUsage = (call: Call) => {
  const sent = asRecord(call.body)
  // Only the first line is read. Without one, the empty object makes `required` refuse the part
  // and the quantity.
  const [line = {}] = asRecords(member(sent, 'inventoryTransactionDetailModels'))
  const { assetId, isFueling, inHouse, vendorStoreId, invoiceNumber, personId, partStoreId, notes } = sent
  const { partId, quantity, totalCost } = line
  // A storeroom sets the price itself, so a total cost is asked for only with a vendor store.
  const source = inHouse ? { Storeroom: partStoreId } : { 'Vendor Store': vendorStoreId, 'Total Cost': totalCost }
  required({ Asset: assetId, Part: partId, Quantity: quantity, ...source })
  requireCountable({ partId, quantity }, call)

  // Header and line get the same instant. `rollUp` sorts by the line's, so the two must not drift
  // apart.
  const date = toUtc(sent.transactionDate)
  const { dispositionId, inventoryTransactionTypeId = null, inventoryTransactionReasonId = null } = sent
  const kinds = { dispositionId, inventoryTransactionTypeId, inventoryTransactionReasonId }
  return {
    usage: { assetId, isFueling, inHouse, vendorStoreId, invoiceNumber, personId },
    header: { ...kinds, transactionDate: date, partStoreId, personId, notes },
    line: { partId, quantity: Number(quantity), totalCost, detailDate: date, notes },
  }
}

/**
 * Has to come before `take`, which is called without a check of its own here.
 */
const requireAvailable = (records: Records, { header: { partStoreId }, line: { partId, quantity } }: Movement) => {
  if (partStoreId) requireStock(records, { partStoreId, partId }, Number(quantity))
}

/** With the factor -1 it puts back what a usage has taken. */
const take = (records: Records, { header: { partStoreId }, line: { partId, quantity } }: Movement, factor = 1) => {
  if (partStoreId) takeFromStock(records, { partStoreId, partId }, factor * Number(quantity))
}

/**
 * For stock from a storeroom, whatever cost was sent is replaced by the stock's own price. A
 * vendor's cost stays as sent.
 */
const withCost = (records: Records, { header, line }: Movement) =>
  header.partStoreId ? { ...line, totalCost: priced(records, header, line) } : line

export const createUsage = (call: Call) => {
  const { records } = call.fleet
  const { usage, ...movement } = sentUsage(call)
  requireAvailable(records, movement)
  // `create` can still refuse the usage, so it comes before the stock is touched: a refusal leaves
  // no trace there.
  const stored = create('FluidUsage', usage, call)
  take(records, movement)
  // The header goes first, because its new id is what the line and the usage are tied to.
  const { inventoryTransactionHeaderId } = records.add('StockCorrection', movement.header)
  records.add('StockCorrectionLine', { ...withCost(records, movement), inventoryTransactionHeaderId })
  // Without the id on the stored usage, `movementOf` would not find what to put back later.
  return answer('FluidUsage', Object.assign(stored, { inventoryTransactionHeaderId }), call)
}

const updateUsage = (call: Call) => {
  const { records } = call.fleet
  // One of the two routes has no id in its path, so the body has to name the usage.
  const id = call.place.id ?? asRecord(call.body).fluidUsageId
  const stored = existing('FluidUsage', id, call)
  const before = movementOf(records, stored)
  // A body that is refused here needs no undoing, as the stock has not been moved yet.
  const { usage, ...movement } = sentUsage(call)
  // The old quantity goes back before the check, so that it counts as available. With 2450 left
  // after a usage of 50, a change to 2500 passes in the same storeroom.
  take(records, before, -1)
  try {
    requireAvailable(records, movement)
    update('FluidUsage', id, usage, call)
  } catch (refusal) {
    // Takes the old quantity out again, so that a refused change leaves the stock as it was. This
    // works because `before` has not been overwritten yet.
    take(records, before)
    throw refusal
  }
  take(records, movement)
  // Header and line are overwritten in place and keep their ids, so the usage still points to
  // them. Done any earlier, `before` would no longer hold the quantity to put back.
  Object.assign(before.line, withCost(records, movement))
  Object.assign(before.header, movement.header)
  return answer('FluidUsage', stored, call)
}

const removeUsage = (call: Call) => {
  const { records } = call.fleet
  // Looked up while the usage still exists, since its header id is the way to the movement.
  const movement = movementOf(records, existing('FluidUsage', call.place.id, call))
  // Throws for a caller who may not delete, and so has to run before the stock is given back.
  const removed = remove('FluidUsage', call.place.id, call)
  take(records, movement, -1)
  records.remove('StockCorrection', movement.header.inventoryTransactionHeaderId)
  records.remove('StockCorrectionLine', movement.line.inventoryTransactionDetailId)
  return removed
}

/** The newest first: people come to see what they have just filled up. */
const rollUp = (call: Call) => {
  // Anything but "true", even a missing parameter, asks for the other fluids.
  const isFueling = call.url.searchParams.get('isFueling') === 'true'
  const usages = call.fleet.records.all('FluidUsageItem')
  // The id in the path is text, so the asset's id is turned into text as well. `filter` makes a
  // new array, which the sort below can reorder freely.
  const ofAsset = usages.filter((one) => one.isFueling === isFueling && String(one.assetId) === call.place.id)
  ofAsset.sort((one, other) => Date.parse(String(other.detailDate)) - Date.parse(String(one.detailDate)))
  return list('FluidUsageItem', call, ofAsset)
}

/**
 * Both cards open the same view, which gets `type` to tell fuel from other fluids. The list
 * further down refers to `fuel-usage-details` by name, so the pattern of these names can't change
 * alone.
 */
const usageCard = (type: 'fuel' | 'fluid', title: string) =>
  plainCard(`${type}-usage-details`, title, 'SingleFluidOrFuelUsage', {
    view: () => ({ name: 'SingleFluidOrFuelUsage', title, type }),
  })

/**
 * Shared by quantity and total cost in the form. The minimum belongs to the control; `required` is
 * what refuses a quantity of 0.
 */
const amount = { column: true, control: { min: 0 } }

/** Each usage of fuel or another fluid, with what it has moved in stock. */
export const usages: Feature = {
  kinds: [
    kind('FluidUsage', 'fluidUsages', 'fluidUsages', {
      entityId: 217,
      shownBy: ['asset.primaryAssetIdentifier'],
      references: referTo('InventoryTransactionHeader'),
      may: { create: everyone, update: everyone, delete: ['clerk', 'manager'] },
      fields: {
        assetId: lookUp('Asset', 'Asset', { required: true }),
        isFueling: yesNo('Fuel'),
        inHouse: yesNo('In House'),
        vendorStoreId: lookUp('Vendor Store', 'VendorStore'),
        invoiceNumber: text('Invoice Number'),
        personId: lookUp('Person', 'Person', { required: true }),
      },
      columns: {
        detailDate: instant('Date'),
        'part.manufacturerIdentifier': text('Part'),
        quantity: number('Quantity'),
        'part.measure.measureName': text('Measure'),
        totalCost: money('Total Cost'),
      },
    }),
    kind('FluidUsageItem', 'fluidUsages', 'fluidUsageItems', {
      title: 'Fuel and Fluid Usage',
      entityId: 218,
      figures: items,
      references: referTo('FluidUsage'),
      columns: { 'part.measure.measureName': text('Measure'), 'fluidUsage.vendorStore.name': text('Vendor Store') },
      fields: {
        detailDate: instant('Date', { column: true }),
        assetId: lookUp('Asset', 'Asset', { column: true }),
        partId: lookUp('Part', 'Part', { column: true }),
        quantity: number('Quantity', { column: true }),
        totalCost: money('Total Cost', { column: true }),
      },
    }),
    // Nothing is kept of these: together they are the form of a usage.
    kind('FluidUsageInventoryHeader', 'inventory', 'fluidUsageInventoryHeaders', {
      key: 'inventoryTransactionHeaderId',
      fields: {
        assetId: lookUp('Asset', 'Asset'),
        transactionDate: instant('Date'),
        inHouse: yesNo('In House'),
        partStoreId: lookUp('Storeroom', 'PartStore'),
        vendorStoreId: lookUp('Vendor Store', 'VendorStore'),
      },
    }),
    kind('FluidUsageInventoryDetail', 'inventory', 'fluidUsageInventoryDetails', {
      key: 'inventoryTransactionDetailId',
      fields: {
        partId: lookUp('Part', 'Part'),
        quantity: number('Quantity', amount),
        totalCost: money('Total Cost', amount),
        invoiceNumber: text('Invoice Number'),
        personId: lookUp('Person', 'Person'),
        notes: notes('Notes'),
      },
    }),
  ],
  cards: [
    usageCard('fuel', 'Fuel Usage'),
    usageCard('fluid', 'Fluid Usage'),
    plainCard('fuel-and-meter-spreadsheet', 'Fuel and Meter Spreadsheet', 'FuelAndMeterSpreadsheet', {
      for: office,
      section: 'operations',
      icon: 'fuel_spreadsheet',
    }),
    {
      name: 'fluid-usage-list',
      title: 'Fuel and Fluid Usage',
      for: office,
      section: 'operations',
      icon: 'fuel_items',
      view: (kinds) => {
        const item = kindNamed('FluidUsageItem', kinds)
        // An empty filter lets every item through, the newest first, as in `rollUp`.
        const operation = { filter: { logic: 'and', filters: [] }, orderBy: [{ field: 'detailDate', dir: 'desc' }] }
        // Shows the usage behind a chosen item, found by the item's `fluidUsageId`.
        const usage = { name: 'SingleFluidOrFuelUsage', data: { foreignKeyId: 'fluidUsageId' } }
        return {
          name: 'AnalyticsList',
          title: 'Fuel and Fluid Usage',
          type: 'LIST',
          schema: schemaOf(item, kinds),
          data: {
            service: 'fluidusages',
            resource: 'fluidusageitems',
            operation: { ...operation, expands: expandsFor(item, kinds) },
          },
          details: { view: 'fuel-usage-details', key: 'fluidUsageId' },
          mobile: {
            list: {
              rows: rowLines([
                ['asset.primaryAssetIdentifier', 'detailDate'],
                ['part.description'],
                ['quantity', 'part.measure.measureName', 'totalCost'],
              ]),
            },
          },
          queryable: true,
          showExport: true,
          summary: {
            listFields: ['detailDate', 'asset.primaryAssetIdentifier', 'part.description', 'quantity'],
            container: {
              rows: [
                {
                  row: 'usage',
                  height: 'calc(100vh - 94px)',
                  columns: [{ column: 'usage-1', width: '100%', height: '100%', view: usage }],
                },
              ],
            },
          },
        }
      },
    },
  ],
  actions: {
    'POST fluidusages/fluidusages/createwithinventorytransaction': createUsage,
    'PUT fluidusages/fluidusages/updatewithinventorytransaction': updateUsage,
    'PUT fluidusages/fluidusages/:id/updatewithinventorytransaction': updateUsage,
    'DELETE fluidusages/fluidusages/:id/deletewithinventorytransaction': removeUsage,
    'GET assets/assets/:id/fluidusagerollups': rollUp,
  },
}
