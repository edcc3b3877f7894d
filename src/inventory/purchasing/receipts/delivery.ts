import { ApiService } from '../../../core/api/ApiService'
import { LostAnswer, withAdvice } from '../../../core/api/LostAnswer'
import { NamedFailure } from '../../../core/messages'
import type { DataRecord } from '../../../core/types'
import { exact, sum } from '../../../core/values'
import { asMovement, newUse } from '../../../maintenance/tasks/parts/partUse'
import { fetchPartLines } from '../documentContent'
import type { DocumentLine, LineChoice } from '../documentLine'

/** A line of an order, as it arrives. */
export interface DeliveredLine extends DocumentLine {
  /** The task that some of it goes to at once. */
  taskId?: number | null
  taskQuantity?: number | null
  /** The task has it. */
  isIssued?: boolean
}

export interface Delivery extends LineChoice {
  lines: DeliveredLine[]
  partStoreId?: number
  /** Its tasks can have parts at once. */
  workOrderId?: number | null
}

export const NOTHING_LEFT = 'Nothing is left on order.'

interface OnOrder {
  partId: number
  qtyOnOrder: number
}

export async function fetchDelivery(order: DataRecord): Promise<Delivery> {
  const [lines, { data: onOrder }] = await Promise.all([
    fetchPartLines('purchaseOrderId', order),
    ApiService.get<OnOrder[]>(`/procurement/purchaseorders/${order.purchaseOrderId}/onorderquantities`),
  ])
  const { partStoreId, workOrderId } = order
  return { partStoreId, workOrderId, lines: expectedLines(lines, onOrder) }
}

function stateOf(ordered: number, left: number) {
  if (left <= 0) return `All ${ordered} received`
  return left < ordered ? `${exact(ordered - left)} of ${ordered} received` : undefined
}

/** How much of a part is on order is known only for the part as a whole: its first line stands for all of it. */
export function expectedLines(lines: DataRecord[], onOrder: OnOrder[]): DeliveredLine[] {
  const expected = new Map(onOrder.map(({ partId, qtyOnOrder }) => [partId, Math.max(0, qtyOnOrder)]))
  const ordered = ({ partId }: DataRecord) =>
    exact(sum(lines.filter((line) => line.partId === partId).map(({ quantity }) => quantity)))
  return lines.map((line) => {
    if (lines.find(({ partId }) => partId === line.partId) !== line)
      return { ...line, include: false, state: 'Counted with the first line of this part' }
    const left = expected.get(line.partId)
    if (left === undefined) return { ...line, include: false, state: 'Not on order' }
    return { ...line, quantity: left, include: left > 0, state: stateOf(ordered(line), left) }
  })
}

/**
 * Lays over an open delivery what others have received of it by now, or made of its lines, and says what that is. The
 * lines keep what the person has entered, up to what is left on order.
 */
export function takeOthersReceipts({ lines }: Delivery, now: Delivery): string[] {
  const firstOf = (all: DeliveredLine[], partId: DeliveredLine['partId']) => all.find((line) => line.partId === partId)
  const nameOf = ({ part }: DeliveredLine) => part?.manufacturerIdentifier
  return lines.flatMap((line) => {
    const own = now.lines.find(({ purchaseOrderItemId: key }) => key === line.purchaseOrderItemId)
    // The service goes by the line: it would take in the part that a colleague has put there since.
    if (own?.partId !== line.partId) {
      const former = { ...line }
      clearTask(line)
      Object.assign(line, own ?? { state: 'No longer ordered' }, { include: false })
      return former.include ? [`${nameOf(former)} (${own ? `now ${nameOf(own)}` : 'gone'})`] : []
    }
    const newer = firstOf(now.lines, line.partId)
    if (!newer || newer.state === line.state || firstOf(lines, line.partId) !== line) return []
    const quantity = Math.min(line.quantity ?? Infinity, newer.quantity ?? 0)
    Object.assign(line, { state: newer.state, quantity, include: line.include && newer.include })
    return [`${nameOf(line)} (${line.state ?? 'on order'})`]
  })
}

/** A colleague may give the order another storeroom or work order. What has been received stays where it is. */
export function followOrder(delivery: Delivery, changes: Pick<Delivery, 'partStoreId' | 'workOrderId'>) {
  if (!delivery.isSettled) Object.assign(delivery, changes)
}

/** Gives nothing of the line to a task: it has not come after all, or other tasks are on offer. */
export function clearTask(line: DeliveredLine) {
  if (!line.isIssued) Object.assign(line, { taskId: null, taskQuantity: null })
}

export const takeAllForTask = (line: DeliveredLine) => (line.taskQuantity = line.quantity)

const isWaiting = ({ include, taskId, taskQuantity, isIssued }: DeliveredLine) =>
  include && taskId && Number(taskQuantity) > 0 && !isIssued

/** Hands the lines on one after another, up to the first failure. Called again, it goes on from there. */
export async function issueToTasks({ lines, partStoreId }: Delivery, onIssued: (taskId: number) => void) {
  for (const line of lines.filter(isWaiting)) {
    const { taskId, taskQuantity: quantity, partId, part } = line
    const use = {
      ...newUse({ taskId }),
      partStoreId: partStoreId ?? null,
      partId,
      quantity,
      measureId: part?.measureId,
    }
    try {
      await ApiService.post('/maintenance/taskpartusages/createwithinventorytransaction', asMovement(use))
      line.isIssued = true
    } catch (failure) {
      // The task may have it all the same, and must not get it twice.
      line.isIssued = failure instanceof LostAnswer
      const reason = withAdvice(failure, 'It is not sent again: please look at the parts of the task.')
      throw new NamedFailure(
        `The parts are received. Issuing ${part?.manufacturerIdentifier} to its task failed:`,
        reason,
      )
    }
    onIssued(Number(taskId))
  }
}
