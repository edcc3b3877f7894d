// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

/**
 * Each entry becomes a test for equality. A dotted field such as `part.description` reaches into a
 * related record.
 */
const where = (conditions: object) => ({
  query: {
    filter: { filters: Object.entries(conditions).map(([field, value]) => ({ field, operator: 'eq', value })) },
  },
})

it('moves the stock with each usage, prices what comes out of it, and takes both back', async () => {
  const service = createService()
  const [dana, piotr] = ['dana.reyes', 'piotr.zielak'].map((name) => callerOf(service, name))
  // The same part lies in two storerooms, 8000 in the first and 2500 in the second. The checks
  // below rely on that order.
  const [stock, other] = (
    await dana('GET', 'inventory/partinventories', where({ 'part.description': 'Diesel, In House' }))
  ).data
  const [{ vendorStoreId }] = (await dana('GET', 'procurement/vendorstores', where({ name: 'Tollgate Harbor' }))).data
  const [{ assetId }] = (await dana('GET', 'assets/assets', where({ primaryAssetIdentifier: '2203' }))).data
  const left = async () =>
    (await dana('GET', 'inventory/partinventories', where({ partId: stock.partId }))).data.map(
      ({ quantity }: { quantity: number }) => quantity,
    )

  const body = (quantity: number, more: object = {}, totalCost: number | null = null) => ({
    assetId,
    isFueling: true,
    inHouse: true,
    personId: 1,
    partStoreId: stock.partStoreId,
    transactionDate: '2027-01-01T12:00:00.000',
    inventoryTransactionDetailModels: [{ partId: stock.partId, quantity, totalCost }],
    ...more,
  })
  const path = 'fluidusages/fluidusages'
  const create = (sent: object) => dana('POST', `${path}/createWithInventoryTransaction`, { body: sent })
  // 9000 is more than the 8000 in stock, and 0 is no quantity. Neither may change the stock.
  expect([(await create(body(9000))).status, (await create(body(0))).status, await left()]).toEqual([
    400,
    400,
    [8000, 2500],
  ])

  const { fluidUsageId, inventoryTransactionHeaderId } = (await create(body(40))).data
  const costs = async () => {
    const lines = await dana('GET', 'inventory/inventorytransactiondetails', where({ inventoryTransactionHeaderId }))
    return lines.data.map(({ totalCost }: { totalCost: number }) => totalCost)
  }
  // No cost was sent, so the line has to carry the price of the stock itself.
  expect([await left(), await costs()]).toEqual([[7960, 2500], [40 * stock.fifoCost]])

  const update = (sent: object) => dana('PUT', `${path}/${fluidUsageId}/updateWithInventoryTransaction`, { body: sent })
  // The 40 go back to the first storeroom and 50 leave the second: 2500 becomes 2450.
  await update(body(50, { partStoreId: other.partStoreId }))
  // The first is refused for want of stock, the second for its missing person. By then the old 50
  // have been put back, so they must be taken again.
  for (const refused of [body(9000), body(40, { personId: null })]) {
    expect([(await update(refused)).status, await left()]).toEqual([400, [8000, 2450]])
  }
  // Bought from a vendor, the usage frees its stock and keeps the cost that was sent.
  await update(body(50, { inHouse: false, partStoreId: null, vendorStoreId }, 190))
  expect([await left(), await costs()]).toEqual([[8000, 2500], [190]])
  await update(body(10))

  const remove = (call: typeof dana) => call('DELETE', `${path}/${fluidUsageId}/deleteWithInventoryTransaction`)
  // The refused caller must not have moved the stock: the 10 are still out.
  expect([(await remove(dana)).status, await left()]).toEqual([403, [7990, 2500]])
  expect([(await remove(piotr)).status, await left(), await costs()]).toEqual([200, [8000, 2500], []])
})
