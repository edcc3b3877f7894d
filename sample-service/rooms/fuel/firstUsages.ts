import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { ownedAssets } from '../assets/models.ts'
import { inCents } from '../inventory/partUsage.ts'
import { stockOf } from '../inventory/storerooms.ts'

/** Weeks ago. What was pumped then has long left the stock. */
const fillUps = [1, 3, 6]

/** Each vehicle has been filled up three times, and somebody has read its meter each time. */
export const fillUsages = (records: Records) => {
  const { add, all, find } = records
  const completed = dispositionId(records, 'InventoryTransactionHeader', 'Completed')
  const { partStoreId } = all('PartStore').find(({ name }) => name === 'Fuel Island') ?? {}
  const { vendorStoreId } = all('VendorStore').find(({ name }) => name === 'Tollgate Harbor') ?? {}
  const sold = all('VendorStorePart').filter((one) => one.vendorStoreId === vendorStoreId)
  const kept = all('PartInventory').filter((one) => one.partStoreId === partStoreId)

  for (const { assetId, meter } of ownedAssets) {
    const association = all('MeterAssociation').find((one) => one.assetId === assetId)
    const readings = all('MeterReading').filter((one) => one.meterAssociationId === association?.meterAssociationId)
    for (const weeks of fillUps) {
      const reading = readings.at(-weeks)
      if (!reading) continue
      const inHouse = meter === 'Hours' || weeks !== 3
      const isFuel = ({ partId }: Record<string, unknown>) =>
        find('Part', partId)?.partTypeId === find('Asset', assetId)?.partTypeId
      const partId = (inHouse ? kept : sold).find(isFuel)?.partId
      const quantity = 12 + ((assetId * 7 + weeks * 5) % 50)
      const price = inHouse ? stockOf(records, { partStoreId, partId })?.fifoCost : find('Part', partId)?.listPrice

      const { personId, readingTime } = reading
      const header = add('StockCorrection', {
        transactionDate: readingTime,
        dispositionId: completed,
        partStoreId: inHouse ? partStoreId : null,
        personId,
      })
      const { inventoryTransactionHeaderId } = header
      add('StockCorrectionLine', {
        inventoryTransactionHeaderId,
        partId,
        quantity,
        totalCost: inCents(quantity * Number(price)),
        detailDate: readingTime,
      })
      const { fluidUsageId } = add('FluidUsage', {
        assetId,
        isFueling: true,
        inHouse,
        vendorStoreId: inHouse ? null : vendorStoreId,
        invoiceNumber: inHouse ? null : `TG-${8000 + assetId}`,
        personId,
        inventoryTransactionHeaderId,
      })
      reading.fluidUsageId = fluidUsageId
    }
  }
}
