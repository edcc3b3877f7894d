import { ref } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer, withAdvice } from '../../core/api/LostAnswer'
import { inTime } from '../../core/inTime'
import type { DataRecord } from '../../core/types'
import { removeNestedObjects } from '../../core/values'
import { isSame, typedChanges } from '../../screens/saving/typedChanges'
import { createStock, fetchStocks, type PartStock } from '../partStock'
import { countedStock, createStockAdjustment } from '../stockAdjustment'

/** What people enter of a new stock beside its first quantity. */
function ownValues(item: PartStock) {
  const values = removeNestedObjects(item)
  for (const name of ['partInventoryId', 'quantity', 'glAccountId']) delete values[name]
  return values
}

/**
 * Begins to keep a part in a storeroom, with what there is of it. It knows how far it has come: after a failure, the next
 * call goes on with the same stock record and the same movement.
 */
export function createNewStock() {
  const { post } = createStockAdjustment()
  /** The first quantity is there: from now on it changes as that of any other part. */
  const isBooked = ref(false)
  let hasBegunBooking = false
  let stored: DataRecord = {}
  /** The part whose stock record was sent, and perhaps stored. */
  let unansweredPartId: number | undefined

  async function create(values: DataRecord) {
    try {
      return await createStock({ ...values, partInventoryId: 0, quantity: 0 })
    } catch (failure) {
      if (failure instanceof LostAnswer) unansweredPartId = values.partId
      throw withAdvice(failure, 'You can try again: the part is not added twice.')
    }
  }

  async function storeValues(item: PartStock) {
    const values = ownValues(item)
    if (!item.partInventoryId && item.partId === unansweredPartId) {
      const [stock] = await fetchStocks(item.partStoreId, [item.partId])
      item.partInventoryId = stock?.partInventoryId ?? 0
    }
    if (!item.partInventoryId) {
      // Noted at once: whatever fails from now on, the next try must not create the stock again.
      item.partInventoryId = (await create(values)).partInventoryId
    } else if (!isSame(values, stored)) {
      const { partInventoryId } = item
      const { data } = await inTime(ApiService.fetchItem<PartStock>('inventory', 'partinventories', partInventoryId))
      const changed = { ...data, ...typedChanges(values, stored) }
      await ApiService.updateItem('inventory', 'partinventories', partInventoryId, changed)
    }
    stored = values
  }

  async function book({ partStoreId, partId, quantity, glAccountId }: PartStock) {
    if (!partStoreId) throw new Error('A part needs a storeroom.')
    // Once a movement has begun, an answer that got lost may have left another quantity behind.
    if (quantity !== 0 || hasBegunBooking) {
      hasBegunBooking = true
      await post(countedStock(partStoreId), [{ partId, quantity, glAccountId }])
    }
    isBooked.value = true
  }

  async function save(item: PartStock) {
    await storeValues(item)
    if (!isBooked.value) await book(item)
  }

  /** Whether something was changed since the stock was stored. */
  const hasChanges = (item: PartStock) =>
    Boolean(item.partInventoryId) && !(isBooked.value && isSame(ownValues(item), stored))

  return { isBooked, save, hasChanges }
}
