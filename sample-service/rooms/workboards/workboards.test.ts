// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

/**
 * A property has the type number and Row[] at once, so the tests can read the same loose row as an
 * id or as a list without casting.
 */
type Row = Record<string, number> & { [list: string]: Row[] }

/** One board as this person sees it, with a way to find a row and to move what stands there. */
const open = (username: string, area: string, page: string, key: string) => {
  const call = callerOf(createService(), username)
  // Filters on the field that names the row for this test, such as partStoreId. The moves send it
  // too, so their answer holds the wanted row at data[0] and not some other board.
  const where = (value: unknown) => ({ filter: { logic: 'and', filters: [{ field: key, operator: 'eq', value }] } })
  const row = async (value: unknown): Promise<Row> =>
    (await call('GET', `${area}/workboard/${page}`, { query: where(value) })).data[0]
  /** Answers with the row as it is then, or with the words of a refusal. */
  const move = async (action: string, ids: object, value: unknown, body?: unknown) => {
    const parameters = new URLSearchParams(Object.entries(ids).map(([name, id]) => [name, String(id)]))
    // The verb follows from the action's name, matching the route table: UpdateWorkOrderToReview
    // is a PUT, CreateWorkOrderFromWorkRequest a POST.
    const method = action.startsWith('Update') ? 'PUT' : 'POST'
    const { status, data } = await call(method, `${area}/workboard/${action}?${parameters}`, {
      query: where(value),
      body,
    })
    // Refusals come back as plain text instead of throwing, so a test can compare the message
    // directly.
    return status === 200 ? data[0] : data.friendlyMessage
  }
  return { call, row, move }
}

/**
 * Gives texts such as "WO-1001 Review". Object() turns a missing disposition into an empty object,
 * so the comparison fails with a readable text instead of a type error.
 */
const standing = (row: Row, list: string, identifier: string) =>
  row[list].map((tile) => `${tile[identifier]} ${Object(tile.disposition).dispositionName}`)

it('takes work from the request to the order, and completes that when nothing is left to do', async () => {
  const bus = '2103'
  const { call, row, move } = open('maya.okafor', 'maintenance', 'GetAssetsOpenWork', 'primaryAssetIdentifier')
  // Relies on this bus starting with exactly four requests: two go into an estimate, and the
  // checks further down expect just the other two to remain.
  const [first, second, third, last] = (await row(bus)).workRequests.map(({ workRequestId }) => workRequestId)
  // Looks a disposition up by its name together with its status, so Completed has to be asked for
  // with Closed, while Approved and In Progress use the default Open.
  const named = async (dispositionName: string, status = 'Open') => {
    const asked = { dispositionName, 'status.name': status }
    const filters = Object.entries(asked).map(([field, value]) => ({ field, operator: 'eq', value }))
    const query = { filter: { filters } }
    return (await call('GET', 'entities/dispositions', { query })).data[0].dispositionId
  }

  const { workEstimates } = await move('CreateWorkEstimateFromWorkRequest', { workRequestId: first }, bus)
  const { workEstimateId } = workEstimates.at(-1)
  const joined = await move('UpdateWorkEstimateWithWorkRequest', { workRequestId: second, workEstimateId }, bus)
  // The first two requests now belong to an open estimate, which takes them out of the request
  // column.
  expect(joined.workRequests.map((one: Row) => one.workRequestId)).toEqual([third, last])
  expect(joined.workEstimates.at(-1).workRequestWorkEstimateMappings).toHaveLength(2)

  // Approved is the first step the board shows; an order still waiting for approval would not
  // appear in the answer.
  const approved = { workEstimateId, dispositionId: await named('Approved') }
  const [order] = (await move('CreateWorkOrderFromWorkEstimate', approved, bus)).workOrders
  const started = { workRequestId: third, dispositionId: await named('In Progress') }
  const { workOrderId } = (await move('CreateWorkOrderFromWorkRequest', started, bus)).workOrders[1]
  const both = await move('UpdateWorkOrderWithWorkRequest', { workRequestId: last, workOrderId }, bus)
  // toMatchObject compares the length of arrays, so this also proves that no request is left, that
  // there are exactly two orders, and that the second holds both the third and the last request.
  expect(both).toMatchObject({ workRequests: [], workOrders: [{ workRequests: {} }, { workRequests: [{}, {}] }] })

  const id = { workOrderId: order.workOrderId }
  const reviewed = await move('UpdateWorkOrderToReview', id, bus)
  const identifier = order.workOrderIdentifier
  expect(standing(reviewed, 'workOrders', 'workOrderIdentifier')[0]).toBe(`${identifier} Review`)
  // Being in Review is not enough: the requests and tasks behind the order are still open, and the
  // refusal names them.
  expect(await move('UpdateWorkOrderToComplete', id, bus)).toMatch(/Still open: .*Brakes squeal/)

  const dispositionId = await named('Completed', 'Closed')
  const [{ workRequests }] = reviewed.workOrders
  // Tasks have no order of their own to filter by, so the filter reaches through their request.
  const query = { filter: { filters: [{ field: 'workRequest.workOrderId', operator: 'eq', value: id.workOrderId }] } }
  const { data: tasks } = await call('GET', 'maintenance/tasks', { query })
  const finish = (path: string) => call('PUT', `maintenance/${path}/update`, { body: { dispositionId } })
  // Both kinds must be closed, since completing an order looks at its tasks and at its requests.
  for (const { taskId } of tasks) await finish(`tasks/${taskId}`)
  for (const { workRequestId } of workRequests) await finish(`workrequests/${workRequestId}`)
  const done = await move('UpdateWorkOrderToComplete', id, bus)
  // The order is still on the board because it was completed today.
  expect(standing(done, 'workOrders', 'workOrderIdentifier')[0]).toBe(`${identifier} Completed`)
  expect(await move('UpdateWorkOrderToInProgress', id, bus)).toContain('closed already')
})

it('takes purchases from the requisition to the paid receipt', async () => {
  const { row, move } = open('piotr.zielak', 'procurement', 'GetPartStoresPartsToOrder', 'partStoreId')
  const storeroom = 1
  // Kept as the baseline: the counts below are compared with it, so the test does not depend on
  // how much the storeroom starts with.
  const before = await row(storeroom)
  const requisition = before.purchaseRequisitions.at(-1) ?? {}
  const { purchaseRequisitionId, purchaseRequisitionItems: lines } = requisition

  // The body changes the first line to 3 and leaves the second as it was. The receipt is checked
  // for both quantities later, which shows that they travel from requisition to order to receipt.
  const ordered = await move('CreatePurchaseOrderFromPurchaseRequisition', { purchaseRequisitionId }, storeroom, [
    { ...lines[0], quantity: 3 },
    lines[1],
  ])
  expect(ordered.purchaseRequisitions).toHaveLength(before.purchaseRequisitions.length - 1)
  const { purchaseOrderId, vendorStore } = ordered.purchaseOrders.at(-1)
  expect(vendorStore.name).toBe('Oakridge Truck Service')

  const received = await move('createPurchaseReceiptFromPurchaseOrder', { purchaseOrderId }, storeroom)
  // Ordering added one order and receiving took it off again, so the count is back at the
  // baseline.
  expect(received.purchaseOrders).toHaveLength(before.purchaseOrders.length)
  const { purchaseReceiptId, purchaseReceiptParts } = received.purchaseReceipts.at(-1)
  expect(purchaseReceiptParts).toMatchObject([{ quantity: 3 }, { quantity: lines[1].quantity }])
  // The same order cannot be received twice.
  expect(await move('createPurchaseReceiptFromPurchaseOrder', { purchaseOrderId }, storeroom)).toContain(
    'still on order',
  )

  const payable = await move('UpdatePurchaseReceiptToOkToPay', { purchaseReceiptId }, storeroom)
  expect(standing(payable, 'purchaseReceipts', 'purchaseReceiptIdentifier').at(-1)).toMatch(/OK to Pay$/)
  const paid = await move('UpdatePurchaseReceiptToClosed', { purchaseReceiptId }, storeroom)
  // A closed receipt leaves the board, so this count returns to the baseline as well.
  expect(paid.purchaseReceipts).toHaveLength(before.purchaseReceipts.length)
  expect(await move('UpdatePurchaseReceiptToClosed', { purchaseReceiptId: 1 }, storeroom)).toContain('not complete yet')
})

it('adds a requisition to an order of the same vendor', async () => {
  const { call, row, move } = open('piotr.zielak', 'procurement', 'GetPartStoresPartsToOrder', 'partStoreId')
  const { purchaseRequisitions, purchaseOrders } = await row(1)
  const { purchaseRequisitionId, purchaseRequisitionItems } = purchaseRequisitions.at(-1) ?? {}
  // Depends on the order of the sample data: the first purchase order is from another vendor, the
  // second from the requisition's own.
  const [otherVendor, sameVendor] = purchaseOrders
  const join = ({ purchaseOrderId }: Row) =>
    move('UpdatePurchaseOrderFromPart', { purchaseRequisitionId, purchaseOrderId }, 1)
  expect(await join(otherVendor)).toContain('different vendors')

  const query = {
    filter: { filters: [{ field: 'purchaseOrderId', operator: 'eq', value: sameVendor.purchaseOrderId }] },
  }
  const count = async () => (await call('GET', 'procurement/purchaseorderitems', { query })).data.length
  const lines = await count()
  // One fewer than at the start, although join ran twice: the refused attempt for the other vendor
  // left the requisition where it was.
  expect((await join(sameVendor)).purchaseRequisitions).toHaveLength(purchaseRequisitions.length - 1)
  // The requisition's lines are added to those of the order, one for one, and not merged into
  // them.
  expect(await count()).toBe(lines + purchaseRequisitionItems.length)
  expect(await join(sameVendor)).toContain('has a purchase order already')
})

it('keeps services with the first storeroom at their site', async () => {
  const { row, move } = open('piotr.zielak', 'procurement', 'GetPartStoresPartsToOrder', 'site.name')
  const site = 'Airport Garage'
  const { partStoreId, purchaseRequisitions } = await row(site)
  const [{ purchaseRequisitionId }] = purchaseRequisitions
  const ordered = await move('CreatePurchaseOrderFromPurchaseRequisition', { purchaseRequisitionId }, site)
  // The answer is still the same storeroom's row, now with an empty requisition column and one
  // order of purchase type 2. The exact lists mean that the site began with one requisition and no
  // orders.
  expect(ordered).toMatchObject({ partStoreId, purchaseRequisitions: [], purchaseOrders: [{ purchaseTypeId: 2 }] })
})

it('asks for what a storeroom runs out of, as much as is missing', async () => {
  const { call, row, move } = open('piotr.zielak', 'procurement', 'GetPartStoresPartsToOrder', 'partStoreId')
  const { data } = await call('GET', 'inventory/partinventories', { query: { amount: 1 } })
  const [{ partInventoryId, partStoreId, partId, quantity }] = data
  // Sets the minimum just above the stock, so that 4 are missing. With 10 in stock the levels
  // become 14 and 19, and the requisition below asks for 4: it fills up to the minimum, not to the
  // maximum.
  const level = { partInventoryId, minimumQuantity: quantity + 4, maximumQuantity: quantity + 9 }
  await call('POST', 'inventory/partrestocklevels/setsingle', { body: level })
  expect((await row(partStoreId)).partInventories).toMatchObject([{ partId, partRestockLevels: { length: 12 } }])

  const begun = await move('CreatePurchaseRequisitionFromPart', { partId, partStoreId }, partStoreId)
  const { purchaseRequisitionId, purchaseRequisitionItems } = begun.purchaseRequisitions.at(-1)
  expect(purchaseRequisitionItems).toMatchObject([{ partId, quantity: 4 }])
  // Part ids are numbers in sequence, so the next one is simply a different part to add to the
  // same requisition.
  await move('UpdatePurchaseRequisitionFromPart', { partId: partId + 1, purchaseRequisitionId }, partStoreId)
  const [other] = (await row(partStoreId)).purchaseOrders
  await move('UpdatePurchaseOrderFromPart', { partId, purchaseOrderId: other.purchaseOrderId }, partStoreId)

  // What has arrived is in stock.
  const received = await move('CreatePurchaseReceiptFromPart', { partId, partStoreId }, partStoreId)
  // The receipt brings the stock up to the minimum, so the part no longer counts as running out.
  expect(received.partInventories).toEqual([])
  const approved = await move('UpdatePurchaseRequisitionToApproved', { purchaseRequisitionId }, partStoreId)
  expect(approved.purchaseRequisitions).toHaveLength(begun.purchaseRequisitions.length - 1)
})
