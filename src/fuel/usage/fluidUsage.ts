import { ApiService } from '../../core/api/ApiService'
import { unlessGone } from '../../core/api/isRefusal'
import { withAdvice } from '../../core/api/LostAnswer'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import { NamedFailure } from '../../core/messages'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { movementDisposition } from '../../inventory/stockAdjustment'
import { asStored } from '../../core/api/asStored'

/**
 * Fuel or another fluid that an asset has received: out of one of the fleet's own storerooms, or bought at a vendor store.
 * It is stored together with what that moves in stock, and edited as one record. Related records stand beside their keys.
 */
export interface FluidUsage extends DataRecord {
  fluidUsageId?: number
  /** Missing until the usage is stored. */
  inventoryTransactionHeaderId?: number
  inventoryTransactionDetailId?: number
  assetId: number | null
  isFueling: boolean
  inHouse: boolean
  partStoreId: number | null
  vendorStoreId: number | null
  transactionDate: Date | string | null
  personId?: number
  partId: number | null
  quantity: number | null
  /** What the vendor asks. In house it only shows: the service prices what leaves the stock. */
  totalCost: number | null
}

/** What the service answers. */
interface StoredUsage {
  fluidUsageId: number
  inventoryTransactionHeaderId: number
  personId: number
}

const RESOURCE = '/fluidusages/fluidusages'

export const newUsage = (assetId: number | null, isFueling: boolean): FluidUsage => ({
  assetId,
  isFueling,
  inHouse: true,
  partStoreId: null,
  vendorStoreId: null,
  invoiceNumber: null,
  transactionDate: new Date(),
  personId: useUser().data?.personId,
  partId: null,
  quantity: null,
  totalCost: null,
  notes: null,
})

const named = (...names: string[]) => ({ expands: names.map((name) => ({ name })) })

/** A stored usage with its movement, whose only line holds what has moved. */
export async function fetchUsage(fluidUsageId: number): Promise<FluidUsage> {
  const { data: usage } = await ApiService.fetchItem<FluidUsage>(
    'fluidusages',
    'fluidusages',
    fluidUsageId,
    named('Asset', 'VendorStore', 'Person'),
  )
  const { inventoryTransactionHeaderId = 0 } = usage
  const [{ data: header }, { data: lines }] = await Promise.all([
    ApiService.fetchItem<DataRecord>(
      'inventory',
      'inventorytransactionheaders',
      inventoryTransactionHeaderId,
      named('PartStore'),
    ),
    ApiService.fetchItemList<DataRecord[]>('inventory', 'inventorytransactiondetails', {
      filter: allOf(equals('inventoryTransactionHeaderId', inventoryTransactionHeaderId)),
      ...named('Part'),
    }),
  ])
  return { ...usage, ...header, ...lines[0] }
}

/** A usage as it is sent. What it still holds of the other source, the own stock or a vendor, stays behind. */
export function usageBody(usage: FluidUsage): DataRecord {
  const { inHouse, transactionDate, inventoryTransactionHeaderId = 0, notes = null } = usage
  const line = {
    inventoryTransactionDetailId: usage.inventoryTransactionDetailId ?? 0,
    inventoryTransactionHeaderId,
    partId: usage.partId,
    quantity: usage.quantity,
    totalCost: inHouse ? null : usage.totalCost,
    detailDate: transactionDate,
    notes,
  }
  return {
    fluidUsageId: usage.fluidUsageId ?? 0,
    assetId: usage.assetId,
    isFueling: usage.isFueling,
    inHouse,
    vendorStoreId: inHouse ? null : usage.vendorStoreId,
    invoiceNumber: usage.invoiceNumber ?? null,
    personId: usage.personId,
    inventoryTransactionHeaderId,
    transactionDate,
    dispositionId:
      usage.dispositionId ?? movementDisposition(constants.Inventory.InventoryTransactionHeaderDispositions.PENDING),
    partStoreId: inHouse ? usage.partStoreId : null,
    notes,
    inventoryTransactionTypeId: usage.inventoryTransactionTypeId ?? null,
    inventoryTransactionReasonId: usage.inventoryTransactionReasonId ?? null,
    purchaseOrderId: usage.purchaseOrderId ?? null,
    inventoryTransactionDetailModels: [line],
  }
}

/** What the fleet keeps in its own stock is not for sale on the road. */
function refuseStockedPart({ inHouse, part }: FluidUsage) {
  const description = String(part?.description ?? '')
  if (inHouse || !description.includes('In House')) return
  throw new Error(`Stocked part ${description} may not be used on an On-Road Fuel Usage.`)
}

function announceUsage(action: 'create' | 'update' | 'delete', fluidUsageId: number) {
  for (const name of ['Vantrel.FluidUsage', 'Vantrel.FluidUsageItem']) announce(name, action, fluidUsageId)
}

/** Creates the usage, or changes it once it is stored. Resolves with what the service has stored. */
export async function storeUsage(usage: FluidUsage): Promise<StoredUsage> {
  refuseStockedPart(usage)
  const body = usageBody(usage)
  const isStored = body.inventoryTransactionHeaderId > 0
  let fluidUsageId = usage.fluidUsageId ?? 0
  try {
    const { data } = isStored
      ? await ApiService.put(`${RESOURCE}/${fluidUsageId}/updateWithInventoryTransaction`, body)
      : await ApiService.post(`${RESOURCE}/createWithInventoryTransaction`, body)
    const { inventoryTransactionHeaderId, personId, ...stored } = asStored(data, isStored ? body : {}, 'fluidUsageId')
    fluidUsageId = stored.fluidUsageId
    return { fluidUsageId, inventoryTransactionHeaderId, personId }
  } catch (failure) {
    throw withAdvice(failure, 'Please look at the usages of the asset before you try again.')
  } finally {
    // Also when the answer got lost: the usage may be stored all the same.
    announceUsage(isStored ? 'update' : 'create', fluidUsageId)
  }
}

/** Puts back in stock what it had taken. */
export async function deleteUsage(fluidUsageId: number) {
  await unlessGone(ApiService.delete(`${RESOURCE}/${fluidUsageId}/deleteWithInventoryTransaction`))
  announceUsage('delete', fluidUsageId)
}

/** The meter was read as the asset was filled up: the readings belong to the usage, and to whoever has entered it. */
export async function tieReadings(meterReadingIds: number[], { fluidUsageId, personId }: StoredUsage) {
  try {
    for (const id of meterReadingIds) {
      const { data: reading } = await ApiService.fetchItem<DataRecord>('assets', 'meterreadings', id)
      if (reading.fluidUsageId === fluidUsageId && reading.personId === personId) continue
      await ApiService.updateItem('assets', 'meterreadings', id, { ...reading, fluidUsageId, personId })
    }
  } catch (failure) {
    throw new NamedFailure('The usage is saved, but not its meter reading. Please save again:', failure)
  }
}
