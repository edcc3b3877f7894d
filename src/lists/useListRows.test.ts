/*
 * Drives `useListRows` against a mocked `ApiService.fetchItemList` and checks both the queries it
 * sends and the rows and flags that follow. Each test starts with a new effect scope, new stores,
 * a user with `personId` 7 and no toasts; `open` then creates a list within that scope. Some tests
 * replace the usual answers with failures, missing counts or promises that they release
 * themselves.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest'
import { type EffectScope, effectScope, ref } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { toasts } from '../core/messages'
import { useUser } from '../core/stores/user'
import type { ApiResponse, DataRecord, QueryOperation } from '../core/types'
import type { ListPlace } from '../screens/rows/listPlace'
import { useListRows } from './useListRows'

const schema = { name: 'task', service: 'maintenance', resource: 'tasks', entityId: 'taskId', properties: {} }
/**
 * The value is a placeholder: requests are expected to carry 7, from the user that `beforeEach`
 * sets.
 */
const mine = { field: 'personId', operator: 'eq', value: '@personId' }
/**
 * The grouping is here to be left out, as the requests expected below have no `groupBy`.
 */
const defaultOperation: QueryOperation = {
  expands: [{ name: 'Asset' }],
  groupBy: [{ field: 'name' }],
  filter: { logic: 'or', filters: [mine] },
}

/** The service holds tasks 1 to 45. */
const page = ({ page = 1, amount = 20 }: QueryOperation): ApiResponse<DataRecord[]> => ({
  data: Array.from({ length: 45 }, (_, i) => ({ taskId: i + 1, asset: { name: 'Truck' } })).slice(
    (page - 1) * amount,
    page * amount,
  ),
  status: 200,
  headers: { 'vantrel-total-count': '45' },
})
let request: MockInstance<typeof ApiService.fetchItemList>
/**
 * Looks at the newest call only, so a test must check a query before the next one goes out.
 */
const sent = () => request.mock.lastCall?.[2] as QueryOperation

let screen: EffectScope
function open(operation = defaultOperation, place?: ListPlace, service = schema.service) {
  // Created within the scope, so that stopping it ends the list as closing a screen would.
  const list = screen.run(() =>
    useListRows(
      { schema: { ...schema, service }, defaultOperation: operation, startOperation: operation },
      ref(['name', 'asset.name']),
      place,
    ),
  )
  if (!list) throw new Error('The screen is closed.')
  return list
}

beforeEach(() => {
  screen = effectScope()
  setActivePinia(createPinia())
  useUser().data = { personId: 7 }
  toasts.length = 0
  request = vi.spyOn(ApiService, 'fetchItemList')
  request.mockImplementation(async (_area, _resource, query) => page(query as QueryOperation))
})

it('shows all figures of one record', async () => {
  request.mockImplementation(async (_area, _resource, query) => {
    const answer = page(query as QueryOperation)
    return { ...answer, data: answer.data.map((row) => ({ ...row, taskId: 1 })) }
  })
  const list = open(defaultOperation, undefined, 'analytics')
  await list.firstRead
  await list.loadMore()
  // All 40 rows have the same id. Under the analytics service they stay separate, while other
  // lists show an id once.
  expect(list.rows.value).toHaveLength(40)
})

it('reads page after page until all rows are there', async () => {
  const list = open()
  await list.firstRead
  expect(sent()).toEqual({
    expands: [{ name: 'Asset' }],
    filter: { logic: 'or', filters: [{ ...mine, value: 7 }] },
    page: 1,
    amount: 20,
  })
  expect(list.rows.value[0]).toEqual({ taskId: 1, asset: { name: 'Truck' } })

  await list.loadMore()
  await list.loadMore()
  // Three pages bring 20, 20 and 5 rows, in order and without gaps.
  expect(list.rows.value.map(({ taskId }) => taskId)).toEqual(Array.from({ length: 45 }, (_, i) => i + 1))
  expect(list.hasMore.value).toBe(false)
  // With nothing left to read, a further call sends no request.
  await list.loadMore()
  expect(request).toHaveBeenCalledTimes(3)
})

it('reads on until a page comes short where the service does not count its rows', async () => {
  // Without the header there is no total. After two full pages the end is still open; the third,
  // with 5 rows, settles it.
  request.mockImplementation(async (_area, _resource, query) => ({ ...page(query as QueryOperation), headers: {} }))
  const list = open()
  await list.firstRead
  await list.loadMore()
  expect(list.hasMore.value).toBe(true)
  await list.loadMore()
  expect([list.rows.value.length, list.hasMore.value]).toEqual([45, false])
})

it('searches within the query of the list, also in one that has none', async () => {
  const contains = (value: string) => ({
    logic: 'or',
    filters: ['name', 'asset.name'].map((field) => ({ field, operator: 'contains', value })),
  })
  await open().searchFor('pump')
  // The filter of the list keeps its own `or` inside an outer `and`, so a search narrows the list
  // and never widens it.
  expect(sent().filter).toEqual({
    logic: 'and',
    filters: [{ logic: 'or', filters: [{ ...mine, value: 7 }] }, contains('pump')],
  })
  await open({}).searchFor('pump')
  expect(sent().filter).toEqual({ logic: 'and', filters: [contains('pump')] })
  // The parts of a name may come from several fields.
  await open({}).searchFor('Pump, water')
  // Each word gets a group over both fields, and the comma is not searched for.
  expect(sent().filter).toEqual({ logic: 'and', filters: [contains('Pump'), contains('water')] })
})

it('says which query its rows answer, without the pages, until those of another are there', async () => {
  const list = open({ page: 3, amount: 5, orderBy: [{ field: 'name' }] })
  await list.firstRead
  const { query } = list
  // The page and the amount of the definition are gone, the order stays.
  expect(query.value).toEqual({ orderBy: [{ field: 'name' }] })
  // The search fails, so the rows and `query` still belong to the list without it. The refresh
  // sends the search again, and only its answer moves `query` on.
  request.mockRejectedValueOnce(new Error('Network Error'))
  await list.searchFor('pump')
  expect(query.value).toEqual({ orderBy: [{ field: 'name' }] })
  await list.refresh()
  expect(query.value?.filter?.filters).toHaveLength(1)
})

it('shows a saved query with the related records that the rows need, and finds back', async () => {
  const list = open()
  // The field is given by its column name and goes out as a path, while the underscore in the
  // value must survive. The empty `expands` is filled again because a shown field belongs to the
  // asset.
  await list.apply({ expands: [], filter: { filters: [{ field: 'asset_name', operator: 'eq', value: 'a_b' }] } })
  expect(sent()).toMatchObject({
    expands: [{ name: 'Asset' }],
    filter: { filters: [{ field: 'asset.name', value: 'a_b' }] },
  })
  // Null brings back the default query, with its placeholder filled in.
  await list.apply(null)
  expect(sent().filter?.filters).toEqual([{ ...mine, value: 7 }])
})

it('drops an answer that a newer request or the end of the screen has overtaken', async () => {
  const answers: (() => void)[] = []
  // Holds back each answer until the test releases it, to control which request is overtaken.
  request.mockImplementation(
    (_area, _resource, query) => new Promise((resolve) => answers.push(() => resolve(page(query as QueryOperation)))),
  )
  const list = open()
  const search = list.searchFor('pump')
  // The first read is answered after the search has begun, so its rows are dropped and the list
  // still counts as being read.
  answers[0]()
  await list.firstRead
  expect(list.rows.value).toEqual([])
  expect(list.reading.value).toBe('list')

  // Ending the scope makes the search outdated too. Its promise still settles, but its rows no
  // longer arrive.
  screen.stop()
  answers[1]()
  await search
  expect(list.rows.value).toEqual([])
})

it('keeps its rows when a read fails, says so, and asks for the same page again', async () => {
  const list = open()
  await list.firstRead
  request.mockRejectedValueOnce(new Error('Network Error'))
  await list.loadMore()
  expect([list.failed.value, list.rows.value.length, toasts[0].text]).toEqual(['page', 20, 'Network Error'])

  // Asks for the failed page again rather than the one after it, so 20 rows become 40 and the
  // failure is cleared.
  await list.loadMore()
  expect([list.failed.value, list.rows.value.length]).toEqual([undefined, 40])
  await list.refresh()
  // A refresh reads as many rows as were there in one request: 40 at once, not two pages of 20.
  expect([sent().amount, list.rows.value.length]).toEqual([40, 40])
})

it('shows a record once when others have moved it to the next page', async () => {
  const list = open()
  await list.firstRead
  // Task 20 ended the first page and comes again at the start of the second, so only 21 is added.
  request.mockResolvedValueOnce({ ...page({}), data: [{ taskId: 20 }, { taskId: 21 }] })
  await list.loadMore()
  expect(list.rows.value.slice(19).map(({ taskId }) => taskId)).toEqual([20, 21])
})

it('comes back with the search, and past the row that was opened', async () => {
  const list = open({}, { list: 'task', row: 19, search: 'pump', operation: defaultOperation })
  await list.firstRead
  // A single page of 20 would end about where row 19 is, so 40 rows are read. The empty object
  // matches the filter of the remembered query, which applies although the list itself has none;
  // the search adds one filter for each of the two fields.
  expect(sent()).toMatchObject({ amount: 40, filter: { filters: [{}, { filters: [{ value: 'pump' }, {}] }] } })
})
