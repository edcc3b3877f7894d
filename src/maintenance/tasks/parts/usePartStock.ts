import { computed, shallowRef, watch } from 'vue'
import { ApiService } from '../../../core/api/ApiService'
import { allOf, equals } from '../../../core/api/query'
import { messages } from '../../../core/messages'
import { useNewestRequest } from '../../../core/useNewestRequest'
import { exact } from '../../../core/values'
import type { PartUse } from './partUse'

/** How many of a part are in a storeroom. */
export interface PartInventory {
  partStoreId: number
  partId: number
  /** Missing where nobody counts such parts. */
  quantity?: number | null
  partStore?: { name: string }
  /** Says in which measure the quantity is counted. */
  part?: { measureId?: number | null }
}

/** Knows how many of the chosen part can be used, and says what the storerooms lack. */
export function usePartStock(use: () => PartUse) {
  const beginRead = useNewestRequest()
  const isStored = Boolean(use().taskPartUsageId)
  /** The storerooms on offer, and what this use had taken out when they were read: that can be used again. */
  const list = shallowRef<{ partId: number | null; rows: PartInventory[]; taken: number }>()

  const chosen = computed(() =>
    list.value?.rows.find(({ partStoreId, partId }) => partStoreId === use().partStoreId && partId === use().partId),
  )

  const storedMeasureId = isStored ? use().measureId : null
  /** Quarts can't be held against gallons. */
  const isCountedAlike = computed(() => {
    const measureId = chosen.value?.part?.measureId ?? use().part?.measureId
    return [use().measureId, storedMeasureId].every((id) => !id || !measureId || id === measureId)
  })
  const maximum = computed(() => {
    if (!use().partId || !use().partStoreId || !list.value || !isCountedAlike.value) return undefined
    const { taken } = list.value
    if (!chosen.value) return isStored ? taken : undefined
    const { quantity } = chosen.value
    return typeof quantity === 'number' ? exact(quantity + taken) : undefined
  })

  /** The storerooms on offer for the part that is chosen now. */
  async function takeRows(rows: PartInventory[]) {
    // What is still being read is about the choice before.
    beginRead()
    const { partId, storedQuantity: taken = 0 } = use()
    list.value = { partId, rows, taken }
    if (rows.length === 1) await readChosen()
  }

  /** How many the chosen storeroom has by now. */
  async function readChosen(report: (failure: unknown) => void = messages.showErrorMessage) {
    const isCurrent = beginRead()
    const { partId, partStoreId, storedQuantity: taken = 0 } = use()
    if (!partId || !partStoreId) return
    try {
      const { data } = await ApiService.fetchItemList<PartInventory[]>('inventory', 'partinventories', {
        filter: allOf(equals('partId', partId), equals('partStoreId', partStoreId)),
        expands: [{ name: 'Part' }, { name: 'PartStore' }],
      })
      if (isCurrent()) list.value = { partId, rows: data, taken }
    } catch (failure) {
      if (isCurrent()) report(failure)
    }
  }

  const shortage = computed(() => {
    const { partId, part, quantity } = use()
    if (isStored || !partId) return undefined
    if (list.value?.partId === partId && list.value.rows.length === 0 && part?.partId === partId)
      return `${part.manufacturerIdentifier}, ${part.description} is not in stock at this site.`
    if (maximum.value !== undefined && Number(quantity ?? 0) > maximum.value)
      return `${chosen.value?.partStore?.name} only has ${maximum.value} in stock.`
    return undefined
  })
  watch(shortage, (text) => text && messages.showWarningMessage(text))

  const isUnknown = computed(() => {
    const { partId, partStoreId } = use()
    return !isStored && partStoreId && !chosen.value && list.value?.partId === partId && list.value.rows.length
  })
  watch(
    isUnknown,
    (unknown) =>
      unknown &&
      messages.showErrorMessage(
        'An unexpected error has occurred. Cannot find Part Inventories for selected Part Storeroom.',
      ),
  )

  return { maximum, takeRows, readChosen }
}
