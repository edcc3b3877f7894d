/*
 * Feeds `readWorkOrderCosts` with canned rows and compares the names and amounts of its lines,
 * order included. The table goes through the books, the vendor's charges and the costs so far,
 * with estimates that are absent, met, missed or undercut. Rows are picked by resource name alone,
 * so filters are not checked and two tasks get the same parts and labor.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { readWorkOrderCosts } from './workOrderCosts'

beforeEach(() => setActivePinia(createPinia()))

const booked = (detailName: string, transactionCurrencyValue: number) => ({ detailName, transactionCurrencyValue })
/**
 * Equal names add up: parts 100 + 10 and labor 30 + 50. 'Discount' gets no line of its own but
 * counts in the total, 110 + 80 + 5 + 10 + 5 = 210.
 */
const books = [
  booked('Tax', 10),
  booked('Direct Labor', 30),
  booked('Part Usage', 100),
  booked('Fee: "Disposal"', 5),
  booked('Direct Labor', 50),
  booked('Part Usage', 10),
  booked('Discount', 5),
]
const bookedLines = [
  ['Parts', 110],
  ['Labor', 80],
  ['Fee: Disposal', 5],
  ['Tax', 10],
  ['Total Cost', 210],
]
const nothingCharged = [
  ['Parts', 0],
  ['Labor', 0],
  ['Tax', 0],
  ['Total Cost', 0],
]
/**
 * Two of these make parts 40, labor 60 and a total of 100; the null tax counts as 0.
 */
const charged = { externalPartCost: 20, externalLaborCost: 30, externalTaxCost: null, totalCost: 50 }
/**
 * For one task, 0.125 × 3 = 0.375 is rounded to 0.38 before the tax of 1 is added, so two tasks
 * make 2.76. Rounding at the end would give 2.75. Labor is 40 + 2.5 for a task, 85 for both.
 */
const usage = { taskPartUsageId: 1, unitCost: 0.125, quantity: 3, totalTaxes: 1, totalFees: null }
const labor = { total: 40, taxCost: 0, feeCost: 2.5 }

it.each([
  ['Internal', 'Closed', { financialtransactiondetails: books }, [], bookedLines],
  ['Internal', 'Closed', { financialtransactiondetails: books }, [210], [...bookedLines, ['Estimated Cost', 210]]],
  [
    'Internal',
    'Closed',
    { financialtransactiondetails: books },
    [200, 50],
    [...bookedLines, ['Estimated Cost', 250], ['Cost Under Estimate', 40]],
  ],
  [
    'Internal',
    'Closed',
    { financialtransactiondetails: books },
    [170],
    [...bookedLines, ['Estimated Cost', 170], ['Cost Over Estimate', 40]],
  ],
  ['External', 'Open', {}, [], nothingCharged],
  [
    'External',
    'Closed',
    { workorderhistory: [charged, charged] },
    [90],
    [
      ['Parts', 40],
      ['Labor', 60],
      ['Tax', 0],
      ['Total Cost', 100],
      ['Estimated Cost', 90],
      ['Cost Over Estimate', 10],
    ],
  ],
  ['Internal', 'Open', { tasks: [{ taskId: 1 }] }, [90], []],
  [
    'Internal',
    'Open',
    { tasks: [{ taskId: 1 }, { taskId: 2 }], taskpartusages: [usage], laborwithcost: [labor] },
    [90],
    [
      ['Parts', 2.76],
      ['Labor', 85],
      ['Total Cost', 87.76],
    ],
  ],
])('sums up what an order has cost: %s, %s, %o, estimated at %o', async (type, status, rows, estimates, lines) => {
  const answers: Record<string, unknown[]> = {
    ...rows,
    workestimates: estimates.map((estimatedCost) => ({ estimatedCost })),
  }
  // A resource that the case does not mention answers with an empty list.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => answer(answers[resource] ?? []))
  const order = { workOrderType: { name: type }, disposition: { status: { name: status } } }
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer(order))
  expect((await readWorkOrderCosts(7)).map(({ name, amount }) => [name, amount])).toEqual(lines)
})
