import { allOf, equals } from '../../core/api/query'
import type { InputResource, LabelPart } from '../../core/schema'
import type { DataRecord, QueryCondition } from '../../core/types'

const active = equals('disposition.status.name', 'Active')
/** From the same row. */
const sameAs = (field: string, sourceValue = field): QueryCondition => ({ field, operator: 'eq', sourceValue })
const strong = (field: string) => ({ columns: [{ field, style: 'font-weight: 700' }] })
const small = (...columns: LabelPart[]) => ({
  columns: columns.map((part) => ({ ...part, style: 'font-size: 0.9em' })),
})
const sortedBy = (...fields: string[]) => fields.map((field) => ({ field, dir: 'asc' }))

const part = (path: string) => ({
  selected: {
    fields: [{ field: `${path}manufacturerIdentifier` }, { text: ' - ' }, { field: `${path}description` }],
  },
  rows: [strong(`${path}manufacturerIdentifier`), { columns: [{ field: `${path}description` }] }],
})

const fuelInStock: InputResource = {
  service: 'inventory',
  resource: 'partinventories',
  value: 'part.partId',
  labels: { ...part('part.'), rows: [...part('part.').rows, small({ text: 'QTY: ' }, { field: 'quantity' })] },
  operation: {
    filter: allOf(
      sameAs('part.partTypeId', 'asset.partTypeId'),
      equals('part.disposition.status.name', 'Active'),
      sameAs('partStoreId'),
      { field: 'quantity', operator: 'gt', value: 0 },
    ),
    orderBy: sortedBy('part.manufacturerIdentifier'),
    expands: [{ name: 'Part' }],
  },
}

const fuelOnTheRoad: InputResource = {
  service: 'inventory',
  resource: 'parts',
  value: 'partId',
  labels: part(''),
  operation: {
    filter: allOf(sameAs('partTypeId', 'asset.partTypeId'), active),
    orderBy: sortedBy('manufacturerIdentifier'),
  },
}

/** Where the fields of a row find what can be chosen. */
const resources: Record<string, InputResource> = {
  assetId: {
    service: 'assets',
    resource: 'assets/list',
    value: 'assetId',
    labels: {
      selected: { fields: [{ field: 'primaryAssetIdentifier' }, { text: ' ' }, { field: 'assetType.type' }] },
      rows: [
        {
          columns: [{ field: 'primaryAssetIdentifier' }, { text: ' ' }, { field: 'assetType.type' }].map((column) => ({
            ...column,
            style: 'font-weight: 700; font-size: 1.1em',
          })),
        },
        small({ field: 'site.name' }),
      ],
    },
    operation: {
      filter: allOf(active),
      orderBy: sortedBy('primaryAssetIdentifier', 'assetType.type', 'site.name'),
      expands: [{ name: 'Site' }, { name: 'AssetType' }],
    },
  },
  siteId: {
    service: 'sites',
    resource: 'sites/list',
    value: 'siteId',
    labels: {
      selected: {
        fields: [{ field: 'name' }, { text: ' ' }, { field: 'organizationalUnit.organizationalUnitName' }],
      },
      rows: [strong('name'), small({ field: 'organizationalUnit.organizationalUnitName' })],
    },
    operation: { filter: allOf(active), orderBy: sortedBy('name'), expands: [{ name: 'OrganizationalUnit' }] },
  },
  meterAssociationId: {
    service: 'assets',
    resource: 'meterassociations',
    value: 'meterAssociationId',
    labels: { selected: { fields: [{ field: 'meter.meterName' }] }, rows: [strong('meter.meterName')] },
    operation: {
      filter: allOf(sameAs('assetId')),
      orderBy: sortedBy('meter.meterName'),
      expands: [{ name: 'Meter' }],
    },
  },
  partStoreId: {
    service: 'inventory',
    resource: 'partstores',
    value: 'partStoreId',
    labels: { selected: { fields: [{ field: 'name' }] }, rows: [strong('name')] },
    operation: { filter: allOf(sameAs('siteId')), orderBy: sortedBy('name') },
  },
  vendorStoreId: {
    service: 'procurement',
    resource: 'vendorstoresites',
    value: 'vendorStore.vendorStoreId',
    labels: { selected: { fields: [{ field: 'vendorStore.name' }] }, rows: [strong('vendorStore.name')] },
    operation: {
      filter: allOf(sameAs('siteId')),
      orderBy: sortedBy('vendorStore.name'),
      expands: [{ name: 'VendorStore', expands: [{ name: 'Vendor' }] }],
    },
  },
}

export const resourceOf = (field: string, { inHouse }: DataRecord) =>
  field === 'partId' ? (inHouse ? fuelInStock : fuelOnTheRoad) : resources[field]

/** What is chosen, where no field looks it up. */
export function chosenText(field: string, row: DataRecord) {
  const record = row[field.slice(0, -2)]
  if (!record) return ''
  const { primaryAssetIdentifier, secondaryAssetIdentifier, manufacturerIdentifier, description, meter, name } = record
  if (field === 'assetId') return [primaryAssetIdentifier, secondaryAssetIdentifier].filter(Boolean).join(' ')
  if (field === 'partId') return `${manufacturerIdentifier} ${description}`
  return meter?.meterName ?? name
}
