/*
 * Gives the owned vehicles a history of fuel. `createBooking` looks up once what all bookings
 * share and returns `book`, which `fillUsages` calls for chosen meter readings of each vehicle. A
 * booking is a stock correction with one line, and a usage that points to it. Stores, parts,
 * readings and the fuel type of each asset must be filled in before.
 */
import { dispositionId } from '../../dispositions.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { ownedAssets } from '../assets/models.ts'
import { stockOf } from '../inventory/storerooms.ts'

/** Weeks ago. What was pumped then has long left the stock. */
const fillUps = [1, 3, 6]
/**
 * One of `fillUps`: in that week, vehicles whose meter does not count hours were filled up at a
 * station.
 */
const onTheRoad = 3

interface FirstUsage {
  assetId: number
  isFueling: boolean
  inHouse: boolean
  partId: unknown
  quantity: number
  /** It was taken along with this reading of the meter. */
  reading: Row
}

const createBooking = (records: Records) => {
  const { add, all, find } = records
  const completed = dispositionId(records, 'InventoryTransactionHeader', 'Completed')
  const { partStoreId } = all('PartStore').find(({ name }) => name === 'Fuel Island') ?? {}
  const { vendorStoreId } = all('VendorStore').find(({ name }) => name === 'Tollgate Harbor') ?? {}

  // The header comes first because both its line and the usage need its id. Time and person are
  // taken from the reading, so fuel and meter agree on them.
  const book = ({ assetId, isFueling, inHouse, partId, quantity, reading }: FirstUsage) => {
    const { personId, readingTime } = reading
    // Own fuel is priced at what the stock cost, bought fuel at the list price of the part.
    const price = inHouse ? stockOf(records, { partStoreId, partId })?.fifoCost : find('Part', partId)?.listPrice
    const place = { transactionDate: readingTime, partStoreId: inHouse ? partStoreId : null, personId }
    const { inventoryTransactionHeaderId } = add('StockCorrection', { ...place, dispositionId: completed })
    const cost = inCents(quantity * Number(price))
    const line = { partId, quantity, totalCost: cost, detailDate: readingTime }
    add('StockCorrectionLine', { inventoryTransactionHeaderId, ...line })
    // Asset 3 gets 'TG-8003'. An asset is filled up on the road at most once here, so its number
    // is not used twice.
    const vendor = inHouse ? {} : { vendorStoreId, invoiceNumber: `TG-${8000 + assetId}` }
    return add('FluidUsage', { assetId, isFueling, inHouse, personId, inventoryTransactionHeaderId, ...vendor })
  }
  const sold = all('VendorStorePart').filter((one) => one.vendorStoreId === vendorStoreId)
  const kept = all('PartInventory').filter((one) => one.partStoreId === partStoreId)
  return { book, sold, kept }
}

/** Each vehicle has been filled up three times, and somebody has read its meter each time. */
export const fillUsages = (records: Records) => {
  const { all, find } = records
  const { book, sold, kept } = createBooking(records)
  const { partId: exhaustFluid } = all('Part').find(({ description }) => description === 'Exhaust Fluid') ?? {}

  for (const { assetId, meter, type } of ownedAssets) {
    const association = all('MeterAssociation').find((one) => one.assetId === assetId)
    const readings = all('MeterReading').filter((one) => one.meterAssociationId === association?.meterAssociationId)
    // The exhaust fluid has a part type of its own, so it does not pass for the fuel of a vehicle
    // that runs on diesel or gasoline.
    const isFuel = ({ partId }: Row) => find('Part', partId)?.partTypeId === find('Asset', assetId)?.partTypeId
    for (const weeks of fillUps) {
      // Counts from the end, so 1 is the latest reading and 3 the third last. This equals weeks
      // only while readings are weekly and in order of time. With too few readings the fill-up is
      // skipped.
      const reading = readings.at(-weeks)
      if (!reading) continue
      const inHouse = meter === 'Hours' || weeks !== onTheRoad
      const partId = (inHouse ? kept : sold).find(isFuel)?.partId
      // Varied but repeatable, from 12 to 61: asset 1 three weeks ago gives 12 + (7 + 15) % 50 =
      // 34.
      const quantity = 12 + ((assetId * 7 + weeks * 5) % 50)
      reading.fluidUsageId = book({ assetId, isFueling: true, inHouse, partId, quantity, reading }).fluidUsageId
      // Dump trucks also take 20 of exhaust fluid in that week, from the own pumps even if the
      // fuel came from a station. The reading stays linked to the fuel alone.
      if (type !== 'Dump Truck' || weeks !== onTheRoad) continue
      book({ assetId, isFueling: false, inHouse: true, partId: exhaustFluid, quantity: 20, reading })
    }
  }
}
