/*
 * Keeps the stock: a row for a storeroom and a part, whose quantity is a number, or null where the
 * part is not counted. A use is turned into the part's own measure by `countUsed`, then
 * `requireStock` refuses it if there is too little, and `takeFromStock` writes what is left. That
 * order matters, because `takeFromStock` checks nothing itself. The calls that create or update a
 * stock set no quantity but 0 or null, so that other numbers come from the first filling and from
 * movements.
 */
import { type Call, asRecord } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  kind,
  lookUp,
  number,
  price,
  referTo,
  type Role,
  text,
  workshop,
  yesNo,
} from '../../definitions/kind.ts'
import { type Related, relatedBlock } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { glBlock } from '../accounting/glSpecs.ts'
import { factorTo } from '../reference/measures.ts'

/** Who answers for what is on the shelves. */
export const stockKeepers: Role[] = ['clerk', 'manager']

/** Every site has these. */
const storerooms = ['Parts Room', 'Service Truck', 'Tire Shed']

/** How many of a part are in each of them, by the beginning of its name. Of all others the first one has plenty. */
const scarce: Record<string, number[]> = { 'Tire, Light': [5, 1, 0], Battery: [4], Diesel: [] }

/** Prices rise: what came first was the cheapest. */
const costsOf = (listPrice: unknown) => ({
  averageCost: inCents(Number(listPrice) * 0.95),
  lifoCost: Number(listPrice),
  fifoCost: inCents(Number(listPrice) * 0.9),
})

/** Puts a part on the shelves. */
export const stockPart = (records: Records, stock: Row) =>
  records.add('PartInventory', {
    isStocked: true,
    hasMonthlyRestockLimits: false,
    dispositionId: dispositionId(records, 'PartInventory', 'Active'),
    ...costsOf(records.find('Part', stock.partId)?.listPrice),
    ...stock,
  })

/**
 * Needs the sites and parts to be there already. An ordinary part gets 40 in the Parts Room and 6
 * in the Service Truck of each site, and no row in the Tire Shed.
 */
const fill = (records: Records) => {
  const { all, add } = records
  for (const { siteId } of all('Site')) {
    const stores = storerooms.map((name) => add('PartStore', { name, siteId }))
    for (const { partId, description } of all('Part')) {
      // The first beginning that fits decides. Without a match, the empty list at the end leaves
      // `quantities` undefined instead of failing.
      const [, quantities] = Object.entries(scarce).find(([name]) => String(description).startsWith(name)) ?? []
      // `??` keeps an empty list, so parts whose description begins with Diesel are stocked
      // nowhere, while parts without an entry get the usual numbers.
      const stocked = quantities ?? [40, 6]
      // The place in the list picks the storeroom, so a list may not be longer than `storerooms`.
      // A 0 still makes a row, a missing place makes none.
      stocked.forEach((quantity, index) =>
        stockPart(records, { partStoreId: stores[index].partStoreId, partId, quantity }),
      )
    }
  }
}

/** Fractions of a gallon add up to whole ones, without some billionths left over. */
export const exactCount = (count: number) => Math.round(count * 1e6) / 1e6

/** How many of the part's own measure have been used: so its stock is counted. */
export const countUsed = (records: Records, { partId, measureId, quantity }: Row) =>
  exactCount(Number(quantity) * factorTo(records, records.find('Part', partId)?.measureId, measureId))

/**
 * Gives the first row for the pair, or undefined where the storeroom has not kept the part so far.
 */
export const stockOf = ({ all }: Records, { partStoreId, partId }: Row) =>
  all('PartInventory').find((one) => one.partStoreId === partStoreId && one.partId === partId)

/** Where nobody counts a part, there is always enough. */
export const requireStock = (records: Records, use: Row, count: number) => {
  // A part without a row counts as 0 and not as null, which would let any amount through.
  const { quantity } = stockOf(records, use) ?? { quantity: 0 }
  // Taking exactly what is left is allowed. `count` has to be in the part's own measure already,
  // as `countUsed` returns it.
  if (quantity === null || count <= Number(quantity)) return
  throw new Refusal(400, `${records.find('PartStore', use.partStoreId)?.name} only has ${quantity} in stock.`)
}

/** A count below zero puts parts back. */
export const takeFromStock = (records: Records, use: Row, count: number) => {
  const { partStoreId, partId } = use
  // Parts can come to a storeroom that has not kept them: a row with 0 is made first, and a count
  // of -4 then brings it to 4. Its costs follow the list price, so 100 gives an average of 95.
  const stock = stockOf(records, use) ?? stockPart(records, { partStoreId, partId, quantity: 0 })
  // Null stays null, since a subtraction would turn it into a count. Rounding makes 0.3 less 0.1
  // come to 0.2 and not 0.19999999999999998.
  if (stock.quantity !== null) stock.quantity = exactCount(Number(stock.quantity) - count)
}

/** What there is of it arrives with a movement. */
const createStock = (call: Call) => {
  const sent = asRecord(call.body)
  // A second row for the same pair would be out of reach for `stockOf`, which stops at the first.
  if (stockOf(call.fleet.records, sent)) throw new Refusal(400, 'This storeroom keeps the part already.')
  // A sent quantity of 12 is stored as 0. Only null is kept, for a part that nobody counts.
  return answer(
    'PartInventory',
    create('PartInventory', { ...sent, quantity: sent.quantity === null ? null : 0 }, call),
    call,
  )
}

/** Quantities change by movements alone, and so does the storeroom that has them. */
const updateStock = (call: Call) => {
  const sent = asRecord(call.body)
  const stored = existing('PartInventory', call.place.id, call)
  // A form may send both ids back unchanged, so only a different value counts as a move.
  const isMoved = ['partId', 'partStoreId'].some((key) => key in sent && sent[key] !== stored[key])
  if (isMoved) throw new Refusal(400, 'Please transfer the parts instead.')
  // Goes for null as well: a stock cannot be switched between counted and uncounted this way.
  delete sent.quantity
  return answer('PartInventory', update('PartInventory', call.place.id, sent, call), call)
}

/**
 * Shared by the three costs. The minimum stands in both `control` and `rules`, so a change has to
 * reach both.
 */
const cost = { column: true, initially: () => 0, control: { min: 0 }, rules: { NumericMinimum: 0 } }
/**
 * For the part and the storeroom, the two fields by which `stockOf` finds a row.
 */
const settled = { required: true, column: true }

/** Stands below a part or a storeroom, and carries parts to another one. */
export const transferBlock = {
  name: 'PartTransfer',
  title: 'Part Transfer',
  visible: { permissions: ['PartInventoryObjects-Update'] },
}

/** The form of a stored record has no way to change its quantity. */
const adjustment: Related = {
  title: 'Part Adjustment',
  lists: 'PartInventory',
  by: 'partInventoryId',
  rows: [['partStore.name'], ['Quantity: quantity']],
  orderBy: 'partInventoryId',
  opens: 'part-adjustment',
  canAdd: false,
}

/** Where parts are kept, and how many there are. */
export const partStock: Feature = {
  kinds: [
    kind('PartStore', 'inventory', 'partStores', {
      entityId: 54,
      title: 'Storeroom',
      shownBy: ['name'],
      offeredBy: ['name', 'site.name'],
      may: { create: stockKeepers, update: stockKeepers },
      fields: {
        name: text('Name', { required: true, column: true }),
        siteId: lookUp('Site', 'Site', { required: true, column: true }),
      },
    }),
    kind('PartInventory', 'inventory', 'partInventories', {
      entityId: 59,
      title: 'Part in Storeroom',
      shownBy: ['part.manufacturerIdentifier', 'partStore.name'],
      columns: { 'partStore.site.name': text('Site') },
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      isNeverTemplated: true,
      customFields: { 'Bin Color': 'Plain Text', 'Case Size': 'Numeric', 'Next Inspection': 'Date and/or Time' },
      may: { create: stockKeepers, update: stockKeepers },
      fields: {
        partId: lookUp('Part', 'Part', { ...settled, opens: 'part-details' }),
        partStoreId: lookUp('Storeroom', 'PartStore', { ...settled, opens: 'part-store-details' }),
        quantity: number('Quantity', { column: true, initially: () => 0, control: { readonly: true } }),
        isStocked: yesNo('Stocked', { initially: () => true }),
        dispositionId: disposition(),
        averageCost: price('Average Cost', cost),
        lifoCost: price('LIFO Cost', cost),
        fifoCost: price('FIFO Cost', cost),
        hasMonthlyRestockLimits: yesNo('Monthly Stocking Levels'),
      },
    }),
    kind('PartRestockLevel', 'inventory', 'partRestockLevels', {
      references: referTo('PartInventory'),
      may: { create: stockKeepers, update: stockKeepers },
    }),
  ],
  cards: [
    listCard({
      name: 'part-stores-list',
      title: 'Storerooms',
      for: workshop,
      icon: 'parts',
      lists: 'PartStore',
      rows: [['name'], ['site.name']],
      orderBy: 'partStoreId',
    }),
    detailsCard({
      for: workshop,
      shows: 'PartStore',
      title: 'Storeroom',
      first: [{ name: 'PartInventory', title: 'Parts on Hand' }],
      blocks: [
        transferBlock,
        { name: 'PartInventoryForStockingLevels', title: 'Stocking Levels' },
        { name: 'PartStoreLocations', title: 'Storeroom Locations' },
      ],
      commands: [{ name: 'AddPartToPartstore' }],
    }),
    listCard({
      name: 'part-inventory-list',
      title: 'Part Inventory',
      for: workshop,
      icon: 'parts',
      lists: 'PartInventory',
      rows: [
        ['part.manufacturerIdentifier'],
        ['part.description'],
        ['partStore.name', 'partStore.site.name', 'Quantity: quantity'],
      ],
      orderBy: 'part.manufacturerIdentifier',
    }),
    detailsCard({
      for: workshop,
      shows: 'PartInventory',
      title: 'Part in Storeroom',
      blocks: [
        relatedBlock(adjustment, 'PartInventoryObjects-Update'),
        { name: 'PartCostBreakdown', title: 'Cost Breakdown' },
        { name: 'InventoryLocations', title: 'Locations' },
        glBlock,
      ],
      more: {
        specificationsView: { name: 'PartInventorySpecifications', customSave: { processSave: 'processSave' } },
        refreshes: ['Part'],
      },
    }),
  ],
  actions: {
    'POST inventory/partinventories/create': createStock,
    'PUT inventory/partinventories/:id/update': updateStock,
  },
  fill,
}
