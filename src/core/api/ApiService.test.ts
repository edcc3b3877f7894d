import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { textFromBase64 } from '../browser/base64'
import { useCache } from '../stores/cache'
import type { QueryOperation } from '../types'
import { ApiService } from './ApiService'
import { toQueryString } from './queryString'
import { JSON_TYPE, serve } from './server.fixture'

/**
 * In order of arrival. The method is in lower case before the address, as in "get /path", so one
 * text covers both; a body is kept as parsed JSON.
 */
let requests: { call: string; body: unknown }[]
/**
 * Turned into JSON on arrival. `undefined` gives no text at all, which suits a status of 204.
 */
let answer: unknown
let status: number

// A new Pinia keeps a card that one test puts into the cache out of the next test. With an empty
// base URL, the recorded addresses begin with the path.
beforeEach(() => {
  setActivePinia(createPinia())
  requests = []
  answer = []
  status = 200
  ApiService.setBaseUrl('')
  serve(({ method, url, body }) => {
    requests.push({ call: `${method.toLowerCase()} ${url}`, body: body && JSON.parse(body) })
    return { status, body: JSON.stringify(answer), headers: JSON_TYPE }
  })
})

const page = { page: 1, amount: 10 }
/**
 * What `page` becomes in a query; the tables below use it wherever an operation is sent along.
 */
const PAGE = 'operation=eyJwYWdlIjoxLCJhbW91bnQiOjEwfQ=='

// An operation may come bare or beside `urlParameters`. The operation is written first, whatever
// the order of the members, and empty ones leave no "?" behind.
it.each([
  [undefined, ''],
  [{}, ''],
  [page, `?${PAGE}`],
  [{ urlParameters: { parentId: 5 } }, '?parentId=5'],
  [{ urlParameters: { parentId: 5, path: 'a/b' }, operation: page }, `?${PAGE}&parentId=5&path=a/b`],
  [{ operation: {}, urlParameters: {} }, ''],
])('writes the operation %j as "%s"', (operation, text) => {
  expect(toQueryString(operation)).toBe(text)
})

// The id is refused while the address is being built, before there is a promise. So the call
// itself throws, and `rejects` would not catch it.
it('never lets an id lead up the path', () => {
  expect(() => ApiService.fetchEditItem('maintenance', 'tasks', '..')).toThrow('There is no record')
})

// The first read gets the empty list that the hook has set. The id holds more than dots, so it is
// allowed, but its slash and question mark are encoded and it stays one segment.
it('takes an empty list for no record', async () => {
  const read = () => ApiService.fetchEditItem('assets', 'assets', 'a/..?')
  await expect(read()).rejects.toThrow('without the record')
  answer = { assetId: 7 }
  await expect(read()).resolves.toMatchObject({ data: answer })
  expect(requests.at(-1)?.call).toBe('get /assets/assets/a%2F..%3F/edit')
})

// The value is chosen so that its base64 contains a "+", which the check for "%2B" confirms.
// Unencoded, it would come back from URLSearchParams as a blank and spoil the base64.
it('gets every text through a query, where a server reads "+" as a blank', () => {
  const operation = { filter: { filters: [{ field: 'name', operator: 'eq', value: '>>> O’Brien’s Zürich >>>' }] } }
  const query = toQueryString(operation)
  expect(query).toContain('%2B')
  expect(JSON.parse(textFromBase64(new URLSearchParams(query).get('operation') ?? ''))).toEqual(operation)
})

// Pairs a request with the call that must send it. Several paths bring their own query, so the
// operation has to follow with "&" instead of a second "?".
it.each<[string, () => Promise<unknown>]>([
  [`get /assets/assets?${PAGE}`, () => ApiService.fetchItemList('assets', 'assets', page)],
  [
    'post /assets/assets/7/retire?why=old',
    () => ApiService.postItemAction('assets', 'assets', 7, 'retire?why=old', {}),
  ],
  [`get /a/b/c?d=1&${PAGE}`, () => ApiService.fetchItemListAction('a', 'b', 'c?d=1', page)],
  [`get /a/b?c=d&${PAGE}`, () => ApiService.getList('/a/b?c=d', page)],
  ['post /a/b/7/close', () => ApiService.updateItemResource('a', 'b', 7, 'close', {})],
  ['get /path?operation=e30=', () => ApiService.get('path')],
  ['get /path?a=1&operation=e30=', () => ApiService.get('path?a=1')],
  ['get /path?operation=abc', () => ApiService.get('path', 'abc')],
  ['get /path', () => ApiService.get('path', null)],
  ['get /documents/attachment/GetDocuments?documentIds=4&documentIds=9', () => ApiService.fetchEntityDocuments([4, 9])],
  ['get /documents/attachment/GetDocuments', () => ApiService.fetchEntityDocuments([])],
  [`get /documents/attachment/Drive?path=%2F&${PAGE}`, () => ApiService.fetchProviderDocuments('Drive', page)],
  ['post /assets/physicalmeters/changephysicalmeter', () => ApiService.changePhysicalMeter({})],
  ['get /settings/settings/GetApplicable?key=A.B&siteId=3&ouId=', () => ApiService.getApplicableSetting('A.B', 3)],
])('sends %s', async (call, send) => {
  // Comparing the whole list also fails a call that sends a second request.
  await send()
  expect(requests.map((request) => request.call)).toEqual([call])
})

const totals = { groupBy: [{ field: 'site' }], globalAggregates: [{ operation: 'Sum(cost)', fieldName: 'all' }] }
const groups = { groups: [{ key: { site: 'North' }, aggregates: {}, items: [] }], aggregates: [{ all: 7 }] }

// Each row is read three times: with the right shape, with a wrong one under status 200, which
// must reject, and with a 204 without a body, which must give the empty value of that shape.
it.each([
  ['a list', () => ApiService.fetchItemList('assets', 'assets'), [{ assetId: 1 }], groups, []],
  ['a list', () => ApiService.getList('/events/1?all=true', page), [{ eventId: 1 }], { message: 'Try again' }, []],
  [
    'groups and their totals',
    () => ApiService.fetchItemGroups('analytics', 'costs', totals),
    groups,
    groups.groups,
    { groups: [], aggregates: [] },
  ],
])('answers with %s or not at all', async (expected, read, right, wrong, empty) => {
  answer = right
  expect((await read()).data).toEqual(right)
  answer = wrong
  await expect(read()).rejects.toThrow(`The service did not answer with ${expected}.`)
  answer = undefined
  status = 204
  expect((await read()).data).toEqual(empty)
})

// `asset` goes as null because the `assetId` of 12 beside it says the same. `site` stays whole,
// for the `siteId` beside it is 0 while its own is 1.
it('sends ids in place of nested records, and never the edit metadata', async () => {
  const item = { asset: { assetId: 12 }, assetId: 12, site: { siteId: 1 }, siteId: 0, editMetadata: [] }
  const sent = { asset: null, assetId: 12, site: { siteId: 1 }, siteId: 0 }
  await ApiService.createItem('a', 'b', item)
  await ApiService.updateCollection('a', 'b', [{ ...item, at: new Date('2024-03-05T14:07:09Z') }])

  expect(requests[0].body).toEqual(sent)
  expect(requests[1].body).toEqual([{ ...sent, at: '2024-03-05T14:07:09.000Z' }])
  // The caller's item still has its nested record, so the body must be prepared in a copy.
  expect(item.asset).toEqual({ assetId: 12 })
})

// The same operation is sent in December and again in January. The times have no zone and are
// therefore local, as are the year and month that the code takes from the clock.
it('narrows figures to the current month without piling up conditions', async () => {
  vi.useFakeTimers({ now: new Date('2024-12-31T12:00') })
  const red = { logic: 'or', filters: [{ field: 'color', operator: 'eq', value: 'red' }] }
  const operation: QueryOperation = { filter: red }
  await ApiService.fetchItemAnalyticsCurrent('costs', operation)
  vi.setSystemTime(new Date('2025-01-01T12:00'))
  await ApiService.fetchItemAnalyticsCurrent('costs', operation)

  const month = [
    { field: 'year', operator: 'eq', value: 2025 },
    { field: 'month', operator: 'eq', value: 1 },
  ]
  // The "or" filter stays whole inside the "and", and nothing of 2024 is left.
  expect(operation.filter).toEqual({ logic: 'and', filters: [red, ...month] })
  vi.useRealTimers()
})

it('asks for a schema until one comes, and hands each caller a copy', async () => {
  answer = null
  await expect(ApiService.fetchSchema('work order')).rejects.toThrow('did not answer with the description')
  // Forgets the failed request, so that the list below shows one request for the two reads that
  // succeed.
  requests.length = 0
  answer = { properties: { name: {} } }
  const first = await ApiService.fetchSchema('work order')
  // Spoils the first caller's copy; the second read must not notice.
  first.data.properties = {}
  const second = await ApiService.fetchSchema('work order')

  expect(requests.map(({ call }) => call)).toEqual(['get /uimanagement/schema/work%20order'])
  expect(second.data).toEqual({ name: 'work order', properties: { name: {} } })
})

// The kept card needs no request, so only the second one shows up in `requests`. Its name is
// encoded, and the store still holds one card afterwards.
it('answers with a kept card, and leaves the keeping of others to the cards store', async () => {
  useCache().cards.push({ name: 'tasks', title: 'Tasks' })
  expect((await ApiService.fetchCard('tasks')).data).toEqual({ name: 'tasks', title: 'Tasks' })
  answer = { container: { rows: [{ columns: [{ view: { name: 'ContentList' } }] }] } }
  await ApiService.fetchCard('a/b')
  expect(requests.map(({ call }) => call)).toEqual(['get /uimanagement/cards/card-a%2Fb'])
  expect(useCache().cards).toHaveLength(1)
})

// The answer is a list, so it passes as one, but its entry has no `entityId`.
it('takes nothing else for an entity', async () => {
  answer = [{ message: 'Try again' }]
  await expect(ApiService.fetchEntity('workorders')).rejects.toThrow('did not answer with a kind of record')
})
