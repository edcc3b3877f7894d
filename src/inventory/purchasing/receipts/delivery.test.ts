/*
 * Checks how the lines of an order become a delivery, how that delivery catches up with what
 * others have done, and how its parts are handed to tasks. The first two tests use plain data:
 * takeOthersReceipts changes the lines of the open delivery in place, so a later expectation
 * builds on the calls before it. The last test replaces ApiService.post and runs issueToTasks
 * three times over the same lines, because the marks left on them decide what is sent next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { LostAnswer } from '../../../core/api/LostAnswer'
import type { DataRecord } from '../../../core/types'
import { type DeliveredLine, expectedLines, issueToTasks, takeOthersReceipts } from './delivery'

it('expects what is still on order of each part, and only once', () => {
  const ordered = [
    { partId: 1, quantity: 10 },
    { partId: 2, quantity: 3 },
    { partId: 1, quantity: 5 },
    { partId: 3, quantity: 8 },
  ]
  const onOrder = [
    { partId: 1, qtyOnOrder: 4 },
    { partId: 2, qtyOnOrder: 0 },
  ]
  // Part 1 was ordered as 10 + 5 = 15 with 4 left, so 11 have come. Its second line keeps its 5
  // but is not included, or the part would count twice. Part 3 has no entry at all, which reads
  // differently from the 0 of part 2.
  expect(expectedLines(ordered, onOrder)).toEqual([
    { partId: 1, quantity: 4, include: true, state: '11 of 15 received' },
    { partId: 2, quantity: 0, include: false, state: 'All 3 received' },
    { partId: 1, quantity: 5, include: false, state: 'Counted with the first line of this part' },
    { partId: 3, quantity: 8, include: false, state: 'Not on order' },
  ])
})

it('takes in no more than what others have left on order meanwhile, and no other part than the person has seen', () => {
  const ordered = [1, 2, 3, 1, 5, 6].map((partId, purchaseOrderItemId) => {
    return { purchaseOrderItemId, partId, part: { manufacturerIdentifier: `P-${partId}` }, quantity: 10 }
  })
  // The position in `left` gives the part: its first number is for part 1, its second for part 2.
  const withLeft = (left: number[], lines: DataRecord[] = ordered) => ({
    lines: expectedLines(
      lines,
      left.map((qtyOnOrder, index) => ({ partId: index + 1, qtyOnOrder })),
    ),
  })
  const open = withLeft([20, 10, 10, 0, 10, 10])
  // Less than the 4 that are left later, so the entry has to survive: the smaller of 2 and 4 is 2.
  open.lines[1].quantity = 2
  const exchanged = { ...ordered[4], partId: 4, part: { manufacturerIdentifier: 'P-4' } }
  const now = [...ordered.slice(0, 4), exchanged]
  const news = ['P-2 (6 of 10 received)', 'P-3 (All 10 received)', 'P-5 (now P-4)', 'P-6 (gone)']
  expect(takeOthersReceipts(open, withLeft([20, 4, 0, 10], now))).toEqual(news)
  expect(open.lines).toMatchObject([
    { quantity: 20, include: true },
    { quantity: 2, include: true, state: '6 of 10 received' },
    { quantity: 0, include: false, state: 'All 10 received' },
    { include: false },
    { partId: 4, quantity: 10, include: false },
    { include: false },
  ])
  // The lines have taken over the newer states by now, so the same news is not told twice.
  expect(takeOthersReceipts(open, withLeft([20, 4, 0, 10], now))).toEqual([])
  // The service may pass over what is complete.
  expect(takeOthersReceipts(open, withLeft([20], now))).toHaveLength(3)
})

const line = (taskId: number | null, more: Partial<DeliveredLine> = {}): DeliveredLine => ({
  partId: 1,
  part: { measureId: 7 },
  quantity: 9,
  include: true,
  taskId,
  taskQuantity: 2,
  ...more,
})

beforeEach(() => setActivePinia(createPinia()))

it.each<[string, unknown, { sent: number[]; announced: number[] }]>([
  ['a refusal', { status: 400 }, { sent: [31, 32, 32, 33], announced: [31, 32, 33] }],
  ['an answer that got lost', new LostAnswer('No answer.'), { sent: [31, 32, 33], announced: [31, 33] }],
])('issues no part twice after %s', async (_, failure, { sent, announced }) => {
  const post = vi.spyOn(ApiService, 'post').mockReset().mockResolvedValue(answer({}))
  post.mockResolvedValueOnce(answer({})).mockRejectedValueOnce(failure)
  // Tasks 31, 32 and 33 qualify. The others are not included, have a quantity of 0 or name no
  // task.
  const lines = [line(31), line(30, { include: false }), line(32), line(30, { taskQuantity: 0 }), line(null), line(33)]
  const issued: number[] = []
  const issue = () => issueToTasks({ partStoreId: 5, lines }, (taskId) => issued.push(taskId))

  // The second post fails, so this run ends at task 32 and never reaches 33. After a refusal the
  // next run sends 32 again; after a lost answer 32 counts as issued and is skipped, without being
  // announced.
  await expect(issue()).rejects.toBeTruthy()
  await issue()
  await issue()
  expect(post.mock.calls.map(([, body]) => body)).toMatchObject(
    sent.map((taskId) => ({
      taskId,
      partStoreId: 5,
      inventoryTransactionDetailModels: [{ partId: 1, quantity: 2, measureId: 7 }],
    })),
  )
  expect(issued).toEqual(announced)
})
