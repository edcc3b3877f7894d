/*
 * Runs stock adjustments against a small service kept in memory, to show that one that failed can
 * be repeated without booking a quantity twice. The mocked calls of ApiService write to
 * `movements` and `stock`, while `mishaps` makes the next line of a part fail. Each test posts,
 * expects a rejection, posts again with the same adjustment object, which remembers how far it
 * came, and then compares the lines that were stored. The id of a movement is its position in
 * `movements` counted from one, and the mocks for headers and lines both rely on that.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { LostAnswer } from '../core/api/LostAnswer'
import { useWorkflows } from '../core/stores/workflows'
import type { DataRecord } from '../core/types'
import { isRecord } from '../core/values'
import { countedStock, createStockAdjustment } from './stockAdjustment'

const [pending, completed] = [1, 2]
const screws = { partId: 5, quantity: 40 }
const fuses = { partId: 6, quantity: 0, glAccountId: 3 }
const hoses = { partId: 7, quantity: 2 }

/** Each movement with the lines that the service has stored, as "part: quantity". */
let movements: { dispositionId: number; lines: string[] }[]
/** What the storeroom holds, by part. */
let stock: Record<number, number>
/** What happens to the next lines, by their parts. */
let mishaps: Record<number, 'refused' | 'lost on the way' | 'stored, but the answer is lost'>

beforeEach(() => {
  setActivePinia(createPinia())
  movements = []
  stock = {}
  mishaps = {}
  const status = { statusId: 1, name: 'Open' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([
    { dispositionId: pending, dispositionName: 'Pending', statusId: 1, status },
    { dispositionId: completed, dispositionName: 'Completed', statusId: 1, status },
  ])
  // `push` returns the new length, so the first movement gets id 1 and is found again at index 0.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, { dispositionId }) =>
    answer<DataRecord>({ inventoryTransactionHeaderId: movements.push({ dispositionId, lines: [] }), dispositionId }),
  )
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, id, { dispositionId }) => {
    movements[Number(id) - 1].dispositionId = dispositionId
    return answer({})
  })
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () =>
    answer<DataRecord[]>(Object.entries(stock).map(([partId, quantity]) => ({ partId: Number(partId), quantity }))),
  )
  vi.spyOn(ApiService, 'post').mockImplementation(async (_, line) => {
    const { partId, quantity, inventoryTransactionHeaderId } = isRecord(line) ? line : {}
    const mishap = mishaps[partId]
    // A mishap is used up by the line it hits, so the repeated line for that part goes through.
    delete mishaps[partId]
    if (mishap === 'refused') throw { status: 400, data: 'No.' }
    if (mishap !== 'lost on the way') {
      movements[inventoryTransactionHeaderId - 1].lines.push(`${partId}: ${quantity}`)
      stock[partId] = quantity
    }
    // Both lost cases look the same to the adjustment. Only the stock that it fetches on the next
    // call tells them apart: for fuses lost on the way there is no record at all, which must not
    // pass for the counted 0.
    if (mishap) throw new LostAnswer('The connection to the service was lost.')
    return answer({})
  })
})

it.each(['refused', 'lost on the way', 'stored, but the answer is lost'] as const)(
  'goes on with the same movement after a line in the middle was %s',
  async (mishap) => {
    const adjustment = createStockAdjustment()
    const lines = [screws, fuses, hoses]
    mishaps = { [fuses.partId]: mishap }
    await expect(adjustment.post(countedStock(9), lines)).rejects.toBeDefined()
    expect(movements).toMatchObject([{ dispositionId: pending }])

    await adjustment.post(countedStock(9), lines)
    expect(movements).toEqual([{ dispositionId: completed, lines: ['5: 40', '6: 0', '7: 2'] }])
  },
)

it('posts again what was typed anew after a failure, and the next count as a movement of its own', async () => {
  const adjustment = createStockAdjustment()
  mishaps = { [hoses.partId]: 'refused' }
  await expect(adjustment.post(countedStock(9), [screws, hoses])).rejects.toBeDefined()
  // The screws were stored as 40, but 41 is not what was last sent for them, so they go out again
  // within the same movement.
  await adjustment.post(countedStock(9), [{ ...screws, quantity: 41 }, hoses])
  await adjustment.post(countedStock(9), [screws])

  expect(movements.map(({ lines }) => lines)).toEqual([['5: 40', '5: 41', '7: 2'], ['5: 40']])
})

it('posts again what the storeroom no longer holds', async () => {
  const adjustment = createStockAdjustment()
  mishaps = { [hoses.partId]: 'refused' }
  await expect(adjustment.post(countedStock(9), [screws, fuses, hoses])).rejects.toBeDefined()
  // Two screws were used in between: 38 is no longer the 40 that was sent, so that line is
  // repeated, while the fuses are still at 0 and are left out.
  stock[screws.partId] = 38
  await adjustment.post(countedStock(9), [screws, fuses])

  expect(movements.map(({ lines }) => lines)).toEqual([['5: 40', '6: 0', '5: 40']])
})

it('begins another movement when its reason has changed meanwhile, and leaves one that came completed as it is', async () => {
  const adjustment = createStockAdjustment()
  // A header that starts as completed needs no closing update, hence the check on `updateItem`
  // below.
  const header = { ...countedStock(9), dispositionId: completed }
  mishaps = { [screws.partId]: 'refused' }
  await expect(adjustment.post(header, [screws])).rejects.toBeDefined()
  await adjustment.post({ ...header, inventoryTransactionReasonId: 3 }, [screws])

  expect(movements.map(({ lines }) => lines)).toEqual([[], ['5: 40']])
  expect(ApiService.updateItem).not.toHaveBeenCalled()
})
