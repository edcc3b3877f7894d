/*
 * Checks what a storeroom count sends and what it refuses. The service is played by spies over
 * `stock`: creating and posting change it, so that a later `prepare` reads what an earlier step
 * has stored. Accepted writes are noted in `sent` in their order. The tests type or add
 * quantities, call `prepare`, which compares them with the stock, and then `post`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import { createStoreroomCount } from './storeroomCount'

/** What was sent, in short; the stock that the storeroom has got. */
let sent: string[]
let stock: DataRecord[]
/**
 * The part whose line the service turns down; undefined lets all lines through.
 */
let refused: number | undefined

beforeEach(() => {
  setActivePinia(createPinia())
  sent = []
  stock = []
  refused = undefined
  const status = { statusId: 1, name: 'Open' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(
    ['Pending', 'Completed', 'Active'].map((dispositionName, index) => ({
      dispositionId: index + 1,
      dispositionName,
      statusId: 1,
      status,
    })),
  )
  // Looks at `stock` with every call, because the tests put another array there while they run.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer<DataRecord[]>(stock))
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, resource, record) => {
    const { partId, quantity, fifoCost, averageCost } = record
    // `push` returns the new length, which does as the header's key.
    if (resource !== 'partinventories') return answer<DataRecord>({ inventoryTransactionHeaderId: sent.push('header') })
    sent.push(`stock ${partId}: ${quantity}, ${fifoCost}, ${averageCost}`)
    const kept = { ...record, partInventoryId: 70 }
    stock.push(kept)
    return answer<DataRecord>(kept)
  })
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async () => answer({ done: sent.push('completed') }))
  vi.spyOn(ApiService, 'post').mockImplementation(async (_, line) => {
    const { partId, quantity, glAccountId } = Object(line)
    // Refuses before anything is noted or changed, so a refused line leaves no trace in `sent` or
    // `stock`.
    if (partId === refused) throw { status: 400, data: 'No.' }
    // From now on the part has the counted quantity, as it would at the service.
    Object.assign(stock.find((one) => one.partId === partId) ?? {}, { quantity })
    return answer({ done: sent.push(`${partId}: ${quantity} on ${glAccountId}`) })
  })
})

const row = (partId: number, quantity: number) => ({
  partId,
  partInventoryId: partId,
  partNumber: `P${partId}`,
  quantity,
})

it('posts what was typed and not emptied again, new stock first, and after a failure only what is missing', async () => {
  const count = createStoreroomCount(9)
  count.type(row(1, 5), 7, false)
  // Null empties the entry, so part 2 is not posted. The 0 of part 3 is a count like any other.
  count.type(row(2, 5), null, false)
  count.type(row(3, 5), 0, false)
  count.add()
  Object.assign(count.added.value[0], { partId: 4, newQuantity: 12, fifoCost: 2.5, isFaulty: false })
  stock = [row(1, 5), row(3, 5)]
  refused = 3

  await count.prepare()
  await expect(count.post(8)).rejects.toBeDefined()
  // Parts 1, 3 and 4 are still in the count after the failure, though the lines of 4 and 1 have
  // already been stored.
  expect(count.counted.value).toHaveLength(3)
  refused = undefined
  await count.prepare()
  await count.post(8)
  // The second try repeats neither the new stock, the header nor the lines of 4 and 1. It sends
  // only part 3, and the movement is completed after that.
  expect(sent).toEqual(['stock 4: 0, 2.5, 0', 'header', '4: 12 on 8', '1: 7 on 8', '3: 0 on 8', 'completed'])
  expect(count.parts.value).toEqual([])
})

it('takes the stock of an added part that somebody has begun to keep there', async () => {
  const count = createStoreroomCount(9)
  count.add()
  Object.assign(count.added.value[0], { partId: 4, newQuantity: 12, isFaulty: false })
  stock = [row(4, 30)]
  // The 30 that is there by now is taken over, and no second stock is created for the part.
  expect(await count.prepare()).toMatchObject([{ partId: 4, quantity: 30, newQuantity: 12 }])
  await count.post()
  expect(sent).toEqual(['header', '4: 12 on undefined', 'completed'])
})

it('begins to keep the part that was chosen last, whatever was found of another one', async () => {
  const count = createStoreroomCount(9)
  count.add()
  Object.assign(count.added.value[0], { partId: 4, newQuantity: 12, isFaulty: false })
  stock = [row(4, 30)]
  await count.prepare()
  // The first `prepare` has found stock of part 4. That must not be used for part 5, which has
  // none and needs to be created.
  count.added.value[0].partId = 5
  stock = []
  await count.prepare()
  await count.post()
  // The costs are left open here, as the test enters none.
  expect(sent).toEqual([expect.stringMatching(/^stock 5: 0/), 'header', '5: 12 on undefined', 'completed'])
})

it('names once what others have counted or used since, and then lists it with what is there by now', async () => {
  const count = createStoreroomCount(9)
  count.type(row(1, 5), 7, false)
  count.type(row(2, 5), 7, false)
  count.type(row(3, 5), 7, false)
  stock = [row(1, 4), row(2, 5), row(3, 7)]
  // Part 1 was typed on a stock of 5 that is now 4, so it is named. Part 3 has changed too, but to
  // the very 7 that was counted, and the full stop after P1 in the pattern makes sure that it
  // isn't listed.
  await expect(count.prepare()).rejects.toThrow(/changed this meanwhile: P1 \(now “4”\)\./)
  expect(await count.prepare()).toMatchObject([{ quantity: 4 }, { quantity: 5 }, { quantity: 7 }])
})

it.each([
  ['an entry that is no quantity', (count) => count.type(row(1, 5), -2, true), /typed for P1/],
  ['nothing at all', () => {}, /Nothing has been counted/],
  [
    'a part that stands twice',
    (count) => {
      // Part 1 gets one entry through its row and another as an added part, with different
      // quantities.
      count.type(row(1, 5), 4, false)
      count.add()
      Object.assign(count.added.value[0], { partId: 1, newQuantity: 3, partNumber: 'P1', isFaulty: false })
    },
    /twice in the count: P1/,
  ],
] satisfies [string, (count: ReturnType<typeof createStoreroomCount>) => void, RegExp][])(
  'does not post %s',
  async (_, type, words) => {
    const count = createStoreroomCount(9)
    type(count)
    // The refusal comes from `prepare` already, before `post` is called.
    await expect(count.prepare()).rejects.toThrow(words)
  },
)
