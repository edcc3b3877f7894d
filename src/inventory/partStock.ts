import { ApiService } from '../core/api/ApiService'
import { allOf, equals } from '../core/api/query'
import type { DataRecord } from '../core/types'

/** What a storeroom has of a part. */
export interface PartStock extends DataRecord {
  /** 0 until it is stored. */
  partInventoryId: number
  partId: number
  partStoreId: number | null
  /** None where nobody counts the part; 0 where it is counted and there is none. */
  quantity: number | null
}

/** Begins to keep a part in a storeroom. What there is of it arrives with an adjustment. */
export async function createStock(stock: Partial<PartStock>) {
  const empty = { ...stock, quantity: stock.quantity === null ? null : 0 }
  return (await ApiService.createItem<PartStock>('inventory', 'partinventories', empty)).data
}

/** Nothing while the storeroom doesn't keep the part. */
export async function findStock({ partStoreId, partId }: Pick<PartStock, 'partStoreId' | 'partId'>) {
  const ofPart = { filter: allOf(equals('partStoreId', partStoreId), equals('partId', partId)) }
  const { data } = await ApiService.fetchItemList<PartStock[]>('inventory', 'partinventories', ofPart)
  return data.at(0)
}

/** What a part in a storeroom has cost, by each way of pricing. */
export async function fetchCostBreakdown(partStoreId: number, partId: number): Promise<DataRecord> {
  const { data } = await ApiService.fetchItemList<DataRecord[]>('analytics', 'partsinstoreroom', {
    filter: allOf(equals('partStoreId', partStoreId), equals('partId', partId)),
  })
  if (!data[0]) throw new Error('Error fetching resource.')
  return data[0]
}
