import { allPages } from '../core/api/allPages'
import { ApiService } from '../core/api/ApiService'
import { allOf, equals } from '../core/api/query'
import { constants } from '../core/constants'
import { inTime } from '../core/inTime'
import { useSettings } from '../core/stores/settings'
import type { DataRecord, EntityAction } from '../core/types'
import { asStored } from '../core/api/asStored'

/** What a storeroom has of a part. */
export interface PartStock extends DataRecord {
  /** 0 until it is stored. */
  partInventoryId: number
  partId: number
  partStoreId: number | null
  /** Null where nobody counts the part; 0 where it is counted and there is none. */
  quantity: number | null
}

/** Whether the change may have left another quantity in stock. */
export const isStockChange = ({ action, entityName }: EntityAction) =>
  action !== 'fetch' && ['Vantrel.Part', 'Vantrel.PartInventory'].includes(entityName)

/** Begins to keep a part in a storeroom. What there is of it arrives with an adjustment. */
export async function createStock(stock: Partial<PartStock>) {
  const empty = { ...stock, quantity: stock.quantity === null ? null : 0 }
  const { data } = await ApiService.createItem<PartStock>('inventory', 'partinventories', empty)
  asStored(data, {}, 'partInventoryId')
  return data
}

/** What a storeroom has of these parts. Those that it doesn't keep are missing. */
export function fetchStocks(partStoreId: number | null, partIds: number[]) {
  const filter = allOf(equals('partStoreId', partStoreId), { field: 'partId', operator: 'in', value: partIds.join() })
  return inTime(
    allPages((page) => ApiService.fetchItemList<PartStock[]>('inventory', 'partinventories', { filter, page })),
  )
}

/** What one piece of a stocked part costs, by the fleet's way of pricing. */
export function unitCost(stock: DataRecord): number {
  const method = useSettings().setting(constants.Inventory.PART_PRICING_METHOD)?.value || 'FIFO'
  return stock[`${method.toLowerCase()}Cost`] ?? 0
}

/** What a part in a storeroom has cost, by each way of pricing. */
export async function fetchCostBreakdown(partStoreId: number, partId: number): Promise<DataRecord> {
  const { data } = await ApiService.fetchItemList<DataRecord[]>('analytics', 'partsinstoreroom', {
    filter: allOf(equals('partStoreId', partStoreId), equals('partId', partId)),
  })
  if (!data[0]) throw new Error('Error fetching resource.')
  return data[0]
}
