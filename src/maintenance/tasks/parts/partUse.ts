/*
 * Turns a part that a task uses into a record that can be edited, and back into the stock movement
 * that the service stores. A use starts either blank from newUse or from fetchStoredUse, which
 * joins one line of a movement with the usage on the same header. Both give a PartUse, whose
 * storedQuantity lets usePartStock count back what was already taken. storeUse sends it through
 * asMovement, which moves part, measure and quantity into a line, and the header id decides
 * between creating and updating.
 */
import { ApiService } from '../../../core/api/ApiService'
import { allOf, equals } from '../../../core/api/query'
import { asStored } from '../../../core/api/asStored'
import type { EditMetadataEntry } from '../../../core/schema'
import { useUser } from '../../../core/stores/user'
import type { DataRecord } from '../../../core/types'
import { deepCopy } from '../../../core/values'

/** A part that a task uses, together with what it takes out of a storeroom. Related records stand beside their keys. */
export interface PartUse extends DataRecord {
  /**
   * Missing on a new use. usePartStock takes its absence to mean that nothing has been stored yet.
   */
  taskPartUsageId?: number
  taskId: number
  /** 0 until it is stored. */
  inventoryTransactionHeaderId: number
  partStoreId: number | null
  partId: number | null
  measureId: number | null
  quantity?: number | null
  /** How many have left the storeroom for this use already. */
  storedQuantity?: number
  /** Only the storerooms of this site are on offer. */
  siteId?: number
  /**
   * Lines to send ahead of the use's own one, which asMovement appends. Both ways of making a use
   * start it empty.
   */
  inventoryTransactionDetailModels: DataRecord[]
}

export function newUse(task: DataRecord): PartUse {
  // Both dates hold this same Date object, so setting it in place would move the two together.
  const now = new Date()
  return {
    taskId: task.taskId,
    task,
    inventoryTransactionHeaderId: 0,
    transactionDate: now,
    detailDate: now,
    assetPositionCodeId: null,
    partStoreId: null,
    partId: null,
    measureId: null,
    personId: useUser().data?.personId,
    notes: null,
    siteId: task.workRequest?.workOrder?.siteId,
    inventoryTransactionDetailModels: [],
  }
}

const named = (...names: string[]) => ({ expands: names.map((name) => ({ name })) })

/** What has left the storeroom, and the use that it was for. */
export async function fetchStoredUse(inventoryTransactionDetailId: number) {
  // The detail has to come first: its header id is what finds the usage.
  const { data: detail } = await ApiService.fetchEditItem<DataRecord>(
    'inventory',
    'inventorytransactiondetails',
    inventoryTransactionDetailId,
    named(
      'Part.Measure.MeasureType',
      'InventoryTransactionHeader.PartStore',
      'InventoryTransactionHeader.TaskPartUsage.Task',
    ),
  )
  const { data: usages } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'taskpartusages', {
    filter: allOf(equals('inventoryTransactionHeaderId', detail.inventoryTransactionHeaderId)),
    ...named(
      'AssetPositionCode',
      'Disposition.Status',
      'InventoryTransactionHeader.PartStore',
      'InventoryTransactionHeader.Person',
      'Part.Measure.MeasureType',
      'Task',
    ),
  })
  // Only the first usage on the header is taken; without one there is no task to show.
  if (!usages[0]) throw new Error('No task has used this.')
  const editMetadata: EditMetadataEntry[] = detail.editMetadata ?? []
  // Locked means that every entry is readonly, which also holds when there are no entries at all.
  return { use: storedUse(detail, usages[0]), isLocked: editMetadata.every(({ readonly }) => readonly) }
}

function storedUse(detail: DataRecord, usage: DataRecord): PartUse {
  // The quantity is kept twice, so that storedQuantity still tells what has left once quantity is
  // edited. With 5 in the storeroom and 3 taken, usePartStock allows 5 + 3 = 8.
  const { quantity, unitCost, totalTaxes, totalFees, totalOtherCosts, part, inventoryTransactionHeader } = usage
  return {
    taskPartUsageId: usage.taskPartUsageId,
    taskId: usage.taskId,
    task: usage.task,
    dispositionId: usage.dispositionId,
    disposition: usage.disposition,
    inventoryTransactionHeaderId: usage.inventoryTransactionHeaderId,
    inventoryTransactionDetailId: detail.inventoryTransactionDetailId,
    transactionDate: detail.detailDate,
    detailDate: detail.detailDate,
    assetPositionCodeId: usage.assetPositionCodeId,
    assetPositionCode: usage.assetPositionCode,
    partStoreId: inventoryTransactionHeader.partStoreId,
    partStore: inventoryTransactionHeader.partStore,
    partId: detail.partId,
    part,
    measureId: usage.measureId,
    measure: part?.measure,
    personId: inventoryTransactionHeader.personId,
    person: inventoryTransactionHeader.person,
    notes: detail.notes,
    quantity,
    storedQuantity: quantity,
    unitCost,
    totalTaxes,
    totalFees,
    totalOtherCosts,
    totalCost: quantity * unitCost + totalTaxes + totalOtherCosts + totalFees,
    inventoryTransactionDetailModels: [],
  }
}

/** Fields that travel in the line of the movement, or only show. */
const notSent = [
  'inventoryTransactionDetailId',
  'quantity',
  'measure',
  'measureId',
  'part',
  'partId',
  'partStore',
  'person',
  'siteId',
  'storedQuantity',
  'task',
]

/** The use as one movement of stock, with a single line. */
export function asMovement(use: PartUse): DataRecord {
  const { inventoryTransactionDetailId = 0, partId, quantity, measureId, inventoryTransactionDetailModels } = use
  // Works on a copy, so the use itself keeps the fields that are dropped here. Its list of lines
  // passes the filter, but is overwritten by the list that is set after the spread.
  const header = Object.entries(deepCopy(use)).filter(([name]) => !notSent.includes(name))
  const line = { inventoryTransactionDetailId, partId, quantity, measureId }
  return {
    ...Object.fromEntries(header),
    inventoryTransactionDetailModels: [...inventoryTransactionDetailModels, line],
  }
}

/** Resolves with the use as the service has stored it. */
export async function storeUse(use: PartUse): Promise<DataRecord> {
  const path = '/maintenance/taskpartusages'
  // The header id is tested, not the usage id: 0 creates, while 7 updates the usage under its
  // taskPartUsageId, which must be set by then.
  const { data } =
    use.inventoryTransactionHeaderId > 0
      ? await ApiService.put(`${path}/${use.taskPartUsageId}/updatewithinventorytransaction`, asMovement(use))
      : await ApiService.post(`${path}/createwithinventorytransaction`, asMovement(use))
  return asStored(data, use, 'taskPartUsageId')
}
