/*
 * Tells each field of a spreadsheet row where its choices come from, and what text stands for a
 * choice when the field isn't being edited. Most look-ups are narrowed by other fields of the same
 * row through sameAs, so a choice can become invalid when one of those changes; `emptied` in
 * spreadsheetRow lists what is cleared then.
 */
import { equals } from '../../core/api/query'
import type { InputResource } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { active, lookUp, sameAs } from '../lookUp'

/**
 * Reads the stock of the row's storeroom and offers only what is left there, for the fuel type of
 * the asset. Its value is the id of the part, not of the stock record, so `partId` means the same
 * as with fuelOnTheRoad.
 */
const fuelInStock = lookUp({
  from: ['inventory', 'partinventories'],
  value: 'part.partId',
  label: ['part.manufacturerIdentifier', { text: ' - ' }, 'part.description'],
  lines: [['part.manufacturerIdentifier'], ['part.description'], [{ text: 'QTY: ' }, 'quantity']],
  sort: ['part.manufacturerIdentifier'],
  expands: ['Part'],
  where: [
    sameAs('part.partTypeId', 'asset.partTypeId'),
    equals('part.disposition.status.name', 'Active'),
    sameAs('partStoreId'),
    { field: 'quantity', operator: 'gt', value: 0 },
  ],
})

/**
 * Fuel from a vendor depends on no storeroom and no quantity, just on the asset's fuel type.
 */
const fuelOnTheRoad = lookUp({
  from: ['inventory', 'parts'],
  value: 'partId',
  label: ['manufacturerIdentifier', { text: ' - ' }, 'description'],
  lines: [['manufacturerIdentifier'], ['description']],
  sort: ['manufacturerIdentifier'],
  where: [sameAs('partTypeId', 'asset.partTypeId'), active],
})

const assetName = ['primaryAssetIdentifier', { text: ' ' }, 'assetType.type']

/** Where the fields of a row find what can be chosen. */
const resources: Record<string, InputResource> = {
  assetId: lookUp({
    from: ['assets', 'assets/list'],
    value: 'assetId',
    label: assetName,
    lines: [assetName, ['site.name']],
    sort: ['primaryAssetIdentifier', 'assetType.type', 'site.name'],
    expands: ['Site', 'AssetType'],
    where: [active],
  }),
  siteId: lookUp({
    from: ['sites', 'sites/list'],
    value: 'siteId',
    label: ['name', { text: ' ' }, 'organizationalUnit.organizationalUnitName'],
    lines: [['name'], ['organizationalUnit.organizationalUnitName']],
    sort: ['name'],
    expands: ['OrganizationalUnit'],
    where: [active],
  }),
  meterAssociationId: lookUp({
    from: ['assets', 'meterassociations'],
    value: 'meterAssociationId',
    label: ['meter.meterName'],
    sort: ['meter.meterName'],
    expands: ['Meter'],
    where: [sameAs('assetId')],
  }),
  partStoreId: lookUp({
    from: ['inventory', 'partstores'],
    value: 'partStoreId',
    label: ['name'],
    sort: ['name'],
    where: [sameAs('siteId')],
  }),
  vendorStoreId: lookUp({
    from: ['procurement', 'vendorstoresites'],
    value: 'vendorStore.vendorStoreId',
    label: ['vendorStore.name'],
    sort: ['vendorStore.name'],
    expands: ['VendorStore.Vendor'],
    where: [sameAs('siteId')],
  }),
}

/**
 * Fuel is the one field whose source changes with the row. A field that has no look-up gets
 * undefined.
 */
export const resourceOf = (field: string, { inHouse }: DataRecord) =>
  field === 'partId' ? (inHouse ? fuelInStock : fuelOnTheRoad) : resources[field]

/** What is chosen, where no field looks it up. */
export function chosenText(field: string, row: DataRecord) {
  // The related record stands beside its key, without the 'Id': `assetId` leads to `asset`.
  const record = row[field.slice(0, -2)]
  if (!record) return ''
  const { primaryAssetIdentifier, secondaryAssetIdentifier, manufacturerIdentifier, description, meter, name } = record
  if (field === 'assetId') return [primaryAssetIdentifier, secondaryAssetIdentifier].filter(Boolean).join(' ')
  if (field === 'partId') return `${manufacturerIdentifier} ${description}`
  // A meter association has its name on its meter; sites and stores carry their own.
  return meter?.meterName ?? name
}
