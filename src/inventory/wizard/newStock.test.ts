/*
 * Saves a new stock against mocked calls that log each write in `stored`, to show which requests a
 * first quantity needs and how a save goes on after a failure. Creating, posting and updating all
 * pass through `store`, which counts them and can let one fail before or after it is logged. The
 * list of stocks is answered from the same log, so a second save finds what the first one really
 * left behind.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { useWorkflows } from '../../core/stores/workflows'
import type { DataRecord } from '../../core/types'
import type { PartStock } from '../partStock'
import { createNewStock } from './newStock'

/** What the service has stored, in this order. */
let stored: string[]
/** The one of these requests that fails, and whether it is stored all the same. */
let fault: { at: number; isLost: boolean } | undefined
/**
 * Counts writes only, as reads do not pass through `store`. For a quantity of 12 the numbers 0 to
 * 3 are thus the stock, the movement, the line and the completion.
 */
let requests: number

function store(what: string, record: DataRecord) {
  // The count goes on rising through a test, so a fault strikes once and the repeated request gets
  // through.
  const failing = requests++ === fault?.at ? fault : undefined
  if (!failing || failing.isLost) stored.push(what)
  if (failing) throw failing.isLost ? new LostAnswer('No answer.') : new Error('Out of order.')
  return answer(record)
}

beforeEach(() => {
  setActivePinia(createPinia())
  stored = []
  fault = undefined
  requests = 0
  const disposition = { statusId: 1, status: { statusId: 1, name: 'Open' } }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([
    { ...disposition, dispositionId: 1, dispositionName: 'Pending' },
    { ...disposition, dispositionId: 2, dispositionName: 'Completed' },
  ])
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, resource, { quantity }) =>
    store(resource === 'partinventories' ? `stock: ${quantity}` : 'movement', {
      partInventoryId: 8,
      inventoryTransactionHeaderId: 1,
    }),
  )
  vi.spyOn(ApiService, 'post').mockImplementation(async (_, line) => store(`line: ${JSON.stringify(line)}`, {}))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, resource, key, { quantity }) =>
    store(resource === 'partinventories' ? `changed stock ${key}: ${quantity}` : 'completed', {}),
  )
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer<DataRecord>(held))
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => {
    if (!stored.some((one) => one.startsWith('stock'))) return answer<DataRecord[]>([])
    // The stock record is created with 0, and only a stored line brings it to 12.
    const quantity = stored.some((one) => one.startsWith('line')) ? 12 : 0
    return answer<DataRecord[]>([{ partInventoryId: 8, partId: 5, quantity }])
  })
})

/**
 * Differs on purpose from what the form holds: 11 instead of 12, and a field that the form lacks.
 * A later save must keep both.
 */
const held = { partInventoryId: 8, partId: 5, quantity: 11, isStocked: true, hasMonthlyRestockLimits: true }

const newPart = (quantity: number | null): PartStock => ({
  partInventoryId: 0,
  partStoreId: 9,
  partId: 5,
  isStocked: true,
  quantity,
  glAccountId: 2,
})
/**
 * Relies on these three keys standing side by side in the posted line. The rest of it, such as the
 * time of posting, is not compared.
 */
const line = (quantity: number | null) =>
  expect.stringMatching(new RegExp(`^line: .*"partId":5,"quantity":${quantity},"glAccountId":2`))

it.each([
  [0, ['stock: 0']],
  [12, ['stock: 0', 'movement', line(12), 'completed']],
  // Nobody counts the part.
  [null, ['stock: 0', 'movement', line(null), 'completed']],
])('books a first quantity of %s', async (quantity, expected) => {
  await createNewStock().save(newPart(quantity))
  expect(stored).toEqual(expected)
})

it.each([0, 1, 2, 3].flatMap((at) => [false, true].map((isLost) => ({ at, isLost }))))(
  'goes on after a failure: $at, stored all the same: $isLost',
  async (failure) => {
    // A second movement without lines, or a second completion, changes no quantity.
    const isHarmless = failure.isLost && (failure.at === 1 || failure.at === 3)
    fault = failure
    const item = newPart(12)
    const { save } = createNewStock()
    await expect(save(item)).rejects.toThrow()
    await save(item)
    const expected = ['stock: 0', 'movement', line(12), 'completed']
    // With a lost answer at 1, for example, the log reads stock, movement, movement, line,
    // completed.
    if (isHarmless) expected.splice(failure.at, 0, expected[failure.at])
    // When the answer to the first request is lost, the next save finds the stock under its id and
    // writes the entered values to it, which adds a "changed" entry that is no part of the
    // booking.
    expect(stored.filter((one) => !one.startsWith('changed'))).toEqual(expected)
  },
)

it('stores what is changed later, and leaves alone what others have made of the rest', async () => {
  const item = newPart(12)
  const { save, hasChanges } = createNewStock()
  await save(item)
  expect(hasChanges(item)).toBe(false)
  item.isStocked = false
  expect(hasChanges(item)).toBe(true)
  await save(item)
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.slice(2)).toEqual([8, { ...held, isStocked: false }])
})
