// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

// The steps work on one stock of 5 and build on each other, so a changed number shifts those after
// it.
it('moves the stock by what tasks use, never below nothing, and takes back what was not needed', async () => {
  const call = callerOf(createService(), 'maya.okafor')
  // Turns `{ quantity: 5 }` into one `eq` filter. A key may also be a path through references, as
  // for the task below.
  const where = (conditions: object) => ({
    query: {
      filter: { filters: Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value })) },
    },
  })
  const [stock] = (await call('GET', 'inventory/partinventories', where({ quantity: 5 }))).data
  const { partInventoryId, partId, partStoreId } = stock
  const left = async () => (await call('GET', `inventory/partinventories/${partInventoryId}`)).data.quantity
  const [measure] = (await call('GET', 'measures/measures', where({ measureName: 'Pair' }))).data
  const [task] = (
    await call('GET', 'maintenance/tasks', where({ 'workRequest.workOrder.workOrderIdentifier': 'WO-1005' }))
  ).data

  // Without a `measureId` the quantity counts in the part's own measure, which the changes below
  // depend on.
  const body = (quantity: number, measureId?: number) => ({
    taskId: task.taskId,
    partStoreId,
    transactionDate: '2027-01-01T12:00:00Z',
    inventoryTransactionHeaderId: 0,
    inventoryTransactionDetailModels: [{ inventoryTransactionDetailId: 0, partId, quantity, measureId }],
  })
  const path = 'maintenance/taskpartusages'
  const create = (quantity: number) =>
    call('POST', `${path}/createwithinventorytransaction`, { body: body(quantity, measure.measureId) })
  // Three pairs are 6 parts, more than the 5 there are, and 0.75 of a pair is one and a half
  // parts, which cannot be counted out. Neither refusal may touch the stock.
  expect([(await create(3)).status, (await create(0.75)).status, await left()]).toEqual([400, 400, 5])
  const { data: used } = await create(2)
  expect(await left()).toBe(1)

  const change = (id: number, quantity: number) =>
    call('PUT', `${path}/${id}/updatewithinventorytransaction`, { body: body(quantity) })
  // Half a pair is one whole part, so it is accepted and takes the last one. The change to 0 puts
  // it back.
  const { taskPartUsageId: mistake } = (await create(0.5)).data
  await change(mistake, 0)
  // A use that was taken back stays closed to changes, though the one part asked for is in stock.
  expect([(await change(mistake, 1)).status, await left()]).toEqual([400, 1])
  const update = (quantity: number) => change(used.taskPartUsageId, quantity)
  // These are single parts now. The use holds 4 already, so 6 would need 2 more with 1 left, while
  // 5 needs just that one.
  expect([(await update(6)).status, await left()]).toEqual([400, 1])
  await update(5)
  expect(await left()).toBe(0)

  const [{ dispositionId }] = (await call('GET', 'entities/dispositions', where({ dispositionName: 'Not Needed' })))
    .data
  const [{ workOrderId }] = (await call('GET', 'maintenance/workorders', where({ workOrderIdentifier: 'WO-1005' })))
    .data
  // The new disposition of the work order gives back all 5 parts of the use, which cannot be
  // changed afterwards.
  await call('PUT', `maintenance/workorders/${workOrderId}/update`, { body: { dispositionId } })
  expect(await left()).toBe(5)
  expect((await update(1)).status).toBe(400)
})

it('deletes a task only after its parts are back in stock', async () => {
  const call = callerOf(createService(), 'maya.okafor')
  // Which part it is does not matter here, as long as one can be taken.
  const [{ partId, partStoreId }] = (await call('GET', 'inventory/partinventories')).data
  const requested = { filters: [{ field: 'disposition.dispositionName', operator: 'eq', value: 'Requested' }] }
  const [{ workRequestId }] = (await call('GET', 'maintenance/workrequests', { query: { filter: requested } })).data
  const { taskId } = (await call('POST', 'maintenance/tasks/create', { body: { name: 'Look', workRequestId } })).data

  const body = (quantity: number) => ({
    taskId,
    partStoreId,
    transactionDate: '2027-01-01T12:00:00Z',
    inventoryTransactionDetailModels: [{ partId, quantity }],
  })
  const path = 'maintenance/taskpartusages'
  const { data: used } = await call('POST', `${path}/createwithinventorytransaction`, { body: body(1) })
  const remove = async () => (await call('DELETE', `maintenance/tasks/${taskId}/delete`)).status
  // The used part holds the task. Setting its quantity to 0 puts the part back and frees the task.
  expect(await remove()).toBe(400)
  await call('PUT', `${path}/${used.taskPartUsageId}/updatewithinventorytransaction`, { body: body(0) })
  expect(await remove()).toBe(200)
})

it('changes quantities by movements alone: each line says how many there are, and a transfer takes what it brings', async () => {
  const call = callerOf(createService(), 'piotr.zielak')
  // The second stock in the list has 6 parts, and the amounts below start from there.
  const [, { partInventoryId, partId, partStoreId }] = (await call('GET', 'inventory/partinventories')).data
  const path = 'inventory/inventorytransactionheaders'
  const left = async () => (await call('GET', `inventory/partinventories/${partInventoryId}`)).data.quantity
  expect(await left()).toBe(6)
  // The 99 is dropped and not refused, as `updateStock` removes the quantity before it stores the
  // rest.
  await call('PUT', `inventory/partinventories/${partInventoryId}/update`, { body: { quantity: 99, isStocked: false } })
  expect(await left()).toBe(6)

  const [{ dispositionId }] = (await call('GET', 'entities/dispositions')).data
  const movement = { dispositionId, transactionDate: '2027-01-01T12:00:00Z', notes: null }
  const kept = { ...movement, partStoreId, inventoryTransactionTypeId: 1, inventoryTransactionReasonId: 14 }
  const { data: header } = await call('POST', `${path}/create`, { body: kept })
  const { inventoryTransactionHeaderId } = header
  const adjust = (quantity: number | null) =>
    call('POST', 'inventory/inventorytransactiondetails/createadjustmentdetail', {
      body: { inventoryTransactionHeaderId, partId, quantity, detailDate: '2027-01-01T12:00:00Z' },
    })
  expect([(await adjust(2.5)).status, (await adjust(-1)).status, await left()]).toEqual([400, 400, 6])
  // An adjustment states the new count: 9 replaces the 6 and is not added to it.
  await adjust(9)
  expect(await left()).toBe(9)

  const move = async (transferToPartStoreId: number, quantity: number) => {
    const inventoryTransactionDetailModels = [{ partId, quantity }]
    const places = { transferFromPartStoreId: partStoreId, transferToPartStoreId }
    const inventoryTransactionReasonName = 'General Transfer'
    const body = { ...movement, ...places, inventoryTransactionReasonName, inventoryTransactionDetailModels }
    return [(await call('POST', `${path}/createtransfer`, { body })).status, await left()]
  }
  // A transfer to the same storeroom is refused, and so is one of 10 with 9 there. Moving 4 leaves
  // 5. The next id is taken to be that of another storeroom.
  expect(await move(partStoreId, 1)).toEqual([400, 9])
  expect(await move(partStoreId + 1, 10)).toEqual([400, 9])
  expect(await move(partStoreId + 1, 4)).toEqual([200, 5])
})
