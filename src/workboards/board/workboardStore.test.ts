/*
 * Tests the store of a board against a mocked `read` and fake timeouts. Reads wait in `reads`
 * until a test answers them by index, so a test chooses when each of several open requests ends. A
 * read that gets its answer from a mocked value takes no place in that list. Between the steps,
 * flushPromises lets the store go on to its next request.
 */
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { allOf, equals } from '../../core/api/query'
import { useAuth } from '../../core/stores/auth'
import { LostAnswer } from '../../core/api/LostAnswer'
import type { DataRecord, QueryOperation } from '../../core/types'
import type { BoardKind } from './boardKind'
import { workboardStore } from './workboardStore'

const MINUTE = 60_000
const kind: BoardKind = {
  name: 'Board',
  rowName: 'asset',
  rowKey: 'assetId',
  schema: 'asset',
  documents: [],
  columns: [],
  drops: [],
}

/** Answers each read, in their order. */
let reads: ((rows: DataRecord[]) => void)[]
const read = vi.fn<(operation: QueryOperation) => Promise<ReturnType<typeof page>>>()
const answerLater = () => new Promise<ReturnType<typeof page>>((resolve) => reads.push((rows) => resolve(page(rows))))
/**
 * The total may exceed the rows given, as it does for a page past the last one.
 */
const page = (rows: DataRecord[], total = rows.length) => ({
  ...answer(rows),
  headers: { 'vantrel-total-count': String(total) },
})
const row = (work: string, assetId = 1): DataRecord => ({ assetId, work })

const useBoard = workboardStore('board', kind, { read, every: 2 * MINUTE })
/**
 * What a drop takes after its request: the row as the person saw it, and the check on new rows.
 * The check looks at the first row alone, so each answer it gets must hold one.
 */
const seen = [row('requested'), ([{ work }]: DataRecord[]) => work === 'requested'] as const
const open = async (rows = [row('requested')]) => {
  const board = useBoard()
  const opened = board.open()
  // `refresh` awaits a drop before it reads, even when there is none, so `reads[0]` exists only
  // after this.
  await flushPromises()
  reads[0](rows)
  await opened
  return board
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Only timeouts are fake, so minutes pass at once while other scheduling stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Spied on before a test first makes the board, as the store hands over its `close` while it is
  // set up.
  vi.spyOn(useAuth(), 'atSignOut')
  // The reset also drops the standing answers that an earlier test has left.
  read.mockReset().mockImplementation(answerLater)
  reads = []
})
afterEach(() => {
  useBoard().close()
  vi.useRealTimers()
})

it('shows what a drop has come to, whatever was read before its end', async () => {
  const board = await open()
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  let finish = () => {}
  const moves = vi.fn(
    () => new Promise<ReturnType<typeof page>>((resolve) => (finish = () => resolve(page([row('done')])))),
  )
  // The second returns at once, as the first is on its way.
  const drops = [board.drop(moves, ...seen), board.drop(moves, ...seen)]
  // Somebody has changed a record meanwhile.
  const refreshed = board.refresh()
  // First the answer to the poll, which no longer counts, then the one to the look before the
  // move.
  reads[1]([row('requested')])
  reads[2]([row('requested')])
  await flushPromises()
  expect(moves).toHaveBeenCalledTimes(1)
  expect(board.loading).toBe(true)
  // The opening, the poll and the look: the refresh still waits for the drop.
  expect(read).toHaveBeenCalledTimes(3)

  finish()
  await Promise.all(drops)
  expect(board.rows).toEqual([row('done')])
  reads[3]([row('done')])
  await refreshed
  expect(board.loading).toBe(false)
})

it('reads the board anew after a drop that is refused, while people move on', async () => {
  const board = await open()
  read.mockResolvedValueOnce(page([row('requested')]))
  await expect(board.drop(() => Promise.reject(new Error('Not now.')), ...seen)).rejects.toThrow('Not now.')
  await flushPromises()
  expect(board.loading).toBe(false)
  // The look had its own answer, so this is the poll, which starts at once after a refusal.
  reads[1]([row('done')])
  await flushPromises()
  expect(board.rows).toEqual([row('done')])
})

it('moves nothing that a colleague has moved on, and shows where it stands by now', async () => {
  const board = await open()
  const move = vi.fn(async () => page([row('scheduled')]))
  read.mockResolvedValue(page([row('in progress')]))
  await expect(board.drop(move, ...seen)).rejects.toThrow('Others have moved this')
  expect(board.rows).toEqual([row('in progress')])
  expect(move).not.toHaveBeenCalled()

  // Nobody knows. Whoever has heard that can go on.
  read.mockRejectedValue(new Error('Offline'))
  await expect(board.drop(move, ...seen)).rejects.toThrow('Others may have changed this')
  await board.drop(move, ...seen)
  expect(board.rows).toEqual([row('scheduled')])
})

it('moves what stands on another page by now, as nobody has touched it', async () => {
  const board = await open()
  const move = vi.fn(async () => page([row('in progress', 2)]))
  // Asset 1 is not on the page, so it is looked up alone, and there it still stands where it did.
  read.mockResolvedValueOnce(page([row('in progress', 2)])).mockResolvedValueOnce(page([row('requested')]))
  await board.drop(move, ...seen)
  expect(read.mock.lastCall?.[0].filter).toEqual(allOf(equals('assetId', 1)))
  expect(move).toHaveBeenCalledTimes(1)
})

// The second case calls what the store has handed to `atSignOut`.
it.each<[string, () => unknown]>([
  ['closed', () => useBoard().close()],
  ['left by a sign-out', () => vi.mocked(useAuth().atSignOut).mock.lastCall?.[0]()],
])('reads no more once it is %s', async (_, end) => {
  const board = await open()
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  expect(read).toHaveBeenCalledTimes(2)
  const dropped = board.drop(() => Promise.reject(new Error('Not now.')), ...seen)
  end()
  reads[1]([row('late')])
  reads[2]([row('requested')])
  await expect(dropped).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect(read).toHaveBeenCalledTimes(3)
  expect(board.rows).toBeUndefined()
})

it('keeps rows that are still the same, and goes to the last page when there is nothing left on its own', async () => {
  const board = await open([row('requested'), row('requested', 2)])
  const [first] = board.rows ?? []
  void board.setPage(3)
  await flushPromises()
  reads[1]([row('requested'), row('done', 2)])
  await flushPromises()
  expect(board.rows?.[0]).toBe(first)

  // 12 rows at 10 a page make 2 pages, so page 3 is empty and the store goes to page 2.
  read.mockImplementationOnce(async () => page([], 12))
  void board.refresh()
  await flushPromises()
  expect(read.mock.lastCall?.[0]).toMatchObject({ page: 2, amount: 10 })
})

const fail = () => Promise.reject(new LostAnswer('Not now.'))
function dropInVain(board: ReturnType<typeof useBoard>) {
  // The look succeeds, so that it is the move whose answer is lost.
  read.mockResolvedValueOnce(page([row('requested')]))
  return board.drop(fail, ...seen)
}
// After a failed refresh the rows stay, as they still answer the same query. They don't answer
// another page, and after a lost drop nobody knows whether they still hold, so there they go.
it.each<[string, unknown, (board: ReturnType<typeof useBoard>) => Promise<unknown>]>([
  ['anew', [row('requested')], (board) => board.refresh()],
  ['for another page', undefined, (board) => board.setPage(2)],
  ['after a drop that may have been done', undefined, dropInVain],
])('shows no rows that may be wrong when they can’t be read %s', async (_, rows, ask) => {
  const board = await open()
  read.mockImplementation(fail)
  await expect(ask(board)).rejects.toThrow()
  await flushPromises()
  expect(board.rows).toEqual(rows)
})

it('begins a filter on its first page', async () => {
  const board = await open()
  void board.setPage(3, 25)
  await flushPromises()
  const filter = { logic: 'and', filters: [{ field: 'site.name', operator: 'eq', value: 'Ørsted' }] }
  void board.setOperation({ ...board.operation, filter, groupBy: [{ field: 'site.name' }] })
  await flushPromises()
  // The page goes back to 1, the amount of 25 stays, and `groupBy` is not passed on.
  expect(read.mock.lastCall).toEqual([{ page: 1, amount: 25, filter, orderBy: [] }])
})
