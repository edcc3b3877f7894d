import type { DataRecord } from '../../core/types'
import { exact } from '../../core/values'
import { unitCost } from '../../inventory/partStock'
import { type FluidUsage, newUsage } from '../usage/fluidUsage'

/** A line of the sheet: what an asset was filled up with, a reading of one of its meters, or both. */
export interface SpreadsheetRow extends FluidUsage {
  /** The row that is being entered has a key that stored rows never get. */
  key: number
  /** Only its storerooms and vendor stores are on offer. */
  siteId: number | null
  meterAssociationId: number | null
  reading: number | null
  /** The kind of meter that the reading was typed for, until the meters of another asset are known. */
  readMeterId?: number
  /** What the storeroom has of the fuel. */
  stock?: DataRecord | null
  /** The person has chosen the fuel here: it was not taken over from the row before. */
  isFuelChosen?: boolean
  /** Only the row that is being entered has fields. */
  inEdit: boolean
  responseType?: 'success' | 'warning' | 'error'
  responseMessage?: string
}

const takenOver = [
  'assetId',
  'asset',
  'siteId',
  'site',
  'inHouse',
  'partStoreId',
  'partStore',
  'meterAssociationId',
  'meterAssociation',
  'partId',
  'part',
  'stock',
]

/** Mostly the next vehicle stands at the same pump: it begins with what the row before has had. */
export const startRow = (source?: SpreadsheetRow, key = 0): SpreadsheetRow => ({
  ...newUsage(null, true),
  key,
  siteId: null,
  meterAssociationId: null,
  reading: null,
  inEdit: true,
  ...(source && Object.fromEntries(takenOver.map((name) => [name, source[name]]))),
})

/** What another choice empties, because it was chosen from a list that depends on it. What was typed stays. */
export const emptied: Record<string, string[] | undefined> = {
  siteId: ['partStoreId', 'vendorStoreId', 'partId'],
  inHouse: ['partStoreId', 'vendorStoreId', 'partId', 'totalCost'],
  partStoreId: ['partId'],
  vendorStoreId: ['partId'],
}

/** Empties a field, with the related record that stands beside its key. */
export function clearField(row: SpreadsheetRow, field: string) {
  const values: DataRecord = row
  values[field] = null
  if (field.endsWith('Id')) values[field.slice(0, -2)] = null
  if (field === 'partId') Object.assign(row, { stock: null, isFuelChosen: false })
}

const supply = ['siteId', 'inHouse', 'partStoreId', 'vendorStoreId', 'partId']

/** For another asset than the row has begun with, nothing else is taken over, unless the person has chosen it here. */
export function dropTakenOver(row: SpreadsheetRow, begun: DataRecord) {
  const values: DataRecord = row
  const isOther = begun.assetId && begun.assetId !== row.assetId
  if (!isOther || supply.some((name) => values[name] !== begun[name])) return
  for (const name of ['siteId', 'partStoreId', 'partId']) clearField(row, name)
  row.inHouse = true
}

/** What comes out of the own stock has its price. */
export function priceFuel(row: SpreadsheetRow) {
  if (row.inHouse) row.totalCost = row.stock ? exact(unitCost(row.stock) * (row.quantity ?? 0)) : null
}

/** Whether the row is about fuel, be it only in part. */
export const hasFuel = ({ quantity, fluidUsageId, isFuelChosen, inHouse, vendorStoreId, totalCost }: SpreadsheetRow) =>
  Boolean(quantity || fluidUsageId || isFuelChosen || (!inHouse && (vendorStoreId || totalCost)))

/** What the row can't be saved without: whatever is begun must be complete. */
export function missingIn(row: SpreadsheetRow) {
  const source = row.inHouse ? ['siteId', 'partStoreId'] : ['vendorStoreId', 'totalCost']
  const needed = [
    'assetId',
    'transactionDate',
    ...(hasFuel(row) ? [...source, 'partId', 'quantity'] : []),
    ...(row.reading ? ['meterAssociationId'] : []),
    ...(hasFuel(row) || row.reading ? [] : ['reading', 'quantity']),
  ]
  const values: DataRecord = row
  return needed.filter((name) => !(values[name] > 0))
}
