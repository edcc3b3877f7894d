/*
 * Holds the definitions that tell the importer how to read a file: its delimiter, qualifier and
 * time zone, which source column feeds which destination, and what to assume where the file is
 * silent. An `ImportConfig` is the centre, to which the defaults and the column maps point. `fill`
 * sets up one such definition for fuel cards, and needs sites, persons and vendor stores to exist
 * already.
 */
import type { Feature } from '../../../definitions/feature.ts'
import { kind, lookUp, number, referTo, text, yesNo } from '../../../definitions/kind.ts'
import type { Records } from '../../../records.ts'
import { office } from '../usages.ts'
import { duplicateHandling } from './duplicates.ts'

/**
 * The order counts: `fill` adds them one after the other and gives the first, 'Fluid Usage', to
 * its definition.
 */
export const importEntities = {
  usage: 'Fluid Usage',
  reading: 'Meter Reading',
  both: 'Fluid Usage with Meter Reading',
  customers: 'New Customer Import',
}

/**
 * Zone, offset and alias. The offsets are those of standard time, as New York has -05:00 in winter
 * and -04:00 in summer. `fill` picks the second zone by position.
 */
const timeZones = [
  ['America/New_York', '-05:00', 'Eastern Time'],
  ['America/Chicago', '-06:00', 'Central Time'],
  ['America/Denver', '-07:00', 'Mountain Time'],
  ['America/Los_Angeles', '-08:00', 'Pacific Time'],
]

/** What the fuel company puts into the columns of its file. */
const columns = {
  PrimaryAssetIdentifier: 'Vehicle',
  TransactionDate: 'Date',
  VendorStoreName: 'Station',
  InvoiceNumber: 'Receipt',
  FuelQuantity: 'Gallons',
  FuelTotalCost: 'Amount',
}

const fill = ({ all, add }: Records) => {
  for (const importEntityName of Object.values(importEntities)) add('ImportEntity', { importEntityName })
  for (const [zoneId, offset, timeZoneAlias] of timeZones) add('VantrelTimeZone', { zoneId, offset, timeZoneAlias })

  // Commas separate the cells, and a cell that contains one stands in double quotes: "1,038.90" is
  // one cell, not two. Dates belong to the second zone, Chicago.
  const { importConfigId } = add('ImportConfig', {
    importName: 'Tollgate Fuel Cards',
    importEntityId: all('ImportEntity')[0].importEntityId,
    isDelimited: true,
    delimiter: ',',
    textQualifier: '"',
    fileExtension: 'csv',
    firstRowHasHeader: true,
    vantrelTimeZoneId: all('VantrelTimeZone')[1].vantrelTimeZoneId,
  })
  const { vendorStoreId } = all('VendorStore').find(({ name }) => name === 'Tollgate Harbor') ?? {}
  const { siteId } = all('Site')[0]
  const { personId } = all('Person')[0]
  // The file has no columns for site or person, so the first of each stands in as the default.
  // Usages that are booked already are refused.
  add('FluidUsageImportConfig', {
    importConfigId,
    defaultToInHouse: false,
    defaultSiteId: siteId,
    defaultPersonId: personId,
    defaultVendorStoreId: vendorStoreId,
    duplicateHandlingMethod: duplicateHandling.reject,
  })
  for (const [destinationColumn, sourceColumnName] of Object.entries(columns)) {
    // Only the date needs a format: with the month first, 01/04/2027 is January 4, not April 1.
    const dateFormat = destinationColumn === 'TransactionDate' ? 'MM/dd/yyyy' : null
    add('ImportMap', { importConfigId, destinationColumn, sourceColumnName, dateFormat })
  }
}

const may = { create: office, update: office, delete: office }
/**
 * Shared by the definition, its defaults and its column maps, so that the same people may read and
 * change all three. Import types and time zones go without it.
 */
const own = { may, readers: office }

/** How the files of each fuel company are to be read. */
export const importDefinitions: Feature = {
  kinds: [
    kind('ImportEntity', 'importer', 'importEntities', { shownBy: ['importEntityName'] }),
    kind('VantrelTimeZone', 'importer', 'vantrelTimeZones', { shownBy: ['zoneId'] }),
    kind('ImportConfig', 'importer', 'importConfigs', {
      ...own,
      title: 'Import Definition',
      shownBy: ['importName'],
      references: referTo('VantrelTimeZone'),
      fields: {
        importName: text('Name', { required: true, rules: { StringMaximumLength: 50 } }),
        importEntityId: lookUp('Import Type', 'ImportEntity', { required: true }),
        delimiter: text('Delimiter', { required: true }),
        textQualifier: text('Qualifier', { required: true }),
        firstRowHasHeader: yesNo('Has Header Row?'),
      },
    }),
    kind('FluidUsageImportConfig', 'importer', 'fluidUsageImportConfigs', {
      ...own,
      references: {
        ...referTo('ImportConfig'),
        defaultSiteId: 'Site',
        defaultPersonId: 'Person',
        defaultVendorStoreId: 'VendorStore',
        defaultPartStoreId: 'PartStore',
        defaultOilPartId: 'Part',
        customAssetIdentifierCustomFieldId: 'CustomField',
      },
    }),
    kind('ImportMap', 'importer', 'importMaps', {
      ...own,
      references: referTo('ImportConfig'),
      fields: {
        destinationColumn: text('Destination Column Name', { required: true }),
        sourceColumnName: text('Source Column Name'),
        startPosition: number('Column Number'),
      },
    }),
  ],
  fill,
}
