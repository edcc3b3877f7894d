import { type Card, detailsCard, listCard } from './card.ts'
import { day, disposition, everyone, kind, lookUp, notes, number, photo, referTo, text } from './kind.ts'

export const assetKinds = [
  kind('AssetType', 'assets', 'assetTypes', { shownBy: ['type'] }),
  kind('Asset', 'assets', 'assets', {
    entityId: 1,
    shownBy: ['primaryAssetIdentifier', 'description'],
    templates: ['Vehicle', 'Machine'],
    dispositions: { 'In Service': 'Active', 'Out of Service': 'Active', Inactive: 'Inactive' },
    may: { create: ['manager'], update: ['technician', 'manager'] },
    fields: {
      photoDocumentId: photo('Photo'),
      primaryAssetIdentifier: text('Asset', { required: true, column: true }),
      secondaryAssetIdentifier: text('License Plate', { column: true }),
      description: text('Description', { required: true, column: true }),
      assetTypeId: lookUp('Type', 'AssetType', { required: true, column: true }),
      siteId: lookUp('Site', 'Site', { required: true, column: true }),
      manufacturerName: text('Make', { column: true }),
      modelName: text('Model', { column: true }),
      modelYear: number('Year', { column: true }),
      purchaseDate: day('Purchased', { column: true }),
      dispositionId: disposition(),
      notes: notes('Notes'),
    },
  }),
  kind('Meter', 'assets', 'meters', { shownBy: ['meterName'] }),
  kind('MeterAssociation', 'assets', 'meterAssociations', { references: referTo('Asset', 'Meter') }),
  kind('MeterReading', 'assets', 'meterReadings', {
    references: referTo('MeterAssociation', 'Person'),
    may: { create: everyone, update: ['technician', 'manager'] },
  }),
]

const assetRows = [
  ['primaryAssetIdentifier', 'description'],
  ['manufacturerName', 'modelName'],
  ['site.name', 'disposition.dispositionName'],
]

export const assetCards: Card[] = [
  listCard({
    name: 'my-assets',
    title: 'My Assets',
    for: ['driver'],
    icon: 'car',
    favorite: true,
    lists: 'Asset',
    rows: assetRows,
    orderBy: 'primaryAssetIdentifier',
    where: [{ field: 'personsAssets.personId', operator: 'eq', value: '@personId' }],
  }),
  listCard({
    name: 'assets-list',
    title: 'Assets',
    for: ['technician', 'manager', 'clerk', 'administrator'],
    icon: 'unit_explorer',
    favorite: true,
    lists: 'Asset',
    rows: assetRows,
    orderBy: 'primaryAssetIdentifier',
  }),
  detailsCard({ for: everyone, shows: 'Asset' }),
]
