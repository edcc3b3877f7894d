import { reactive, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import { useMessages } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { createStock, fetchCostBreakdown, type PartStock } from '../partStock'
import { createStockAdjustment, movementDisposition } from '../stockAdjustment'

const { COMPLETED } = constants.Inventory.InventoryTransactionHeaderDispositions

export const FAULTY = new Error('Please resolve all errors before saving')

/** What the person changes. The list or card that it came from keeps its own record, which shows what is stored. */
export interface StockChange extends PartStock {
  isTracked: boolean
  inventoryTransactionReasonId: number | null
  glAccountId: number | null
  /** Only its accounts are on offer. */
  organizationalUnitId?: number
}

const related = {
  expands: [
    { name: 'Part', expands: ['PartType', 'SystemCode', 'AssemblyCode', 'ComponentCode'].map((name) => ({ name })) },
    { name: 'PartStore', expands: [{ name: 'Site' }] },
    { name: 'Disposition', expands: [{ name: 'Status' }] },
  ],
}

const newStock = (partId: number): PartStock => ({
  partInventoryId: 0,
  partId,
  partStoreId: null,
  quantity: null,
  isStocked: true,
})

const fetchStock = async (partInventoryId: number) =>
  (await ApiService.fetchItem<PartStock>('inventory', 'partinventories', partInventoryId, related)).data

async function fetchAdjustmentType(): Promise<number> {
  const byName = { filter: allOf(equals('inventoryTransactionTypeName', 'Adjustment')) }
  const { data } = await ApiService.fetchItemList<DataRecord[]>('inventory', 'inventorytransactiontypes', byName)
  if (!data[0]) throw new Error('The service knows no adjustments of stock.')
  return data[0].inventoryTransactionTypeId
}

/** Sets how many of a part a storeroom has, or puts a part there that it has not kept before. */
export function usePartAdjustment({ partInventoryId = 0, partId = 0 }) {
  const messages = useMessages()
  const entities = useEntities()
  const isNew = !partInventoryId
  const isValid = ref(false)
  const adjustment = createStockAdjustment()

  /** People can correct a quantity without knowing what it has cost. */
  async function fetchTotals({ partStoreId, partId }: PartStock): Promise<DataRecord> {
    if (isNew || !partStoreId) return { averageTotalCost: 0, lifoTotalCost: 0, fifoTotalCost: 0 }
    try {
      const { averageTotalCost, lifoTotalCost, fifoTotalCost } = await fetchCostBreakdown(partStoreId, partId)
      return { averageTotalCost, lifoTotalCost, fifoTotalCost }
    } catch (failure) {
      messages.showErrorMessage(failure)
      return {}
    }
  }

  async function readStock() {
    const stock = isNew ? newStock(partId) : await fetchStock(partInventoryId)
    return { ...stock, ...(await fetchTotals(stock)) }
  }

  async function read() {
    if (isNew && !partId) throw new Error(constants.Strings.Messages.System.UNEXPECTED_ERROR)
    const [stock, { data: schema }, { data: summary }, typeId, entity] = await Promise.all([
      readStock(),
      ApiService.fetchSchema(isNew ? 'part-inventory-add' : 'part-inventory-update'),
      ApiService.fetchSchema('part-inventory'),
      fetchAdjustmentType(),
      // Known beforehand, so that nothing can keep the other screens from hearing of the change.
      entities.requireEntity({ entityName: 'Vantrel.Part' }),
    ])
    const stored: StockChange = {
      ...stock,
      isTracked: stock.quantity !== null,
      inventoryTransactionReasonId: null,
      glAccountId: null,
      organizationalUnitId: stock.partStore?.site?.organizationalUnitId,
    }
    return { stock: stored, change: reactive({ ...stored }), schema, summary, typeId, entity }
  }
  const { answer, failed, take } = useAnswer<Awaited<ReturnType<typeof read>>>()
  const load = () => take(read())
  void load()

  const change = () => answer.value?.change
  watch(
    () => change()?.isTracked,
    (isTracked, before) => {
      if (before !== undefined)
        Object.assign(change() ?? {}, { quantity: isTracked ? (answer.value?.stock.quantity ?? 0) : null })
    },
  )
  watch(
    () => change()?.partStore?.site?.organizationalUnitId,
    (organizationalUnitId) => Object.assign(change() ?? {}, { organizationalUnitId }),
  )

  async function save() {
    if (!answer.value) return
    const { change, typeId, entity } = answer.value
    const { partStoreId, partId, quantity, inventoryTransactionReasonId, glAccountId, isStocked } = change
    if (!partStoreId || !inventoryTransactionReasonId) throw FAULTY
    try {
      // Its key is taken at once: after a failure, the next Save only goes on with the quantity.
      if (!change.partInventoryId) {
        const stored = await createStock({ partInventoryId: 0, partId, partStoreId, quantity, isStocked })
        change.partInventoryId = stored.partInventoryId
      }
      if (!isNew || quantity) {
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
    } finally {
      // Also when the answer got lost: the quantity may be stored all the same.
      entities.updateEntityActions({ action: 'update', entity, itemId: partId })
    }
    messages.showSuccessMessage('Saved successfully.')
  }

  return { answer, failed, load, isNew, isValid, save }
}
