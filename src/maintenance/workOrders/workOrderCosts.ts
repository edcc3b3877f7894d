/*
 * Works out the cost lines of a work order from one of three sources. The stored type and status
 * decide: vendor charges, debits in the books, or the parts and labor recorded on the tasks so
 * far. The first two read the estimate at the same time and leave the closing lines to
 * `totalBesideEstimate`; an open internal order is not compared with its estimate.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { type Amount, priceDecimals, rounded, totalOf } from './amounts'
import { fetchLabor, fetchPartUsages, laborExtras, partExtras } from './taskCosts'

export interface CostLine {
  name: string
  amount: number
}

interface StoredOrder {
  workOrderType?: { name: string } | null
  disposition?: { status?: { name: string } } | null
}

/** What a work order has cost, kind by kind, with its total. Without any costs there are no lines. */
export async function readWorkOrderCosts(workOrderId: number) {
  // The record on screen may already show a type or status that is not saved yet.
  const query = { expands: [{ name: 'WorkOrderType' }, { name: 'Disposition.Status' }] }
  const { data: order } = await ApiService.fetchItem<StoredOrder>('maintenance', 'workorders', workOrderId, query)
  // A missing type counts as external, whatever the status. For an internal order, any status but
  // 'Closed', a missing one included, means that it is still open.
  if (order.workOrderType?.name !== 'Internal') return readVendorCosts(workOrderId)
  return order.disposition?.status?.name === 'Closed' ? readBookedCosts(workOrderId) : readCostsSoFar(workOrderId)
}

/** An internal order enters the books when it is closed. */
async function readBookedCosts(workOrderId: number): Promise<CostLine[]> {
  const header = 'financialTransactionHeader'
  const usedPart = `${header}.inventoryTransactionDetail.inventoryTransactionHeader.taskPartUsage`
  // A booking leads back to its task either through a part taken from stock or through a stretch
  // of working time. The filter accepts both ways, and takes debits alone because the sums below
  // add up whatever arrives.
  const ofOrder = [usedPart, `${header}.timeSegment`].map((work) =>
    equals(`${work}.task.workRequest.workOrderId`, workOrderId),
  )
  const [{ data: booked }, estimate] = await Promise.all([
    ApiService.fetchItemList<{ detailName: string; transactionCurrencyValue: Amount }[]>(
      'accounting',
      'financialtransactiondetails',
      { filter: allOf({ logic: 'or', filters: ofOrder }, equals('financialTransactionDetailType.name', 'Debit')) },
    ),
    readEstimate(workOrderId),
  ])
  // Without bookings there are no lines, even if there is an estimate.
  if (!booked.length) return []

  // A Map keeps the order in which names first came, so several fees appear as they were booked.
  const costs = new Map<string, number>()
  for (const { detailName, transactionCurrencyValue } of booked) {
    costs.set(detailName, totalOf(costs.get(detailName), transactionCurrencyValue))
  }
  // Without a title a line keeps its booked name, less the quotation marks: 'Fee: "Disposal"'
  // becomes 'Fee: Disposal', and different fees stay separate lines.
  const linesOf = (isMeant: (name: string) => boolean, title?: string) =>
    [...costs]
      .filter(([name]) => isMeant(name))
      .map(([name, amount]) => ({ name: title ?? name.replaceAll('"', ''), amount }))
  // A name that fits none of these kinds has no line, yet counts in the total, which is taken from
  // the whole map.
  return [
    ...linesOf((name) => name === 'Part Usage', 'Parts'),
    ...linesOf((name) => name === 'Direct Labor', 'Labor'),
    ...['Fee:', 'Other', 'Tax'].flatMap((kind) => linesOf((name) => name.startsWith(kind))),
    ...totalBesideEstimate(totalOf(...costs.values()), estimate),
  ]
}

/** What the vendor has charged, task by task. */
async function readVendorCosts(workOrderId: number): Promise<CostLine[]> {
  type Kind = 'externalPartCost' | 'externalLaborCost' | 'externalTaxCost' | 'totalCost'
  const [{ data: tasks }, estimate] = await Promise.all([
    ApiService.fetchItemList<Record<Kind, Amount>[]>('analytics', 'workorderhistory', {
      filter: allOf(equals('workOrderId', workOrderId)),
    }),
    readEstimate(workOrderId),
  ])
  const costOf = (kind: Kind) => totalOf(...tasks.map((task) => task[kind]))
  // These lines appear even at zero. The total comes from a field of its own, so it need not equal
  // the sum of the three lines above it.
  return [
    { name: 'Parts', amount: costOf('externalPartCost') },
    { name: 'Labor', amount: costOf('externalLaborCost') },
    { name: 'Tax', amount: costOf('externalTaxCost') },
    ...totalBesideEstimate(costOf('totalCost'), estimate),
  ]
}

/** What an open internal order has cost so far, task by task. */
async function readCostsSoFar(workOrderId: number): Promise<CostLine[]> {
  const { data: tasks } = await ApiService.fetchItemList<{ taskId: number }[]>('maintenance', 'tasks', {
    filter: allOf(equals('workRequest.workOrderId', workOrderId)),
  })
  // The pairs keep the order of the tasks, and `as const` keeps each a tuple, so that parts and
  // labor can be picked apart below. One failed request fails the whole reading.
  const work = await Promise.all(
    tasks.map(({ taskId }) => Promise.all([fetchPartUsages(taskId), fetchLabor(taskId)] as const)),
  )
  const decimals = priceDecimals()
  // The price is rounded usage by usage. With two decimals, 0.333 × 2 = 0.666 counts as 0.67, so
  // three such usages come to 2.01, where rounding the sum would give 2.00.
  const parts = totalOf(
    ...work.flatMap(([usages]) =>
      usages.map((usage) => rounded(usage.unitCost * usage.quantity, decimals) + partExtras(usage)),
    ),
  )
  const labor = totalOf(...work.flatMap(([, stretches]) => stretches.map((one) => one.total + laborExtras(one))))
  if (!parts && !labor) return []
  return [
    { name: 'Parts', amount: rounded(parts, decimals) },
    { name: 'Labor', amount: rounded(labor, 2) },
    { name: 'Total Cost', amount: rounded(parts + labor, decimals) },
  ]
}

/**
 * Several estimates add up, such as 200 and 50 to 250. Zero stands for no estimate.
 */
async function readEstimate(workOrderId: number) {
  const { data } = await ApiService.fetchItemList<{ estimatedCost: Amount }[]>('maintenance', 'workestimates', {
    filter: allOf(equals('workOrderId', workOrderId)),
  })
  return totalOf(...data.map(({ estimatedCost }) => estimatedCost))
}

function totalBesideEstimate(total: number, estimate: number): CostLine[] {
  const lines = [{ name: 'Total Cost', amount: total }]
  if (estimate) lines.push({ name: 'Estimated Cost', amount: estimate })
  // Rounding first keeps tiny floating-point remainders from showing as a difference. A total of
  // 210 against 250 gives -40, shown as 'Cost Under Estimate' with 40; equal amounts add no such
  // line.
  const excess = rounded(total - estimate, priceDecimals())
  if (estimate && excess) {
    lines.push({ name: `Cost ${excess > 0 ? 'Over' : 'Under'} Estimate`, amount: Math.abs(excess) })
  }
  return lines
}
