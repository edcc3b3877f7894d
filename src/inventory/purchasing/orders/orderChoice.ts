import { ApiService } from '../../../core/api/ApiService'
import { currency } from '../../../core/formats'
import { NamedFailure } from '../../../core/messages'
import type { DataRecord } from '../../../core/types'
import { typedChanges } from '../../../screens/saving/typedChanges'
import type { DocumentLine, LineChoice } from '../documentLine'
import { priceLine } from '../requisitions/linePrice'
import { storeroomsOf } from '../storeroomChoice'

const fetchStoreroom = async (partStoreId: number) =>
  (await ApiService.fetchItem<DataRecord>('inventory', 'partstores', partStoreId)).data

/** What people can order of a requisition for parts: at first all its lines, into the storeroom that it names. */
export async function orderChoice(requisition: DataRecord, lines: DataRecord[]): Promise<LineChoice> {
  const { purchaseRequisitionId, partStoreId, partStore, siteId } = requisition
  const storeroom = partStoreId && !partStore ? await fetchStoreroom(partStoreId) : partStore
  return {
    purchaseRequisitionId,
    partStoreId,
    storerooms: storeroomsOf(storeroom?.siteId ?? siteId, partStoreId),
    lines: lines.map(included),
  }
}

const included = (line: DataRecord): DocumentLine => ({ ...line, include: true })

/** With another part in it, it is another line. */
const lineIn = <Line extends DataRecord>(lines: Line[], { purchaseRequisitionItemId: key, partId }: DataRecord) =>
  lines.find((line) => line.purchaseRequisitionItemId === key && line.partId === partId)

/**
 * Lays over an open choice what others have made of the requisition's lines by now, and says what is ordered then. What
 * they have left alone keeps what the person has entered.
 */
export function takeOthersLines(chosen: LineChoice, given: LineChoice, now: DataRecord[]) {
  const textOf = ({ quantity, price }: DataRecord) => [quantity, currency(price)].filter(Boolean).join(' at ')
  const changed = now.filter((line) => textOf(line) !== textOf(lineIn(given.lines, line) ?? {}))
  const gone = given.lines.filter((line) => !lineIn(now, line))
  chosen.lines = now.map((line) => {
    const mine = lineIn(chosen.lines, line)
    if (mine && !changed.includes(line)) return mine
    return { ...included(line), ...mine, ...typedChanges(line, lineIn(given.lines, line) ?? {}) }
  })
  given.lines = now.map(included)
  const nameOf = ({ part }: DataRecord) => part?.manufacturerIdentifier
  return [
    ...changed.map((line) => `${nameOf(line)} (now ${textOf(lineIn(chosen.lines, line) ?? line)})`),
    ...gone.map((line) => `${nameOf(line)} (gone)`),
  ]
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
