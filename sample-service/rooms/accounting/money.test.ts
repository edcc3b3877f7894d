// @vitest-environment node
import { expect, it, onTestFinished, vi } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { createService } from '../../service.ts'

const where = (conditions: object) => ({
  query: {
    filter: { filters: Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value })) },
  },
})
/**
 * Adds up the given fields over the given rows. No rows add up to 0, and a field that a row lacks
 * turns the sum into NaN before `inCents` sees it, so a misspelt name can't pass for work without
 * a cost.
 */
const sumOf = (rows: Row[], ...fields: string[]) =>
  inCents(rows.flatMap((row) => fields.map((field) => Number(row[field]))).reduce((sum, one) => sum + one, 0))

/** One work order: an oil filter for $8.40 and two stretches of work, of half an hour and of two and a half hours. */
const openOrder = async () => {
  const call = callerOf(createService(), 'maya.okafor')
  const list = async (path: string, conditions: object): Promise<Row[]> =>
    (await call('GET', path, where(conditions))).data
  // The first match is taken apart at once, so a list that finds nothing fails here with a
  // TypeError and carries no undefined ids into the later calls.
  const [{ workOrderId, assetId }] = await list('maintenance/workorders', { workOrderIdentifier: 'WO-1013' })
  const [{ taskId }] = await list('maintenance/tasks', { 'workRequest.workOrderId': workOrderId })
  const segments = await list('personnel/timesegments', { taskId })

  const move = async (dispositionName: string) => {
    const [{ dispositionId }] = await list('entities/dispositions', { dispositionName })
    await call('PUT', `maintenance/workorders/${workOrderId}/update`, { body: { dispositionId } })
  }
  const use = async (quantity: number, measureName: string, description: string) => {
    const [{ measureId }] = await list('measures/measures', { measureName })
    const [{ partId }] = await list('inventory/parts', { description })
    const [{ partStoreId }] = await list('inventory/partinventories', { partId })
    const line = { partId, quantity, measureId }
    const body = {
      taskId,
      partStoreId,
      transactionDate: '2027-01-01T12:00:00Z',
      inventoryTransactionDetailModels: [line],
    }
    await call('POST', 'maintenance/taskpartusages/createwithinventorytransaction', { body })
  }
  const path = `personnel/timesegments/${segments[0].timeSegmentId}`
  const workUntil = (endTime: string) => call('PUT', `${path}/update`, { body: { endTime } })
  const unwork = () => call('DELETE', `${path}/delete`)

  // The charts know the months of an asset, not its orders. So the sum from before the closing is
  // kept, and `totals` counts only what has come on top of it.
  const charted = async () => sumOf(await list('analytics/monthlycosts', { assetId }), 'cost')
  const before = await charted()

  /** What its summary, its report, the history of its asset and the charts say. */
  const totals = async () => {
    const header = 'financialTransactionHeader'
    // Parts and labor lie on different paths from a booking, so the lines are asked for twice.
    // Only debits count: each cost is booked as a pair with opposite signs, and both together
    // would add up to 0.
    const part = `${header}.inventoryTransactionDetail.inventoryTransactionHeader.taskPartUsage`
    const booked = await Promise.all(
      [part, `${header}.timeSegment`].map((work) =>
        list('accounting/financialtransactiondetails', {
          [`${work}.task.workRequest.workOrderId`]: workOrderId,
          'financialTransactionDetailType.name': 'Debit',
        }),
      ),
    )
    const parts = await list('maintenance/taskpartusages', { taskId, 'disposition.dispositionName': 'Used' })
    const labor = await list('analytics/laborwithcost', { taskId })
    // The first sum also holds what was taken back: those negative debits cancel the earlier
    // booking, so the second closing can be checked in the same way as the first.
    return [
      sumOf(booked.flat(), 'transactionCurrencyValue'),
      inCents(sumOf(parts, 'totalCost') + sumOf(labor, 'total', 'feeCost')),
      sumOf(await list('analytics/workorderhistory', { workOrderId }), 'totalCost'),
      inCents((await charted()) - before),
    ]
  }
  // The start is read before anything changes, so `workUntil` gets the same end however often a
  // change runs. Each case below runs its change twice.
  return { move, use, workUntil, unwork, totals, start: Date.parse(String(segments[0].startTime)) }
}
type Order = Awaited<ReturnType<typeof openOrder>>
/**
 * Hours count from the start of the first stretch. That one took half an hour, so 1.5 makes it an
 * hour longer: 85 × 1.03 = 87.55 more, and 271.65 + 87.55 = 359.20.
 */
const hoursLater = ({ start }: Order, hours: number) => new Date(start + hours * 3_600_000).toISOString()

/** 3 hours at $85 + 3 % for supplies on each stretch: 43.78 + 218.88. With the filter + 7 % tax: 8.99 more. */
const [labor, asItWas] = [262.66, 271.65]

it.each<[what: string, change: (order: Order) => Promise<unknown>, total: number, laborAlone: number]>([
  ['stays', async () => {}, asItWas, labor],
  ['takes an hour more', (order) => order.workUntil(hoursLater(order, 1.5)), 359.2, 350.21],
  ['loses a stretch of work', (order) => order.unwork(), 227.87, 218.88],
  // 12 × $6.95 + 7 %.
  ['uses a box of bulbs', (order) => order.use(1, 'Box', 'Headlight Bulb, Light Duty'), 360.89, labor],
  // 2 × $17.40 + 7 %, and $2.50 for the disposal of each gallon.
  ['uses 8 quarts of oil', (order) => order.use(8, 'Quart', 'Engine Oil'), 313.89, labor],
])('charges what an order has cost at each closing, also if it %s in between', async (_, change, total, laborAlone) => {
  const order = await openOrder()
  const all = (sum: number) => [sum, sum, sum, sum]
  await order.move('Completed')
  // Asking for the totals also books the order, as the list of transactions books before it
  // answers. So the second closing below finds bookings to compare with.
  expect(await order.totals()).toEqual(all(asItWas))
  // Closed, it takes no change.
  await change(order)
  expect(await order.totals()).toEqual(all(asItWas))

  await order.move('Review')
  await change(order)
  await order.move('Completed')
  expect(await order.totals()).toEqual(all(total))
  // The parts go back to stock. The work was done all the same.
  await order.move('Not Needed')
  expect(await order.totals()).toEqual(all(laborAlone))
})

it('books a monthly cost that begins on the 31st once a month', async () => {
  // Only Date is faked, so real timers keep running for whatever waits on them. The end date below
  // lies eleven days ahead of this clock.
  vi.useFakeTimers({ now: Date.parse('2026-05-20T12:00:00Z'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const call = callerOf(createService(), 'maya.okafor')
  const [interval] = (await call('GET', 'assets/recurringcostintervals', where({ recurringCostIntervalName: 'Month' })))
    .data
  const { recurringCostIntervalId } = interval
  const rent = { assetId: 1, description: 'Rent', cost: 45, numberOfPeriods: 12, beginsOn: '2026-03-31' }
  const { data: cost } = await call('POST', 'assets/recurringcosts/create', {
    body: { ...rent, recurringCostIntervalId },
  })
  const body = { recurringCostId: cost.recurringCostId, endDate: '2026-05-31' }
  const { data: posted } = await call('POST', 'assets/recurringcosts/postcosts', { body })
  // Each day is reckoned from the first: March 31 plus one month is cut to April 30, plus two
  // months it is May 31 again. The other nine of the twelve periods lie after the end date.
  expect(posted.map((one: Row) => one.transactionDate)).toEqual(['2026-03-31', '2026-04-30', '2026-05-31'])
})
