import { ApiService } from '../core/api/ApiService'
import { LostAnswer, withAdvice } from '../core/api/LostAnswer'
import { constants } from '../core/constants'
import type { DataRecord } from '../core/types'
import { asStored } from '../core/api/asStored'
import { dispositionNamed } from '../core/workflowSteps'
import { isSame } from '../screens/saving/typedChanges'
import { fetchStocks } from './partStock'

const { COMPLETED, PENDING } = constants.Inventory.InventoryTransactionHeaderDispositions

/** What a storeroom holds of a part from now on, never the difference. */
export interface AdjustmentLine {
  partId: number
  /** Null while nobody counts the part. */
  quantity: number | null
  /** The account that is charged. */
  glAccountId?: number | null
}

/** One movement of stock, whose lines come one by one. */
export interface AdjustmentHeader extends DataRecord {
  partStoreId: number
  inventoryTransactionTypeId: number
  inventoryTransactionReasonId: number
  dispositionId: number
}

export function movementDisposition(name: typeof COMPLETED | typeof PENDING) {
  const found = dispositionNamed('InventoryTransactionHeader', name)
  if (!found) throw new Error(`Stock can't be moved: the service knows no movements that are "${name}".`)
  return found.dispositionId
}

/** An adjustment of counted quantities. It is pending until its last line is there. */
export const countedStock = (partStoreId: number): AdjustmentHeader => ({
  inventoryTransactionTypeId: 1,
  inventoryTransactionReasonId: 14,
  dispositionId: movementDisposition(PENDING),
  partStoreId,
})

async function createInventoryTransactionHeader(header: AdjustmentHeader) {
  const started = { ...header, inventoryTransactionHeaderId: 0, transactionDate: new Date() }
  const { data } = await ApiService.createItem('inventory', 'inventorytransactionheaders', started)
  return asStored(data, {}, 'inventoryTransactionHeaderId')
}

const createInventoryTransactionDetail = (header: DataRecord, { partId, quantity, glAccountId }: AdjustmentLine) =>
  ApiService.post('/inventory/inventorytransactiondetails/createadjustmentdetail', {
    inventoryTransactionDetailId: 0,
    inventoryTransactionHeaderId: header.inventoryTransactionHeaderId,
    partId,
    quantity,
    glAccountId: glAccountId ?? undefined,
    detailDate: new Date(),
    notes: null,
  })

const updateInventoryTransactionHeader = (header: DataRecord, dispositionId: number) =>
  ApiService.updateItem('inventory', 'inventorytransactionheaders', header.inventoryTransactionHeaderId, {
    ...header,
    dispositionId,
  })

/**
 * Sets what a storeroom holds of some parts. It knows how far it has come: after a failure, the next call with the same
 * header goes on with that movement, and leaves out what the storeroom holds since.
 */
export function createStockAdjustment() {
  let begun: { header: AdjustmentHeader; stored: DataRecord } | undefined
  /** The lines of this movement so far. The service may lack one whose answer got lost. */
  let sent: AdjustmentLine[] = []

  async function begin(header: AdjustmentHeader) {
    if (begun && isSame(header, begun.header)) return begun.stored
    const stored = await createInventoryTransactionHeader(header)
    begun = { header: { ...header }, stored }
    sent = []
    return stored
  }

  const isSent = (line: AdjustmentLine) => {
    const last = sent.findLast(({ partId }) => partId === line.partId)
    return last?.quantity === line.quantity && (last.glAccountId ?? null) === (line.glAccountId ?? null)
  }

  /** The lines that are still to be sent. So is one that was sent already, if its part was used or counted since. */
  async function findMissing({ partStoreId }: AdjustmentHeader, lines: AdjustmentLine[]) {
    const ids = lines.filter(isSent).map(({ partId }) => partId)
    const stocks = ids.length ? await fetchStocks(partStoreId, ids) : []
    return lines.filter(({ partId, quantity }) => {
      const stock = stocks.find((one) => one.partId === partId)
      return !stock || stock.quantity !== quantity
    })
  }

  async function postLine(stored: DataRecord, line: AdjustmentLine) {
    sent.push({ ...line })
    try {
      await createInventoryTransactionDetail(stored, line)
    } catch (failure) {
      if (!(failure instanceof LostAnswer)) sent.pop()
      throw failure
    }
  }

  async function postAll(header: AdjustmentHeader, lines: AdjustmentLine[]) {
    const stored = await begin(header)
    // One after another, so that the lines reach the service in this order.
    for (const line of await findMissing(header, lines)) await postLine(stored, line)

    const completed = movementDisposition(COMPLETED)
    if (header.dispositionId !== completed) await updateInventoryTransactionHeader(stored, completed)
    begun = undefined
  }

  /** Rejects with the first failure. */
  const post = (header: AdjustmentHeader, lines: AdjustmentLine[]) =>
    postAll(header, lines).catch((failure) => {
      throw withAdvice(failure, 'You can try again: no quantity is posted twice.')
    })

  return { post }
}
