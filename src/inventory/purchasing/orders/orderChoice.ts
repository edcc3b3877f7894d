import { ApiService } from '../../../core/api/ApiService'
import { NamedFailure } from '../../../core/messages'
import type { DataRecord } from '../../../core/types'
import type { LineChoice } from '../documentLine'
import { priceLine } from '../requisitions/linePrice'
import { storeroomsOf } from '../storeroomChoice'

const fetchStoreroom = async (partStoreId: number) =>
  (await ApiService.fetchItem<DataRecord>('inventory', 'partstores', partStoreId)).data

/** What people can order of a requisition for parts: at first all its lines, into the storeroom that it names. */
export async function orderChoice(requisition: DataRecord, lines: DataRecord[]): Promise<LineChoice> {
  const { partStoreId, partStore, siteId } = requisition
  const storeroom = partStoreId && !partStore ? await fetchStoreroom(partStoreId) : partStore
  return {
    partStoreId,
    storerooms: storeroomsOf(storeroom?.siteId ?? siteId, partStoreId),
    lines: lines.map((line) => ({ ...line, include: true })),
  }
}

/** What is ordered. The total of a line follows from what people have changed in it since it was given. */
export const orderedLines = (chosen: LineChoice, given = chosen) =>
  chosen.lines.flatMap((line, index) =>
    line.include ? { ...line, ...priceLine(line, given.lines[index], false).changes } : [],
  )

/** The service knows only the storeroom of the requisition. */
export async function takeInto({ purchaseOrderId, ...made }: DataRecord, partStoreId?: number) {
  if (!partStoreId || made.partStoreId === partStoreId) return
  try {
    const { data } = await ApiService.fetchItem<DataRecord>('procurement', 'purchaseorders', purchaseOrderId)
    await ApiService.updateItem('procurement', 'purchaseorders', purchaseOrderId, { ...data, partStoreId })
  } catch (failure) {
    throw new NamedFailure('The new purchase order does not have the chosen storeroom yet:', failure)
  }
}
