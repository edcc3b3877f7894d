/*
 * Checks the two amounts that `partToOrderTile` adds once its details are read, with
 * `ApiService.fetchItemList` mocked so that no service answers. Each case awaits `readDetails`
 * first and hands the result to `about`, which can't count what is on order by itself.
 */
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { partToOrderTile } from './tiles'

const part = { manufacturerIdentifier: 'OF-1040', description: 'Oil Filter' }

// In the first case 10 are wanted, 3 in stock and 2 + 4 on order, which leaves 1. In the second, 5
// - 3 - 4 falls below zero and shows 0.
it.each([
  { minimum: 10, quantity: 3, requested: [2], ordered: [4], toOrder: '1', onOrder: '6' },
  { minimum: 5, quantity: 3, requested: [], ordered: [1, 3], toOrder: '0', onOrder: '4' },
  { minimum: 5, quantity: null, requested: [null], ordered: [], toOrder: '5', onOrder: '0' },
  { minimum: undefined, quantity: 0, requested: [], ordered: [], toOrder: '0', onOrder: '0' },
])('a part is ordered up to the minimum of the month: $toOrder of $minimum', async (known) => {
  const lines = (quantities: (number | null)[]) => quantities.map((quantity) => ({ quantity }))
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) =>
    answer(lines(resource === 'purchaseorderitems' ? known.ordered : known.requested)),
  )
  const month = new Date().getMonth() + 1
  // A level for next month, where December (12) turns into 1: taking it for the current one would
  // give a wrong amount.
  const levels = [{ month: (month % 12) + 1, minimumQuantity: 99 }]
  if (known.minimum) levels.push({ month, minimumQuantity: known.minimum })
  const stock = { partId: 4, quantity: known.quantity, part, partRestockLevels: levels }

  expect(partToOrderTile.about(stock)).toHaveLength(2)
  const details = await partToOrderTile.readDetails?.(stock)
  expect(partToOrderTile.about(stock, details)?.slice(2)).toEqual([
    { name: 'To Order:', value: known.toOrder },
    { name: 'On Order:', value: known.onOrder },
  ])
})
