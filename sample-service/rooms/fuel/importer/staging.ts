/*
 * Turns the text of an imported file into usages and meter readings to be posted. `definitionOf`
 * gathers how the import was set up, and its result goes into both later steps. `stage` cuts the
 * file into rows keyed by field and brings amounts and dates into one plain form, leaving what it
 * can't read as it was. `transform` takes one such row, looks its names up in the records, and
 * gives back either results or faults, never both.
 */
import { lowerFirst, upperFirst } from '../../../definitions/kind.ts'
import { dispositionId } from '../../../dispositions.ts'
import { inCents } from '../../../inCents.ts'
import type { Row } from '../../../query.ts'
import type { Records } from '../../../records.ts'
import { readCsv } from './csv.ts'
import { importEntities } from './definitions.ts'

/**
 * Zero and false count as filled, so a default of 0 is used.
 */
const isEmpty = (value: unknown) => value === null || value === undefined || value === ''
/**
 * Compares as text: the number 2203 in a record matches "2203" in a cell.
 */
const isSame = (one: unknown, other: unknown) => String(one).toLowerCase() === String(other).toLowerCase()

export const definitionOf = ({ all, find }: Records, importConfigId: unknown) => {
  const ofDefinition = (kind: string) => all(kind).filter((one) => one.importConfigId === importConfigId)
  const config = find('ImportConfig', importConfigId) ?? {}
  return {
    config,
    entity: String(find('ImportEntity', config.importEntityId)?.importEntityName),
    offset: String(find('VantrelTimeZone', config.vantrelTimeZoneId)?.offset ?? 'Z'),
    defaults: ofDefinition('FluidUsageImportConfig')[0] ?? {},
    maps: ofDefinition('ImportMap'),
  }
}
type Definition = ReturnType<typeof definitionOf>

/** JavaScript takes February 30 for a day in March. */
const isDay = (text: string) => {
  // A bare day is read as UTC, so `toISOString` gives the same day back wherever the server runs.
  // 2027-02-30 returns as 2027-03-02 or as an invalid time, and fails either way.
  const time = new Date(text)
  return !Number.isNaN(time.getTime()) && time.toISOString().startsWith(text)
}

/** Nothing where the text is no date. A day without a time is meant at noon. */
const timeOf = (value: unknown, offset: string) => {
  const text = String(value)
  if (!/^\d{4}-\d\d-\d\d/.test(text) || !isDay(text.slice(0, 10))) return undefined
  // Ten characters are a day alone: 2027-01-05 with the offset -05:00 becomes 17:00 UTC. Longer
  // text has to bring its own offset, or the server's zone would apply.
  const time = new Date(text.length === 10 ? `${text}T12:00:00${offset}` : text)
  return Number.isNaN(time.getTime()) ? undefined : time
}

/**
 * The number in a cell, as "1234.5". Files with semicolons come from where people write 1.234,5. In others a comma parts
 * thousands if three digits follow it, and no point stands before it.
 */
const readAmount = (text: string, delimiter: unknown) => {
  const amount = text.replace(/[$€£\s]/g, '')
  // "1,234" is 1.234 in a file with semicolons and 1234 in others. In those, "12,5" is 12.5 and
  // "1.234,567" is 1234.567, while "1,234.5" just loses its comma.
  const hasDecimalComma = delimiter === ';' ? /^[-\d.]*,\d*$/ : /^-?(\d+\.[\d.]+,|\d*,(?!\d{3}$))\d*$/
  const plain = hasDecimalComma.test(amount) ? amount.replaceAll('.', '').replace(',', '.') : amount.replaceAll(',', '')
  // Unreadable text goes back untouched, so that `count` can quote the cell in its fault.
  return plain === '' || Number.isNaN(Number(plain)) ? text : plain
}

/** An instant in UTC; what can't be read stays as it is. */
const readDate = (text: string, dateFormat: unknown, offset: string) => {
  const places = String(dateFormat || 'MM/dd/yyyy').match(/[a-z]+/gi) ?? []
  const parts = text.match(/\d+/g) ?? []
  // Letter groups and digit groups are paired by position, so a format needs separators. Capitals
  // matter: M is the month, m the minute. A letter that the format lacks is found at -1, where
  // `parts` holds nothing.
  const part = (letter: string, missing: string) => {
    const place = places.findIndex((one) => one.startsWith(letter))
    return parts[place]?.padStart(2, '0') ?? missing
  }
  const year = part('y', '')
  // With MM/dd/yyyy, 3/7/27 becomes 2027-03-07. An absent part leaves a gap that `timeOf` rejects.
  const day = `${year.length === 2 ? `20${year}` : year}-${part('M', '')}-${part('d', '')}`
  return timeOf(`${day}T${part('H', '12')}:${part('m', '00')}:00${offset}`, offset)?.toISOString() ?? text
}

/** The rows of a file, each with the fields that the definition sends its columns to. */
export const stage = (file: string, { config, maps, offset }: Definition): Row[] => {
  const rows = readCsv(file, String(config.delimiter), String(config.textQualifier))
  // Taking the header off keeps it from being read as data. Without one, columns go by position.
  const header = config.firstRowHasHeader ? (rows.shift() ?? []) : undefined
  const columns = maps.map((map) => {
    const { sourceColumnName, startPosition, defaultValue } = map
    // A name that isn't in the header gives -1, which `??` lets through. Positions in the
    // definition count from 1.
    const place = header?.findIndex((name) => isSame(name, sourceColumnName)) ?? Number(startPosition) - 1
    if (place < 0 && isEmpty(defaultValue)) throw new Error(`The file has no column ${sourceColumnName}.`)
    return { ...map, place, field: lowerFirst(String(map.destinationColumn)) }
  })

  const valueOf = (cells: string[], { place, field, defaultValue, dateFormat, leadingZeros }: Row) => {
    // With `||`, an empty cell takes the default too, as does a row that ends early or a column at
    // place -1.
    const text = cells[Number(place)] || String(defaultValue ?? '')
    if (field === 'transactionDate') return readDate(text, dateFormat, offset)
    if (/^(fuel|oil|meterReading)/.test(String(field))) return readAmount(text, config.delimiter)
    // 00220 becomes 220, and 000 becomes 0, since the pattern leaves one character standing.
    return /^(primary|custom)AssetIdentifier$/.test(String(field)) && !leadingZeros
      ? text.replace(/^0+(?=.)/, '')
      : text
  }
  return rows.map((cells) => Object.fromEntries(columns.map((column) => [column.field, valueOf(cells, column)])))
}

/** Where the names in a file lead to. */
const named: Record<string, [kind: string, field: string]> = {
  primaryAssetIdentifier: ['Asset', 'primaryAssetIdentifier'],
  secondaryAssetIdentifier: ['Asset', 'secondaryAssetIdentifier'],
  licensePlate: ['Asset', 'secondaryAssetIdentifier'],
  vehicleIdentificationNumber: ['Asset', 'vehicleIdentificationNumber'],
  serialNumber: ['Asset', 'serialNumber'],
  assetType: ['AssetType', 'type'],
  vendorName: ['Vendor', 'name'],
  vendorStoreName: ['VendorStore', 'name'],
  siteName: ['Site', 'name'],
  employeeNumber: ['Person', 'employeeNumber'],
  lastName: ['Person', 'lastName'],
  partManufacturerIdentifier: ['Part', 'manufacturerIdentifier'],
}

/** What the meter counts that a reading is for. */
const measures = {
  meterReadingMiles: 'Miles',
  meterReadingKilometers: 'Kilometers',
  meterReadingHours: 'Hours',
  meterReadingOther: 'Cycles',
}

/** Several sites have a storeroom of the same name: that of the row's own site is meant. */
const findStoreroom = ({ all }: Records, { partStoreName, siteName }: Row, otherSites: unknown[]) => {
  const stores = all('PartStore').filter((one) => isSame(one.name, partStoreName))
  const site = all('Site').find((one) => isSame(one.name, siteName))
  const sites = site ? [site.siteId] : otherSites
  // The order of the sites decides: with other sites 2 and 1, and stores of that name at 1 and 3,
  // the one at 1 is found. Any store of that name will do as a last resort, but not if the row
  // names a known site.
  return sites.flatMap((siteId) => stores.filter((one) => one.siteId === siteId))[0] ?? (site ? undefined : stores[0])
}

/** What a staged row becomes: the usages and readings that are to be posted, or what is wrong with which of its fields. */
export const transform = (staged: Row, { entity, defaults, offset }: Definition, records: Records) => {
  const { all, find } = records
  const faults: Record<string, string> = {}

  const found = Object.fromEntries(
    Object.entries(named).map(([field, [kind, by]]) => {
      const name = staged[field]
      const record = isEmpty(name) ? undefined : all(kind).find((one) => isSame(one[by], name))
      if (!isEmpty(name) && !record) faults[field] = `${name} is unknown.`
      return [field, record]
    }),
  )
  // Empty is 0 without a fault. Unreadable text gives NaN, which is as falsy as 0, so the checks
  // below treat both as no amount.
  const count = (field: string) => {
    if (isEmpty(staged[field])) return 0
    const amount = Number(staged[field])
    // NaN fails every comparison, so `amount < 0` would let it pass.
    if (!(amount >= 0)) faults[field] = `${staged[field]} is no quantity.`
    return amount
  }

  const asset =
    found.primaryAssetIdentifier ??
    found.secondaryAssetIdentifier ??
    found.licensePlate ??
    found.vehicleIdentificationNumber ??
    found.serialNumber
  // An unknown identifier has its own message by now, so this is for rows without a fault so far.
  if (!asset && !Object.keys(faults).length) faults.primaryAssetIdentifier = 'Nothing says which asset it was.'
  const date = timeOf(staged.transactionDate, offset)
  if (!date) faults.transactionDate = `${staged.transactionDate || 'Nothing'} is no date.`

  const { assetId } = asset ?? {}
  const { personId } = found.employeeNumber ?? found.lastName ?? { personId: defaults.defaultPersonId }
  const isStoreNamed = !isEmpty(staged.partStoreName)
  const store = isStoreNamed ? findStoreroom(records, staged, [asset?.siteId, defaults.defaultSiteId]) : undefined
  if (isStoreNamed && !store) faults.partStoreName = `${staged.partStoreName} is unknown.`
  const { partStoreId = defaults.defaultPartStoreId } = store ?? {}
  const { vendorStoreId = defaults.defaultVendorStoreId } = found.vendorStoreName ?? {}
  // A storeroom outweighs a vendor store. The default decides where the row leads to neither.
  const inHouse = store ? true : found.vendorStoreName ? false : Boolean(defaults.defaultToInHouse)

  const usage = (isFueling: boolean, partId: unknown, quantity: number, totalCost: number) => ({
    assetId,
    dispositionId: dispositionId(records, 'InventoryTransactionHeader', 'Pending'),
    partStoreId: inHouse ? partStoreId : null,
    personId,
    inHouse: inHouse ? 'True' : 'False',
    isFueling: isFueling ? 'True' : 'False',
    transactionDate: date,
    vendorStoreId: inHouse ? null : vendorStoreId,
    invoiceNumber: staged.invoiceNumber ?? null,
    notes: staged.notes ?? null,
    InventoryTransactionDetailModels: [{ partId, quantity, totalCost: inHouse ? null : inCents(totalCost) }],
  })
  // Unless the row names a part, it is one of the asset's part type whose description says "In
  // House" exactly when the usage is in house.
  const fuel = () =>
    found.partManufacturerIdentifier ??
    all('Part').find(
      (part) => part.partTypeId === asset?.partTypeId && String(part.description).includes('In House') === inHouse,
    )

  const results: Row[] = []
  if (entity !== importEntities.reading) {
    const quantity = count('fuelQuantity')
    // Where the total is empty or 0, 40 units at 3.50 make 140.
    const cost = count('fuelTotalCost') || quantity * count('fuelCostPerUnit')
    const [oil, oilCost] = [count('oilQuantity'), count('oilCost')]
    // `??=` keeps what `count` has already said about the same field.
    if (!quantity && !oil) faults.fuelQuantity ??= 'There is no quantity.'
    // Nobody can add the cost of a usage once that is posted.
    if (!inHouse && !cost && (quantity || !oil)) faults.fuelTotalCost ??= 'There is no total cost.'
    if (!inHouse && !oilCost && oil) faults.oilCost ??= 'There is no oil cost.'
    // A row with both fuel and oil becomes two usages with the same asset, date and source.
    if (quantity) results.push(usage(true, fuel()?.partId, quantity, cost))
    if (oil) results.push(usage(false, defaults.defaultOilPartId, oil, oilCost))
  }
  if (entity !== importEntities.usage) {
    for (const [field, measureName] of Object.entries(measures)) {
      const reading = count(field)
      // A reading of 0 is passed over like an empty cell.
      if (!reading) continue
      // The way leads from the asset's meter over the measure of its type to the name: miles need
      // a meter that counts "Miles".
      const fitted = all('MeterAssociation').find((one) => {
        const { meterTypeMeasureId } = find('Meter', one.meterId) ?? {}
        const { measureId } = find('MeterTypeMeasure', meterTypeMeasureId) ?? {}
        return one.assetId === assetId && find('Measure', measureId)?.measureName === measureName
      })
      if (asset && !fitted) faults[field] = `The asset has no meter that counts ${measureName.toLowerCase()}.`
      const { meterAssociationId } = fitted ?? {}
      const { meterMethodId } = find('Meter', fitted?.meterId) ?? {}
      results.push({ readingTime: date, reading, meterAssociationId, personId, meterMethodId, assetId })
    }
  }

  const importErrorField = Object.keys(faults).map(upperFirst).join(';')
  // A single fault holds back the whole row, so no half of it is posted.
  return importErrorField ? { importErrorField, importMessage: Object.values(faults).join(' ') } : { results }
}
