/*
 * Declares what the program knows of assets, their meters and the readings taken from them, and
 * the screens that list and open these records. The kinds are built once, when the module loads,
 * while a card only holds a view function that runs later and is handed all kinds. Cards refer to
 * kinds and fields by plain strings, dotted where the path crosses a relation, so a kind or field
 * renamed in the first list must be renamed in the second as well.
 */
import { type Card, detailsCard, listCard } from './card.ts'
import {
  day,
  disposition,
  everyone,
  hasStatus,
  instant,
  is,
  kind,
  lookUp,
  managers,
  notes,
  now,
  number,
  photo,
  referTo,
  text,
  workshop,
  yesNo,
} from './kind.ts'

/**
 * The entityId ties custom fields to their kind, and a record keeps such a field under its name
 * with underscores: "Radio Call Sign" lies in Radio_Call_Sign. The year bound of "Older Than Five
 * Years" is worked out at load: in 2026 it is 2021, so lt takes in model year 2020 but not 2021,
 * and leaves out assets whose year is null. A delete entry in may, as MeterReading has, is what
 * detailsCard reads for canRemove.
 */
export const assetKinds = [
  kind('AssetType', 'assets', 'assetTypes', { shownBy: ['type'] }),
  kind('Asset', 'assets', 'assets', {
    entityId: 1,
    shownBy: ['primaryAssetIdentifier', 'name'],
    // Everything is derived from the first, but nothing is just an asset.
    templates: {
      Asset: { closed: true },
      Vehicle: { under: 'Asset' },
      'Emergency Vehicle': {
        under: 'Vehicle',
        presets: { notes: 'Check lights and siren before every shift.' },
        brings: { personsAssets: [{}] },
      },
      'Leased Vehicle': { under: 'Vehicle', closed: true },
      Machine: { under: 'Asset', hides: ['secondaryAssetIdentifier'] },
    },
    collections: { personsAssets: 'DriverAssignment' },
    queries: {
      'Out of Service': [is('disposition.dispositionName', 'Out of Service')],
      'Older Than Five Years': [
        { field: 'modelYear', operator: 'lt', value: new Date().getFullYear() - 5 },
        hasStatus('Active'),
      ],
      Machines: [is('template.templateName', 'Machine')],
    },
    customFields: {
      'Asset Tag': 'Code 128 Barcode',
      'Radio Call Sign': 'Plain Text',
      'Payload Tons': 'Numeric',
      'Winter Tires': 'Boolean',
      'Replacement Value': 'Cost or Rate',
      'Next Inspection': 'Date and/or Time',
    },
    dispositions: { 'In Service': 'Active', 'Out of Service': 'Active', Inactive: 'Inactive' },
    may: { create: ['manager'], update: ['technician', 'manager'] },
    fields: {
      photoDocumentId: photo('Photo'),
      primaryAssetIdentifier: text('Asset', { required: true, column: true }),
      secondaryAssetIdentifier: text('License Plate', { column: true }),
      name: text('Name', { required: true, column: true }),
      dispositionId: disposition(),
      assetTypeId: lookUp('Type', 'AssetType', { required: true, column: true }),
      siteId: lookUp('Site', 'Site', { required: true, column: true }),
      manufacturerName: text('Make', { column: true }),
      modelName: text('Model', { column: true }),
      modelYear: number('Year', { column: true }),
      purchaseDate: day('Purchased', { column: true }),
      notes: notes('Notes'),
    },
  }),
  kind('Meter', 'assets', 'meters', { shownBy: ['meterName'] }),
  kind('MeterAssociation', 'assets', 'meterAssociations', {
    shownBy: ['asset.primaryAssetIdentifier', 'meter.meterName'],
    references: referTo('Asset', 'Meter'),
  }),
  kind('MeterReading', 'assets', 'meterReadings', {
    entityId: 184,
    shownBy: ['meterAssociation.asset.primaryAssetIdentifier', 'reading'],
    may: { create: everyone, update: ['technician', 'manager'], delete: ['manager'] },
    columns: {
      'meterAssociation.asset.primaryAssetIdentifier': text('Asset'),
      'meterAssociation.meter.meterName': text('Meter'),
    },
    queries: { Suspect: [is('suspect', true)] },
    fields: {
      meterAssociationId: lookUp('Meter', 'MeterAssociation', { required: true }),
      reading: number('Reading', { required: true, column: true, rules: { NumericMinimum: 0 } }),
      readingTime: instant('Read At', { required: true, column: true, initially: now }),
      personId: lookUp('Read By', 'Person', { column: true, initially: ({ personId }) => personId }),
      suspect: yesNo('Suspect'),
    },
  }),
]

/**
 * Unlike the conditions in the queries above, this one carries no value but the name of a field to
 * take it from. Coming from the asset with assetId 7, only meter associations with assetId 7 fit.
 * The service does not fill it in here: detailsCard copies it into the view as it stands.
 */
const ofSameAsset = { field: 'assetId', operator: 'eq', sourceValue: 'assetId' }

/**
 * Both lists of assets share these lines, so a change shows for drivers and workshop alike. The
 * first line is the title of a row.
 */
const assetRows = [
  ['primaryAssetIdentifier', 'name'],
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
    where: [is('personsAssets.personId', '@personId')],
  }),
  listCard({
    name: 'assets-list',
    title: 'Assets',
    for: workshop,
    icon: 'unit_explorer',
    favorite: true,
    lists: 'Asset',
    rows: assetRows,
    orderBy: 'primaryAssetIdentifier',
  }),
  listCard({
    name: 'meter-readings-list',
    title: 'Meter Readings',
    for: workshop,
    icon: 'meter_readings',
    lists: 'MeterReading',
    rows: [
      ['meterAssociation.asset.primaryAssetIdentifier', 'meterAssociation.meter.meterName'],
      ['reading', 'readingTime'],
    ],
    orderBy: 'readingTime',
    dir: 'desc',
  }),
  detailsCard({
    for: everyone,
    shows: 'Asset',
    related: [
      {
        lists: 'DriverAssignment',
        title: 'Drivers',
        by: 'assetId',
        rows: [['person.firstName', 'person.lastName'], ['startTime']],
        orderBy: 'startTime',
      },
      {
        lists: 'WorkOrder',
        by: 'assetId',
        rows: [['workOrderIdentifier'], ['dateTimeCreated', 'disposition.dispositionName']],
        orderBy: 'dateTimeCreated',
        dir: 'desc',
      },
      {
        lists: 'WorkRequest',
        by: 'assetId',
        rows: [['workRequestName'], ['description'], ['timeReported', 'disposition.dispositionName']],
        orderBy: 'timeReported',
        dir: 'desc',
      },
      {
        lists: 'MeterReading',
        by: 'meterAssociation.assetId',
        url: '/assets/assets/@assetId/meterreadings',
        rows: [['meterAssociation.meter.meterName', 'reading'], ['readingTime']],
        orderBy: 'readingTime',
        dir: 'desc',
      },
    ],
  }),
  detailsCard({
    for: everyone,
    shows: 'MeterReading',
    // Whoever comes from an asset reads one of its own meters.
    more: { relatedItem: { meterAssociationId: { resource: { operation: { filter: { filters: [ofSameAsset] } } } } } },
  }),
  detailsCard({ for: managers, shows: 'DriverAssignment' }),
]
