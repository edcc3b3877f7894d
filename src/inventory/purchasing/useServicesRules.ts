import { computed, inject, watch } from 'vue'
import { constants } from '../../core/constants'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import { useRecordRows } from '../../screens/blocks/useRecordRows'
import { fetchWorkRequests } from './documentContent'

const { SERVICES } = constants.Procurement.PURCHASE_REQUISITION_TYPE

/**
 * What an order or a receipt of services is held to: it has no storeroom, and once none of its work requests is open, it
 * can't be changed any more.
 */
export function useServicesRules(document: () => DataRecord, keyName: 'purchaseOrderId' | 'purchaseReceiptId') {
  const screen = inject(detailsScreenKey, undefined)
  const isForServices = computed(() => document().purchaseTypeId === SERVICES)

  /** What was taken out. Whoever turns back to parts finds it again, unless they have gone to another site. */
  let storeroom: DataRecord | undefined
  watch(
    () => [isForServices.value, document().partStoreId],
    ([isNow, partStoreId]) => {
      const { siteId, partStore } = document()
      if (isNow && partStoreId) {
        storeroom = { siteId, partStoreId, partStore }
        screen?.fillIn({ partStoreId: null, partStore: null })
      } else if (!isNow && storeroom) {
        if (!partStoreId && siteId === storeroom.siteId) screen?.fillIn(storeroom)
        storeroom = undefined
      }
    },
    { immediate: true },
  )

  /** A document that has just been created may still get its work requests. */
  const isStored = isForServices.value && Boolean(document()[keyName])
  const { rows: requests, failed } = useRecordRows(
    async () => (isStored ? fetchWorkRequests(keyName, document()) : []),
    ({ entityName }) => entityName === 'Vantrel.WorkRequest',
  )
  const isLocked = computed(() => {
    if (!isStored || !isForServices.value || failed.value) return false
    // Locked until the answer is there, so that nobody begins to type. A document without any work stays open.
    const isDone = !requests.value?.some(({ disposition }) => disposition?.status?.name === 'Open')
    return isDone && requests.value?.length !== 0
  })

  return { isForServices, isLocked }
}
