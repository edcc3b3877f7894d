// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

/**
 * The braceless arrow would hand its value to Vitest, which runs a function returned from
 * beforeEach as a cleanup after the test. The void drops the caller, so it is not run that way.
 */
let call: ReturnType<typeof callerOf>
beforeEach(() => void (call = callerOf(createService(), 'maya.okafor')))

/**
 * Typing each value as a number lets the tests do sums without casts. Nothing checks this at run
 * time, and the filters below also compare text and null.
 */
type Row = Record<string, number>
/**
 * Each condition becomes one equality test: { taskId: 5 } gives filters: [{ field: 'taskId',
 * operator: 'eq', value: 5 }]. A dotted key goes through unchanged as a path to a related record.
 */
const where = (conditions: object) => ({
  filter: { filters: Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value })) },
})
const list = async (path: string, conditions: object): Promise<Row[]> =>
  (await call('GET', path, { query: where(conditions) })).data
/**
 * An identifier that matches nothing makes [0] undefined, so the test stops here with a TypeError
 * instead of going on without an id.
 */
const order = async (workOrderIdentifier: string) =>
  (await list('maintenance/workorders', { workOrderIdentifier }))[0].workOrderId
/**
 * The body carries nothing but the new dispositionId, so whatever else changes on the record is
 * the service's doing.
 */
const move = async (kind: string, id: number, dispositionName: string) => {
  const [{ dispositionId }] = await list('entities/dispositions', { dispositionName })
  return call('PUT', `maintenance/${kind}/${id}/update`, { body: { dispositionId } })
}

/** Work requests for one truck that nobody has done anything about yet. */
const openRequests = () =>
  list('maintenance/workrequests', { workOrderId: null, 'asset.primaryAssetIdentifier': '2203', pmIntervalId: null })

it('makes one estimate of a request, and one order of that, which takes all its requests along', async () => {
  // Two different requests are needed: the first becomes the estimate, the second is tied to it by
  // hand further down.
  const [request, another] = await openRequests()
  const estimating = `maintenance/workestimates/createWorkEstimateFromWorkRequest?workRequestId=${request.workRequestId}`
  const { workEstimateId, assetId } = (await call('POST', estimating)).data
  expect(assetId).toBe(request.assetId)
  // The same call once more must be refused, since the request already has its estimate.
  expect((await call('POST', estimating)).status).toBe(400)

  // Without this second mapping the estimate would cover one request, and the test could not tell
  // whether the order takes all of them.
  const mapping = { workRequestId: another.workRequestId, workEstimateId }
  await call('POST', 'maintenance/workrequestworkestimatemappings/create', { body: mapping })
  const ordering = `maintenance/workorders/createWorkOrderFromWorkEstimate?workEstimateId=${workEstimateId}`
  const { workOrderId } = (await call('POST', ordering)).data
  expect((await call('POST', ordering)).status).toBe(400)
  expect(await list('maintenance/workrequests', { workOrderId })).toHaveLength(2)
  // Tasks have no order of their own in this filter; they are reached through their request, one
  // task for each of the two.
  expect(await list('maintenance/tasks', { 'workRequest.workOrderId': workOrderId })).toHaveLength(2)
})

it('makes one external order of a request, and one purchase order of that', async () => {
  const [{ workRequestId }] = await openRequests()
  const path = `maintenance/workorders/createWorkOrderFromWorkRequest?workRequestId=${workRequestId}`
  // The type and the vendor store go along as query parameters, and the next expectation checks
  // that they end up on the order.
  const made = await call('POST', `${path}&workOrderTypeId=2&vendorStoreId=1`)
  expect(made.data).toMatchObject({ workOrderTypeId: 2, vendorStoreId: 1 })
  expect((await call('POST', path)).status).toBe(400)

  const { workOrderId } = made.data
  const purchasing = `procurement/purchaseorders/CreatePurchaseOrderFromWorkOrder?workOrderId=${workOrderId}`
  const { purchaseOrderId } = (await call('POST', purchasing)).data
  expect((await call('POST', purchasing)).status).toBe(400)
  expect((await call('GET', `maintenance/workorders/${workOrderId}`)).data).toMatchObject({ purchaseOrderId })
  // In toMatchObject an array must also agree in length, so this says that the purchase order is
  // on this one request and no other.
  expect(await list('maintenance/workrequests', { purchaseOrderId })).toMatchObject([{ workRequestId }])
})

/**
 * Gives [parts, labor] as booked for an order. Parts are reached through the inventory transaction
 * of their usage, labor through its time segment. Taking the debit lines alone counts one side of
 * each entry, and an order without lines gives [0, 0].
 */
const booked = async (id: number) => {
  const by = 'financialTransactionHeader'
  const usage = `${by}.inventoryTransactionDetail.inventoryTransactionHeader.taskPartUsage.task.workRequest.workOrderId`
  const lines = await Promise.all(
    [usage, `${by}.timeSegment.task.workRequest.workOrderId`].map((path) =>
      list('accounting/financialtransactiondetails', { [path]: id, 'financialTransactionDetailType.name': 'Debit' }),
    ),
  )
  return lines.map((some) => some.reduce((sum, line) => sum + line.transactionCurrencyValue, 0))
}

// The second item of each case works out what parts should still cost: all of it when the order is
// completed, nothing when it is not needed, because updateWorkOrder then puts them back in stock.
it.each([
  ['Completed', (parts: number) => parts],
  ['Not Needed', () => 0],
])('books the labor of an order that is %s, and the parts that were not returned', async (state, remaining) => {
  const workOrderId = await order('WO-1005')
  // The expected sums come from this one task while booked covers the whole order, so WO-1005 must
  // have no other task with parts or labor.
  const [{ taskId }] = await list('maintenance/tasks', { 'workRequest.workOrderId': workOrderId })
  const parts = (await list('maintenance/taskpartusages', { taskId })).reduce((sum, one) => sum + one.totalCost, 0)
  const labor = (await list('analytics/laborwithcost', { taskId })).reduce(
    (sum, one) => sum + one.total + one.feeCost,
    0,
  )
  // If parts or labor were zero, the comparisons below could pass without proving anything. The
  // zeros show that nothing is booked before the order is closed.
  expect([parts > 0, labor > 0, await booked(workOrderId)]).toEqual([true, true, [0, 0]])

  await move('workorders', workOrderId, state)
  expect(await booked(workOrderId)).toEqual([expect.closeTo(remaining(parts)), expect.closeTo(labor)])
  const [{ totalCost }] = await list('analytics/workorderhistory', { workOrderId })
  expect(totalCost).toBeCloseTo(remaining(parts) + labor)
})

it('takes the asset of a new order out of service when asked to', async () => {
  const body = { assetId: 3, siteId: 1, workOrderTypeId: 1 }
  const outOfService = { assetId: 3, 'disposition.dispositionName': 'Out of Service' }
  await call('POST', 'maintenance/workorders/create', { body })
  // Also proves that the asset was not out of service to begin with, so the one match further down
  // comes from the parameter.
  expect(await list('assets/assets', outOfService)).toHaveLength(0)
  await call('POST', 'maintenance/workorders/create?deactivateAsset=true', { body })
  expect(await list('assets/assets', outOfService)).toHaveLength(1)
})

it('misses the reading of a planned service until somebody has taken it', async () => {
  const workOrderId = await order('WO-1032')
  // The path has capitals where the action's key is in lower case, so this call also depends on
  // routes being matched without regard to case.
  const isMissing = async () =>
    (await call('GET', `maintenance/workOrders/${workOrderId}/CheckMissingRequiredMeterReadings`)).data
  expect(await isMissing()).toBe(true)

  const [{ taskId, workRequestId }] = await list('maintenance/tasks', { 'workRequest.workOrderId': workOrderId })
  // The workOrderId is what ends the missing state, because the check looks for a reading that
  // names the order.
  const reading = {
    meterReadingId: 0,
    meterAssociationId: 18,
    reading: 126_000,
    readingTime: '2027-01-04',
    workOrderId,
  }
  // The task brings its request along, so one call saves the task, the request's description and
  // the reading.
  const task = { taskId, notes: 'Done', workRequest: { workRequestId, description: 'Serviced' } }
  await call('PUT', `maintenance/tasks/${taskId}/updatetask`, { body: { task, meterReading: reading } })
  expect(await isMissing()).toBe(false)
  expect(
    await list('maintenance/tasks', { taskId, notes: 'Done', 'workRequest.description': 'Serviced' }),
  ).toHaveLength(1)
})

it('says that somebody is at work on a request, and counts the next service from the one that was done', async () => {
  const [request] = await list('maintenance/workrequests', { 'workOrder.workOrderIdentifier': 'WO-1032' })
  const { workRequestId, assetId, pmIntervalId } = request
  const state = async () =>
    (await call('GET', `maintenance/workrequests/${workRequestId}`, { query: { expands: ['Disposition'] } })).data
      .disposition.dispositionName
  // Puts the request at a known start, so that 'In Progress' below can only come from the change
  // to its task.
  await move('workrequests', workRequestId, 'Requested')
  const [{ taskId }] = await list('maintenance/tasks', { workRequestId })
  const [{ dispositionId }] = await list('entities/dispositions', { dispositionName: 'In Progress' })
  await call('PUT', `maintenance/tasks/${taskId}/updatetask`, { body: { task: { taskId, dispositionId } } })
  expect(await state()).toBe('In Progress')

  const planned = async () => (await list('maintenance/pmintervalassociations', { assetId, pmIntervalId }))[0]
  const before = await planned()
  await move('workrequests', workRequestId, 'Completed')
  const after = await planned()
  expect(after.initialLastCompletionValue).toBeGreaterThan(before.initialLastCompletionValue)
  // The due value must move exactly as far as the last completion: if that goes from 100 to 130,
  // the next service is due 30 later than before.
  expect(after.intervalDueValue - before.intervalDueValue).toBe(
    after.initialLastCompletionValue - before.initialLastCompletionValue,
  )
})
