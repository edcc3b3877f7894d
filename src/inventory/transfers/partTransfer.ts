import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import type { SchemaProperty } from '../../core/schema'
import { useUser } from '../../core/stores/user'
import type { DataRecord, QueryCondition } from '../../core/types'
import { movementDisposition } from '../stockAdjustment'

/** The request, as the form fills it in. Related records stand beside their keys. */
export interface PartTransferModel extends DataRecord {
  transferFromPartStoreId: number | null
  transferToPartStoreId: number | null
  partId: number | null
  quantity: number | null
}

/** What a transfer begins on: only parts have a number of their maker. */
export const isPart = (record: DataRecord) => 'manufacturerIdentifier' in record

/** The form leaves out what is settled. */
export function transferSchemaName(record?: DataRecord) {
  if (!record) return 'part-transfer'
  return isPart(record) ? 'part-transfer-part' : 'part-transfer-part-store'
}

/** Offers what is in stock, each with how many there are. */
function inStock(value: string, names: string[], condition: QueryCondition): Partial<SchemaProperty> {
  const fields = names.flatMap((field) => [{ field }, { text: ' ' }])
  return {
    alternateValueFetch: true,
    resource: {
      service: 'inventory',
      resource: 'partinventories',
      value,
      labels: {
        selected: { fields },
        rows: [{ columns: fields }, { columns: [{ text: 'In stock: ' }, { field: 'quantity' }] }],
      },
      operation: {
        filter: allOf(condition),
        orderBy: names.map((field) => ({ field, dir: 'asc' })),
        expands: [{ name: 'Part' }, { name: 'PartStore.Site' }],
      },
    },
  }
}

/** Nobody takes parts from where there are none: the storerooms that keep the part, or the parts in the storeroom. */
export function transferRules(record?: DataRecord): Record<string, Partial<SchemaProperty>> {
  if (record && !isPart(record)) {
    const ofStoreroom = equals('partStoreId', record.partStoreId)
    return { partId: inStock('part.partId', ['part.manufacturerIdentifier', 'part.description'], ofStoreroom) }
  }
  const ofPart = { field: 'partId', operator: 'eq', sourceValue: 'partId' }
  const names = ['partStore.name', 'partStore.site.name']
  return { transferFromPartStoreId: inStock('partStore.partStoreId', names, ofPart) }
}

export const newTransfer = (record?: DataRecord): PartTransferModel => ({
  inventoryTransactionReasonName: 'General Transfer',
  dispositionId: movementDisposition(constants.Inventory.InventoryTransactionHeaderDispositions.COMPLETED),
  transferFromPartStoreId: record && !isPart(record) ? record.partStoreId : null,
  transferToPartStoreId: null,
  quantity: 1,
  partId: record && isPart(record) ? record.partId : null,
  personId: useUser().data?.personId,
  notes: null,
  valid: true,
})

export async function postTransfer({ partId, quantity, ...transfer }: PartTransferModel) {
  const request = {
    ...transfer,
    transactionDate: new Date().toISOString(),
    inventoryTransactionDetailModels: [{ partId, quantity }],
  }
  try {
    await ApiService.post('/inventory/inventorytransactionheaders/createtransfer', request)
  } catch (failure) {
    throw withAdvice(failure, 'Please look at the quantities in both storerooms before you try again.')
  }
}
