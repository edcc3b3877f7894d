/*
 * Reads a stock, or prepares an empty one for a part, and keeps an editable copy beside it for the
 * form. `load` fills `stock`, `change` and what else the form needs, and `answer` stays undefined
 * until all of it is there. A save first compares with the service, then creates the stock if it
 * has no key yet, and last posts the quantity as a movement with one line. What it has achieved
 * before a failure is kept for the next try.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import { messages } from '../../core/messages'
import { canSave } from '../../core/permissions'
import { useEntities } from '../../core/stores/entities'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { announce } from '../../core/useEntityActions'
import { createEditedRecord } from '../../screens/saving/editedRecord'
import { createStock, fetchCostBreakdown, type PartStock } from '../partStock'
import { createStockAdjustment, movementDisposition } from '../stockAdjustment'

const { COMPLETED } = constants.Inventory.InventoryTransactionHeaderDispositions

/**
 * Thrown when the storeroom or the reason is missing, before anything is created.
 */
export const FAULTY = new Error('Please resolve all errors before saving')

/** What the person changes. The list or card that it came from keeps its own record, which shows what is stored. */
export interface StockChange extends PartStock {
  /**
   * False stands for a quantity of null, which differs from a stock that is counted and has 0.
   */
  isTracked: boolean
  inventoryTransactionReasonId: number | null
  glAccountId: number | null
  /** Only the accounts of this unit are on offer. */
  organizationalUnitId?: number
}

const related = {
  expands: [
    { name: 'Part', expands: ['PartType', 'SystemCode', 'AssemblyCode', 'ComponentCode'].map((name) => ({ name })) },
    { name: 'PartStore', expands: [{ name: 'Site' }] },
    { name: 'Disposition', expands: [{ name: 'Status' }] },
  ],
}

/**
 * The 0 as key means that the service doesn't have this stock yet; `post` creates it because of
 * that.
 */
const newStock = (partId: number): PartStock => ({
  partInventoryId: 0,
  partId,
  partStoreId: null,
  quantity: null,
  isStocked: true,
})

const fetchStock = async (partInventoryId: number) =>
  (await ApiService.fetchItem<PartStock>('inventory', 'partinventories', partInventoryId, related)).data

/**
 * An empty list counts as a failure of the whole read, since no movement can be posted without the
 * type's key.
 */
async function fetchAdjustmentType(): Promise<number> {
  const byName = { filter: allOf(equals('inventoryTransactionTypeName', 'Adjustment')) }
  const { data } = await ApiService.fetchItemList<DataRecord[]>('inventory', 'inventorytransactiontypes', byName)
  if (!data[0]) throw new Error('The service knows no adjustments of stock.')
  return data[0].inventoryTransactionTypeId
}

const asChange = (stock: PartStock): StockChange => ({
  ...stock,
  isTracked: stock.quantity !== null,
  inventoryTransactionReasonId: null,
  glAccountId: null,
  organizationalUnitId: stock.partStore?.site?.organizationalUnitId,
})

/** Sets how many of a part a storeroom has, or puts a part there that it has not kept before. */
export function usePartAdjustment({ partInventoryId = 0, partId = 0 }) {
  // Stays true even after a save has created the stock, so a second try still skips the comparison
  // in `post` and the movement for an empty quantity.
  const isNew = !partInventoryId
  const isValid = ref(false)
  const adjustment = createStockAdjustment()

  /** As it is stored. */
  const stock = shallowRef<StockChange>()
  const change = ref<StockChange>()

  /** People can correct a quantity without knowing what it has cost. */
  async function fetchTotals({ partStoreId, partId }: PartStock): Promise<DataRecord> {
    if (isNew || !partStoreId) return { averageTotalCost: 0, lifoTotalCost: 0, fifoTotalCost: 0 }
    try {
      return await fetchCostBreakdown(partStoreId, partId)
    } catch (failure) {
      messages.showErrorMessage(failure)
      return {}
    }
  }

  async function readStock() {
    const stored = isNew ? newStock(partId) : await fetchStock(partInventoryId)
    // The costs are asked for again only if the quantity differs: a stock read as 40 and again as
    // 40 keeps its totals, one that has become 38 gets new ones.
    const isSame = stock.value?.quantity === stored.quantity
    const { averageTotalCost, lifoTotalCost, fifoTotalCost } = (isSame && stock.value) || (await fetchTotals(stored))
    return (stock.value = { ...asChange(stored), averageTotalCost, lifoTotalCost, fifoTotalCost })
  }

  async function read() {
    if (isNew && !partId) throw new Error(constants.Strings.Messages.System.UNEXPECTED_ERROR)
    const [stored, { data: schema }, { data: summary }, typeId, entity] = await Promise.all([
      readStock(),
      ApiService.fetchSchema(isNew ? 'part-inventory-add' : 'part-inventory-update'),
      ApiService.fetchSchema('part-inventory'),
      fetchAdjustmentType(),
      useEntities().requireEntity({ entityName: 'Vantrel.PartInventory' }),
    ])
    // The form's copy is set only when every read has succeeded, though `stock` may be there
    // earlier.
    show(stored)
    return { schema, summary, typeId, entity }
  }
  const { answer: known, failed, load } = useAnswer(read)
  void load()

  // The schema is handed over as a function because it is not known yet at this point; until then
  // an empty one stands in.
  const { show, showNewer, catchUp } = createEditedRecord(
    change,
    () => known.value?.schema ?? { name: '', properties: {} },
  )

  /** What the form shows. */
  const answer = computed(() => {
    if (!known.value || !stock.value || !change.value) return undefined
    const { schema, summary, entity } = known.value
    const readonly = !canSave(entity, !isNew)
    return { stock: stock.value, change: change.value, schema, summary, entity, isNew, readonly }
  })

  // Switching the tracking off sets the quantity to null, and switching it on again brings the
  // stored one back, or 0 where there is none: 40 becomes null and then 40 again, whatever was
  // typed in between.
  watch([change, () => change.value?.isTracked], ([record, isTracked], [former]) => {
    // A record that was read anew brings its own quantity along.
    if (record && record === former) record.quantity = isTracked ? (stock.value?.quantity ?? 0) : null
  })
  // Keeps the unit in step with the chosen storeroom, and clears it where the storeroom names no
  // site.
  watch(
    () => change.value?.partStore?.site?.organizationalUnitId,
    (organizationalUnitId) => Object.assign(change.value ?? {}, { organizationalUnitId }),
  )

  async function post(typeId: number) {
    // Must come before the fields are taken out of `change`: it may bring in a newer quantity, and
    // it throws where that clashes with a typed one.
    if (!isNew) await catchUp(readStock)
    if (!change.value) return
    const { partStoreId, partId, quantity, inventoryTransactionReasonId, glAccountId, isStocked } = change.value
    if (!partStoreId || !inventoryTransactionReasonId) throw FAULTY
    // The key of the new stock is taken at once: after a failure, the next Save only goes on with the quantity.
    if (!change.value.partInventoryId) {
      const stored = await createStock({ partInventoryId: 0, partId, partStoreId, quantity, isStocked })
      change.value.partInventoryId = stored.partInventoryId
    }
    // A new stock with 0 or null is complete once it is created. For one that was there before, 0
    // and null are changes like others and go on to the movement.
    if (isNew && !quantity) return
    const header = {
      inventoryTransactionTypeId: typeId,
      inventoryTransactionReasonId,
      dispositionId: movementDisposition(COMPLETED),
      partStoreId,
      purchaseOrderId: null,
      personId: useUser().data?.personId,
      notes: null,
    }
    await adjustment.post(header, [{ partId, quantity, glAccountId }])
  }

  async function save() {
    if (!known.value || !change.value) return
    const { typeId } = known.value
    const { partId } = change.value
    try {
      await post(typeId)
    } catch (failure) {
      // The quantity may be stored all the same.
      if (!isNew && failure instanceof LostAnswer) readStock().then(showNewer).catch(console.error)
      // Passed on at once, without waiting for the new read, so that the caller doesn't take the
      // save for done.
      throw failure
    } finally {
      // Announced after a failure too, since the stock may have been created before its quantity
      // was refused.
      announce('Vantrel.Part', 'update', partId)
    }
    messages.showSuccessMessage('Saved successfully.')
  }

  return { answer, failed, load, isValid, save }
}
