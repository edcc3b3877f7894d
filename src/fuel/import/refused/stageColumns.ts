/*
 * Decides which columns the table of refused file rows shows, and which of their fields are chosen
 * from a look-up. `known` fixes the order, the title and the kind of each usual column;
 * stageColumns picks from it by the definition's maps and the errors in the rows. The same list
 * feeds isLookedUp, by which refusedStages decides whether a wrong name gives way to a choice, so
 * changing the kind of a column here also changes how its rows are unpacked.
 */
import { camelCase } from '../../../core/text'
import type { DataRecord } from '../../../core/types'
import { destinationFields, destinationName } from '../definitions/destinationFields'
import type { ImportMap } from '../definitions/importMap'
import { assets, assetTypes, fuelsAndOils, people, sites, storeroomNames, vendors, vendorStores } from '../lookUps'
import {
  choiceColumn,
  dayColumn,
  isLookUp,
  lookUpColumn,
  moneyColumn,
  numberColumn,
  type RefusedColumn,
  textColumn,
} from './refusedColumn'
import { wrongFields } from './refusedRows'

const person = (field: string, title: string) => lookUpColumn(people(field))(field, title, 160)

/** The columns of the rows of a file, in their order. */
const known: RefusedColumn[] = [
  choiceColumn('Fuel', 'Fluid')('isFueling', 'Type', 160),
  choiceColumn('Yes', 'No')('inHouse', 'In-House', 120),
  lookUpColumn(assets('primaryAssetIdentifier'))('primaryAssetIdentifier', 'Asset ID', 160),
  lookUpColumn(assetTypes)('assetType', 'Asset Type', 160),
  textColumn('customAssetIdentifier', 'Custom Asset Identifier', 160),
  lookUpColumn(vendors)('vendorName', 'Vendor', 160),
  lookUpColumn(vendorStores('name'))('vendorStoreName', 'Vendor Store', 160),
  dayColumn('transactionDate', 'Transaction Date', 190),
  lookUpColumn(storeroomNames)('partStoreName', 'Part Store', 240),
  lookUpColumn(sites('name'))('siteName', 'Site', 240),
  textColumn('invoiceNumber', 'Invoice Number', 120),
  person('employeeNumber', 'Employee Number'),
  person('lastName', 'Last Name'),
  person('firstName', 'First Name'),
  person('middleName', 'Middle Name'),
  lookUpColumn(fuelsAndOils)('partManufacturerIdentifier', 'Part ID', 160),
  numberColumn('fuelQuantity', 'Fuel Qty', 120),
  moneyColumn('fuelCostPerUnit', 'Fuel Cost Per Unit', 160),
  moneyColumn('fuelTotalCost', 'Fuel Total Cost', 160),
  numberColumn('oilQuantity', 'Oil Qty', 160),
  moneyColumn('oilCost', 'Oil Cost', 160),
  numberColumn('meterReadingMiles', 'Meter Reading Miles', 160),
  numberColumn('meterReadingHours', 'Meter Reading Hours', 160),
  numberColumn('meterReadingKilometers', 'Meter Reading Kilometers', 160),
  numberColumn('meterReadingOther', 'Meter Reading Other', 160),
]
/** Of all that could have been wrong, these show in any case. */
const always = known.map(({ field }) => field).filter((field) => field.startsWith('meterReading'))

/**
 * Built from `known` alone: a wrong field that only gets a text column keeps its value in the row.
 */
const lookUps = new Set(known.filter(isLookUp).map(({ field }) => field))
export const isLookedUp = (field: string) => lookUps.has(field)

/** The columns that the definition fills, and whatever else was wrong in any of the rows. */
export function stageColumns(maps: ImportMap[], rows: DataRecord[]): RefusedColumn[] {
  const wrong = new Set(rows.flatMap(wrongFields))
  // Everything is compared in camel case, as rows spell their fields: a map to 'FuelQuantity'
  // shows the column `fuelQuantity`.
  const filled = new Set([...always, ...wrong, ...maps.map(({ destinationColumn }) => camelCase(destinationColumn))])
  // Wrong fields without a column in `known` get a plain text column, provided that
  // destinationFields lists them. A field that is mapped but neither known nor wrong gets none.
  const others = destinationFields
    .map(({ value }) => ({ value, field: camelCase(value) }))
    .filter(({ field }) => wrong.has(field) && !known.some((column) => column.field === field))
    .map(({ value, field }) => textColumn(field, destinationName(value), 200))
  // Extra columns come last, in the order of destinationFields. Without maps and errors, the four
  // meter readings remain.
  return [...known.filter(({ field }) => filled.has(field)), ...others]
}
