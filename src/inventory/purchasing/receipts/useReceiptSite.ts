/*
 * Moves a misplaced parts receipt to the site of its order and gives the form the rules that go
 * with it. A watcher on the item finds the mismatch and starts the move, which reads both site
 * names, tells the person and fills in the new site. The rules are computed from the stored record
 * of the screen and from whether the move has taken the storeroom away.
 */
import { computed, inject, ref, watch } from 'vue'
import { ApiService } from '../../../core/api/ApiService'
import { constants } from '../../../core/constants'
import { detailsScreenKey } from '../../../core/contexts'
import { inTime } from '../../../core/inTime'
import { messages } from '../../../core/messages'
import type { SpecificationProps } from '../../../core/plugs'
import type { DataRecord } from '../../../core/types'
import { useNewestRequest } from '../../../core/useNewestRequest'
import { dispositionOf } from '../../../core/workflowSteps'

const { PARTS } = constants.Procurement.PURCHASE_REQUISITION_TYPE

async function fetchSiteName(siteId: number) {
  return (await inTime(ApiService.fetchItem<{ name: string }>('sites', 'sites', siteId))).data.name
}

/**
 * Until it is closed, a stored receipt stands at the site of its order's storeroom. One that doesn't is put right before
 * it shows, and says so.
 */
export function useReceiptSite(props: Readonly<SpecificationProps>) {
  const screen = inject(detailsScreenKey, undefined)
  const beginRequest = useNewestRequest()
  const isBeingMoved = ref(false)
  /** Saved without another storeroom, the parts would be nowhere. */
  const hasLostStoreroom = ref(false)

  // A receipt without an id, or with id 0, is not stored yet and counts as not open, so it is
  // neither moved nor given rules.
  const isOpen = (receipt: DataRecord) =>
    Boolean(receipt.purchaseReceiptId) && dispositionOf('PurchaseReceipt', receipt).status?.name !== 'Closed'

  async function move({ siteId, partStoreId, partStore }: DataRecord, orderSiteId: number) {
    // Another receipt may come on screen while the names are being read. The older run then finds
    // that it is no longer current and changes nothing.
    const isCurrent = beginRequest()
    isBeingMoved.value = true
    try {
      // Both names must arrive before anything is filled in: if either read fails, the receipt
      // keeps its site and storeroom.
      const [own, expected] = await Promise.all([siteId, orderSiteId].map(fetchSiteName))
      if (!isCurrent()) return
      void messages.showAlert(
        `Purchase Order Site (${expected}) does not match Purchase Receipt Site (${own}). This is no longer allowed. ` +
          'Setting Site to match Purchase Order. You may have to set Part Storeroom again.',
        'Purchase Receipt',
      )
      // With an order at site 3, a storeroom at site 1 is taken out and one at site 3 stays. A
      // storeroom whose record is not loaded has no known site and is taken out too.
      hasLostStoreroom.value = Boolean(partStoreId) && partStore?.siteId !== orderSiteId
      screen?.fillIn({ siteId: orderSiteId, ...(hasLostStoreroom.value && { partStoreId: null, partStore: null }) })
    } catch (failure) {
      console.error('Unable to compare the sites of the receipt and its order', failure)
    } finally {
      // An outdated run leaves the flag alone, as it belongs to the newer one by then.
      if (isCurrent()) isBeingMoved.value = false
    }
  }

  watch(
    () => props.item,
    (receipt) => {
      const orderSiteId = receipt.purchaseOrder?.partStore?.siteId
      // An order whose storeroom has no known site gives nothing to compare with, so its receipt
      // stays put.
      const isMisplaced = receipt.purchaseTypeId === PARTS && orderSiteId && receipt.siteId !== orderSiteId
      if (isMisplaced && isOpen(receipt) && !screen?.isReadonly) void move(receipt, orderSiteId)
    },
    { immediate: true },
  )

  /** These go by the receipt as it is stored: whoever chooses a storeroom may think again until then. */
  const rules = computed(() => {
    // Outside a details screen this is an empty record, which is not open and so gets no rules.
    const { original: stored = {} } = screen ?? {}
    if (!isOpen(stored)) return {}
    return {
      siteId: { readonly: true },
      ...(hasLostStoreroom.value && { partStoreId: { required: true } }),
      ...(stored.partStoreId && { partStoreId: { readonly: true } }),
    }
  })

  return { isBeingMoved, rules }
}
