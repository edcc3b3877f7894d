import { computed, inject, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import { useRecordRows } from '../../screens/blocks/useRecordRows'

const { SERVICES } = constants.Procurement.PURCHASE_REQUISITION_TYPE

/**
 * What an order or a receipt of services is held to: it has no storeroom, and once none of its work requests is open, it
 * can't be changed any more.
 */
export function useServicesRules(document: () => DataRecord, keyName: 'purchaseOrderId' | 'purchaseReceiptId') {
  const screen = inject(detailsScreenKey, undefined)
  const isForServices = computed(() => document().purchaseTypeId === SERVICES)
  watch(
    () => isForServices.value && document().partStoreId,
    (isTooMuch) => {
      if (isTooMuch) screen?.fillIn({ partStoreId: null, partStore: null })
    },
    { immediate: true },
  )

  /** One that has just been created may still get its work requests. */
  const key = isForServices.value && document()[keyName]
  async function findOpenRequests() {
    if (!key) return []
    const filter = allOf(equals(keyName, key), equals('disposition.status.name', 'Open'))
    const expands = [{ name: 'Disposition', expands: [{ name: 'Status' }] }]
    const query = { page: 1, amount: 1, expands, filter }
    return (await ApiService.fetchItemList<DataRecord[]>('maintenance', 'workrequests', query)).data
  }
  const { rows: openRequests, failed } = useRecordRows(
    findOpenRequests,
    ({ entityName }) => entityName === 'Vantrel.WorkRequest',
  )
  // Nobody begins to type before the answer is there.
  const isLocked = computed(() => Boolean(key) && !failed.value && !openRequests.value?.length)

  return { isForServices, isLocked }
}
