// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { callerOf } from '../../../caller.fixture.ts'
import { daysAgo } from '../../../daysAgo.ts'
import { createService } from '../../../service.ts'

let call: ReturnType<typeof callerOf>
// Each test gets a service of its own, so what one test receives is on order again in the next.
// The void matters: Vitest takes a function returned from beforeEach for a cleanup and would run
// it after the test, and the caller is a function.
beforeEach(() => void (call = callerOf(createService(), 'piotr.zielak')))

/**
 * Lets the tests calculate with ids, quantities and prices without casts. The compiler won't
 * notice when a field holds something else.
 */
type Row = Record<string, number>
/**
 * Every condition becomes one test for equality. An empty object gives no filters at all, which is
 * how count asks for the whole list.
 */
const list = async (path: string, conditions: object): Promise<Row[]> => {
  const filters = Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value }))
  return (await call('GET', path, { query: { filter: { filters } } })).data
}
/**
 * Takes the first match without checking that there is just one. Without a match it gives
 * undefined, and the destructuring in the tests then throws.
 */
const only = async (path: string, conditions: object) => (await list(path, conditions))[0]
const count = async (resource: string) => (await list(`procurement/${resource}`, {})).length
const totalOf = async (document: string, id: number) =>
  (await call('GET', `procurement/purchase${document}swithtotal/${id}/totalcost`)).data.totalCost

const orderedLines = async (purchaseOrderId: number) => list('procurement/purchaseorderitems', { purchaseOrderId })
const openOf = async (id: number) => (await call('GET', `procurement/purchaseorders/${id}/onorderquantities`)).data
const receive = (id: number, body: Row[]) =>
  call('POST', `procurement/purchasereceipts/CreatePurchaseReceiptFromPurchaseOrder?purchaseOrderId=${id}`, { body })

it('orders what is chosen of a requisition, once', async () => {
  const { purchaseRequisitionId } = await only('procurement/purchaserequisitions', {
    purchaseRequisitionIdentifier: 'PR-3102',
  })
  const [first, second] = await list('procurement/purchaserequisitionitems', { purchaseRequisitionId })
  const path = `procurement/purchaseorders/CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=${purchaseRequisitionId}`
  const before = await count('purchaseorders')
  const order = (...body: object[]) => call('POST', path, { body })

  // In turn: nothing chosen, a quantity of zero, a fraction, the same line twice, and a line that
  // gives no more than a part. The third starts with a good line, to show that one bad line stops
  // them all.
  const refused = [
    [],
    [{ ...first, quantity: 0 }],
    [first, { ...second, quantity: 1.5 }],
    [first, first],
    [{ partId: 1 }],
  ]
  for (const lines of refused) expect((await order(...lines)).status).toBe(400)
  // Counted after all the refusals, so an order created before its lines were checked would show
  // up here.
  expect(await count('purchaseorders')).toBe(before)

  // The first line overrides quantity and price, the second goes in as it was requested. The total
  // below is therefore 2 * 10 = 20 plus the second line at its own price.
  const { data } = await order({ ...first, quantity: 2, price: 10 }, second)
  expect(await orderedLines(data.purchaseOrderId)).toMatchObject([
    { partId: first.partId, quantity: 2, price: 10 },
    { partId: second.partId, quantity: second.quantity },
  ])
  expect(await totalOf('order', data.purchaseOrderId)).toBe(20 + second.quantity * second.price)
  // The line itself is fine and was accepted a moment ago; what stops it now is that the
  // requisition has its order.
  expect((await order(first)).status).toBe(400)
  expect(await count('purchaseorders')).toBe(before + 1)
})

it('receives parts into the storeroom of their order, and never more than is still on order', async () => {
  const { purchaseOrderId, partStoreId } = await only('procurement/purchaseorders', {
    purchaseOrderIdentifier: 'PO-7405',
  })
  const [filters, airFilters, more] = await orderedLines(purchaseOrderId)
  const stockOf = async ({ partId }: Row) => (await only('inventory/partinventories', { partStoreId, partId })).quantity
  // The order has three lines but two parts on this list, because amounts are added up per part.
  // toEqual also fixes the order of the rows.
  const open = (oil: number, air: number) => [
    { partId: filters.partId, qtyOnOrder: oil },
    { partId: airFilters.partId, qtyOnOrder: air },
  ]
  // Twelve oil filters have come before.
  expect(await openOf(purchaseOrderId)).toEqual(open(18, 8))
  const stock = await stockOf(filters)
  // Adds up what the books hold for received parts, optionally for one day or site. Earlier
  // receipts are in there too, so the test compares differences with the sum taken before.
  const booked = async (conditions: object = {}) => {
    const lines = await list('accounting/financialtransactiondetails', {
      detailName: 'Received Part',
      glCode: '1400-000',
      ...conditions,
    })
    return lines.reduce((sum, line) => sum + line.transactionCurrencyValue, 0)
  }
  const before = await booked()

  // The 10 and the 9 come to 19, one more than the 18 still open, so the lines have to be judged
  // by their sum.
  const { status } = await receive(purchaseOrderId, [
    airFilters,
    { ...filters, quantity: 10 },
    { ...more, quantity: 9 },
  ])
  // The air filters alone would have fitted, yet nothing of the refused receipt may reach the
  // stock or the order.
  expect([status, await stockOf(filters), await openOf(purchaseOrderId)]).toEqual([400, stock, open(18, 8)])
  const { data: receipt } = await receive(purchaseOrderId, [airFilters, { ...filters, quantity: 18 }])
  expect([await stockOf(filters), await openOf(purchaseOrderId)]).toEqual([stock + 18, open(0, 0)])
  expect(
    await list('inventory/inventorytransactiondetails', {
      'inventoryTransactionHeader.purchaseReceiptId': receipt.purchaseReceiptId,
    }),
  ).toHaveLength(2)

  const airCost = airFilters.quantity * airFilters.price
  // Looks twice, because reading the books must not book the receipt again.
  for (let looks = 0; looks < 2; looks++) {
    expect((await booked()) - before).toBeCloseTo(18 * filters.price + airCost)
  }

  // Whoever corrects a line corrects the stock and the books.
  const line = await only('procurement/purchasereceiptitems', {
    purchaseReceiptId: receipt.purchaseReceiptId,
    partId: filters.partId,
  })
  const correct = (quantity: number) =>
    call('PUT', `procurement/purchasereceiptitems/${line.purchaseReceiptItemId}/update`, { body: { quantity } })
  // The receipt holds 18 and nothing is left on order, so 19 would need one more than there is.
  // Going down to 5 gives 13 back to the order, as the next line expects.
  expect([(await correct(19)).status, (await correct(5)).status]).toEqual([400, 200])
  expect([await stockOf(filters), await openOf(purchaseOrderId)]).toEqual([stock + 5, open(13, 0)])
  const cost = 5 * filters.price + airCost
  expect((await booked()) - before).toBeCloseTo(cost)

  // A receipt with parts can't turn into one for services, which has no storeroom.
  const body = { purchaseTypeId: 2, partStoreId: null }
  const path = `procurement/purchasereceipts/${receipt.purchaseReceiptId}/update`
  expect((await call('PUT', path, { body })).status).toBe(400)
  expect(await stockOf(filters)).toBe(stock + 5)

  // The books follow its day and its storeroom.
  const elsewhere = await only('inventory/partstores', { siteId: receipt.siteId + 1 })
  const place = { siteId: elsewhere.siteId, partStoreId: elsewhere.partStoreId }
  const receivedDate = daysAgo(20).slice(0, 10)
  // Pairs each correction with the conditions under which the money should turn up afterwards. The
  // second pair keeps the day from the first, since that correction stays in force.
  for (const [correction, there] of [
    [{ receivedDate }, { detailDate: receivedDate }],
    [place, { detailDate: receivedDate, siteId: place.siteId }],
  ]) {
    const already = await booked(there)
    expect((await call('PUT', path, { body: correction })).status).toBe(200)
    expect((await booked(there)) - already).toBeCloseTo(cost)
    // The overall sum stays the same: the amount has moved to the new day or site and isn't booked
    // a second time.
    expect((await booked()) - before).toBeCloseTo(cost)
  }
})

it('receives each service of an order once', async () => {
  const { purchaseOrderId } = await only('procurement/purchaseorders', { purchaseOrderIdentifier: 'PO-7407' })
  // A function, so that each use reads the current state rather than the rows from the start.
  const services = () => list('maintenance/workrequestwithtotalcosts', { purchaseOrderId })
  const waiting = async () => (await services()).filter(({ yetToReceiveServices }) => yetToReceiveServices)
  const receiveServices = (body: Row[]) =>
    call(
      'POST',
      `procurement/purchasereceipts/CreatePurchaseReceiptForWorkRequests?purchaseOrderId=${purchaseOrderId}`,
      {
        body,
      },
    )
  const [done, finished, open] = await services()
  const stranger = await only('maintenance/workrequests', { workRequestName: 'WR-1043' })
  // No request, one that was received before, and one from elsewhere. The last two also contain a
  // request that could be received, and it must still be waiting afterwards.
  for (const requests of [[], [done, finished], [finished, stranger]]) {
    expect((await receiveServices(requests)).status).toBe(400)
  }
  expect(await waiting()).toHaveLength(2)

  const { data: receipt } = await receiveServices([finished])
  expect(await waiting()).toMatchObject([{ workRequestId: open.workRequestId }])
  expect(await totalOf('receipt', receipt.purchaseReceiptId)).toBe(finished.totalCost)
})

it('closes a receipt only when nothing is left on its order', async () => {
  const { purchaseOrderId } = await only('procurement/purchaseorders', { purchaseOrderIdentifier: 'PO-7405' })
  const { purchaseReceiptId } = await only('procurement/purchasereceipts', { purchaseOrderId })
  const { dispositionId } = await only('entities/dispositions', {
    dispositionName: 'Closed',
    'status.name': 'Closed',
  })
  // The same ids go to the question and to the update, so both can be held to one rule.
  const asked = `purchaseReceiptId=${purchaseReceiptId}&dispositionId=${dispositionId}`
  const check = async () =>
    (await call('GET', `procurement/purchasereceipts/checkpurchaseorderdispositionalert?${asked}`)).data
  const close = async () =>
    (await call('PUT', `procurement/purchasereceipts/${purchaseReceiptId}/update`, { body: { dispositionId } })).status
  // The array is evaluated from left to right: the check only warns with a message that names the
  // order, then the update is refused.
  expect([await check(), await close()]).toEqual([{ message: expect.stringContaining('PO-7405') }, 400])

  const [filters, airFilters] = await orderedLines(purchaseOrderId)
  await receive(purchaseOrderId, [airFilters, { ...filters, quantity: 18 }])
  // With 8 air filters and 18 oil filters received nothing is open, so the same two calls now find
  // no objection.
  expect([await check(), await close()]).toEqual([null, 200])
})
