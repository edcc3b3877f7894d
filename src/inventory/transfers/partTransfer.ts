import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import { constants } from '../../core/constants'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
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
