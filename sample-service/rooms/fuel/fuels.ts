/*
 * Adds the fuels as parts, puts the own ones in stock at the pumps, and sets up the vendor whose
 * stations sell fuel on the road. The stations come after the parts because they look up what they
 * sell by its description. Last, each owned asset is given the part type of its fuel, by which the
 * first usages later find a matching part.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { ownedAssets } from '../assets/models.ts'
import { partTypeId } from '../inventory/parts.ts'
import { stockPart } from '../inventory/storerooms.ts'
import { measureId } from '../reference/measures.ts'

/** What the fleet has pumps for: what one costs, and how many there are at each site with pumps. */
const pumped = [
  {
    name: 'Diesel, In House',
    number: 'D-10',
    type: 'Diesel',
    measure: 'Gallon',
    price: 3.42,
    quantities: [8000, 2500],
  },
  { name: 'Gasoline, In House', number: 'G-10', type: 'Gasoline', measure: 'Gallon', price: 3.1, quantities: [4000] },
  {
    name: 'Exhaust Fluid',
    number: 'EF-10',
    type: 'Fluid',
    measure: 'Liter',
    price: 0.95,
    quantities: [1200, 400],
  },
] as const
/**
 * These have no quantities, as they are never put in stock here.
 */
const bought = [
  { name: 'Unleaded Gasoline', number: 'G-87', type: 'Gasoline', measure: 'Gallon', price: 3.55 },
] as const

/** Who sells fuel along the roads. Nobody has told the last station that the fleet's own diesel is not for sale. */
const vendor = 'Tollgate Fuel'
/**
 * Station names with the descriptions of the parts they sell. 'Diesel' and 'Engine Oil' are not
 * added here, so they have to be among the parts already.
 */
const offers: Record<string, string[]> = {
  'Tollgate Harbor': ['Diesel', 'Unleaded Gasoline', 'Engine Oil', 'Exhaust Fluid'],
  'Tollgate Highway 61': ['Diesel', 'Unleaded Gasoline', 'Engine Oil', 'Diesel, In House'],
}

/**
 * Types that are not listed run on diesel, as a 'Dump Truck' does.
 */
const onGasoline = ['Pickup', 'Van', 'Mower']

/**
 * Part type, measure, manufacturer and disposition are looked up by name and have to exist before.
 * The returned id is needed for those fluids that go into stock.
 */
const addFluid = (records: Records, { name, number, type, measure, price }: (typeof pumped | typeof bought)[number]) =>
  records.add('Part', {
    manufacturerIdentifier: number,
    description: name,
    manufacturerId: records.all('Manufacturer').find((one) => one.name === 'Northmoor Oils')?.manufacturerId,
    partTypeId: partTypeId(records, type),
    measureId: measureId(records, measure),
    listPrice: price,
    canHaveFractionalQuantities: true,
    dispositionId: dispositionId(records, 'Part', 'Active'),
  }).partId

const fill = (records: Records) => {
  const { add, all, find } = records
  const sites = all('Site')
  // Both stores have the same name and differ only in their site. Their order matters, because
  // `quantities` refers to them by position.
  const islands = sites.slice(0, 2).map(({ siteId }) => add('PartStore', { name: 'Fuel Island', siteId }).partStoreId)
  for (const fluid of pumped) {
    const partId = addFluid(records, fluid)
    // Diesel puts 8000 on the first island and 2500 on the second; gasoline has one quantity, so
    // the second island gets none.
    fluid.quantities.forEach((quantity, index) => stockPart(records, { partStoreId: islands[index], partId, quantity }))
  }
  for (const fluid of bought) addFluid(records, fluid)

  const { vendorId } = add('Vendor', { name: vendor, vendorName: vendor })
  for (const [name, sold] of Object.entries(offers)) {
    const state = dispositionId(records, 'VendorStore', 'Active')
    const { vendorStoreId } = add('VendorStore', { name, vendorId, dispositionId: state })
    const served = dispositionId(records, 'VendorStoreSite', 'Active')
    // Each station serves every site.
    for (const { siteId } of sites) add('VendorStoreSite', { vendorStoreId, siteId, dispositionId: served })
    for (const description of sold) {
      const part = all('Part').find((one) => one.description === description)
      add('VendorStorePart', { vendorStoreId, partId: part?.partId })
    }
  }

  for (const { assetId, type } of ownedAssets) {
    const fuel = partTypeId(records, onGasoline.includes(type) ? 'Gasoline' : 'Diesel')
    // Written onto the found record itself. An asset that is not found only fills an object that
    // is thrown away.
    Object.assign(find('Asset', assetId) ?? {}, { partTypeId: fuel })
  }
}

/** What runs in the fleet's vehicles, where it is pumped, and who sells it on the road. */
export const fuels: Feature = {
  kinds: [kind('VendorStorePart', 'procurement', 'vendorStoreParts', { references: referTo('VendorStore', 'Part') })],
  fill,
}
