/*
 * Runs the tile against a mocked ApiService and a simulated clock, and checks the figure it shows,
 * the reads it makes and the list it opens. Each test mounts the tile through `show`, and many
 * then move the clock, report a change of a record or alter what the service answers. The waits
 * come from `useLiveFigure`: 30 seconds for a kept figure, 600 seconds between reads and 3 seconds
 * after a failure. One mocked method serves counts, saved queries and custom fields alike, so
 * `counts` tells its calls apart by their resource.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { equals } from '../../core/api/query'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import type { CardParameters, Entity } from '../../core/types'
import type { FigureDefinition } from '../../core/views'
import KpiLinkBlock from './KpiLinkBlock.vue'

/**
 * An `or` group, so a condition merely appended to it would widen the count. The tests expect it
 * to stay a group of its own inside an `and`.
 */
const either = { logic: 'or', filters: [equals('priority', 1), equals('priority', 2)] }
const view: FigureDefinition = {
  subtitles: ['Open Work Orders'],
  entity: 'WorkOrder',
  data: { service: 'maintenance', resource: 'workorders', operation: { filter: either }, foreignKeyId: 'assetId' },
  details: { view: 'work-orders-list' },
}
/**
 * The name has to be `Vantrel.` plus the entity of the view, or a reported change would not lead
 * to a new read.
 */
const workOrder = { entityId: 123, entityName: 'Vantrel.WorkOrder' } as Entity
/**
 * Both names hold a "_", but only the first stands for a path: `site_name` becomes `site.name`,
 * while `Radio_Band` is the custom field below and has to stay as it is.
 */
const inNorth = [equals('site_name', 'North'), equals('Radio_Band', 'B')]
const saved = { operation: { groupBy: [{ field: 'site_name' }], filter: { filters: inNorth } } }
const radioBand = { customFieldName: 'Radio Band', fieldType: { dataType: { dataTypeName: 'System.String' } } }

/**
 * Read anew at each mocked call, so a test can change it between two reads.
 */
let count: number
const counts = () => vi.mocked(ApiService.fetchItemList).mock.calls.filter(([, resource]) => resource === 'workorders')

/**
 * The changes replace whole entries of the view: a test that passes its own `data` also drops the
 * filter and the foreign key.
 */
async function show(changes: Partial<FigureDefinition> = {}, parameters?: CardParameters) {
  const tile = mount(KpiLinkBlock, { props: { view: { ...view, ...changes }, parameters } })
  await flushPromises()
  return tile
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useSecurity().setUserPermissions([{ name: 'work-orders-list', permissionTypeId: 3 }])
  // The list of toasts is shared by the whole module, so messages of an earlier test would still
  // be in it.
  toasts.length = 0
  count = 12
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workOrder]))
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'work-order', properties: {} }))
  // The total travels in a header while the body holds a single empty record, so a figure of 12
  // can't come from the length of the list.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    if (resource === 'queries') return answer([{ queryId: 3, name: 'North', value: JSON.stringify(saved) }])
    if (resource === 'customfields') return answer([radioBand])
    return { ...answer([{}]), headers: { 'vantrel-total-count': String(count) } }
  })
})
afterEach(() => void vi.useRealTimers())

it('counts the records that belong to the one on screen, and opens them', async () => {
  const tile = await show({ parameters: { contentId: 7 } })
  const link = tile.get('a')
  expect([link.text(), link.attributes('aria-label')]).toEqual(['12', 'Open Work Orders: 12'])
  expect(tile.emitted('view-updated')).toEqual([[{ value: 12 }]])

  // The list must open with the very filter that was counted, or it would show other records than
  // the figure promises.
  await link.trigger('click')
  const filter = { logic: 'and', filters: [either, equals('assetId', 7)] }
  expect(counts()[0][2]).toMatchObject({ filter })
  expect(navigate.to).toHaveBeenCalledWith('work-orders-list', {
    operation: { filter, page: 1, amount: 10 },
    figure: 'Open Work Orders',
  })
})

it('is no link for whoever may not open the list', async () => {
  useSecurity().setUserPermissions([])
  const tile = await show()
  expect([tile.text(), tile.find('a').exists()]).toEqual(['Open Work Orders12', false])
})

// The kept 9 puts the first read off by 30 seconds: nothing is asked at 29,999 ms, and one
// millisecond later the 12 arrives.
it('shows the figure from the last time at once, and a new one when it is older or the records have changed', async () => {
  const tile = await show({}, { value: 9 })
  await vi.advanceTimersByTimeAsync(29_999)
  expect([tile.get('a').text(), counts().length]).toEqual(['9', 0])
  await vi.advanceTimersByTimeAsync(1)
  expect(tile.get('a').text()).toBe('12')

  count = 1300
  // A mere fetch changes no record and must not cause a read; only the `create` after it does,
  // which makes two counts in all.
  useEntities().updateEntityActions({ action: 'fetch', itemId: 1, entity: workOrder })
  useEntities().updateEntityActions({ action: 'create', itemId: 1, entity: workOrder })
  await flushPromises()
  expect([tile.get('a').text(), counts().length]).toEqual(['1,300', 2])
  // Hands the figure back as a host that keeps it would. The query stays the same, so this starts
  // no read, and the next one is due only after the full 600 seconds.
  await tile.setProps({ parameters: { value: 1300 } })
  await vi.advanceTimersByTimeAsync(599_999)
  expect(counts()).toHaveLength(2)
})

// The grouping of the saved query is dropped, and the condition of the tile joins its filters
// under `and`. A single count also shows that nothing was counted before the saved query was
// known.
it('counts with a saved query, also on custom fields, whose conditions never widen those of the tile', async () => {
  await show({ searchAndSelect: { entity: 'WorkOrder' } }, { queryId: 3 })
  expect(counts().map(([, , query]) => query)).toEqual([
    {
      page: 1,
      amount: 1,
      filter: { logic: 'and', filters: [equals('site.name', 'North'), equals('Radio_Band', 'B'), either] },
    },
  ])
})

it('counts nothing while the chosen query is still on its way', async () => {
  // The request for the saved queries never settles, so the query stays unknown and even a
  // reported change may not lead to a count over all records of the tile.
  vi.mocked(ApiService.fetchItemList).mockReturnValueOnce(new Promise(() => {}))
  await show({ searchAndSelect: { entity: 'WorkOrder' } }, { queryId: 3 })
  useEntities().updateEntityActions({ action: 'create', itemId: 1, entity: workOrder })
  await flushPromises()
  expect(counts()).toEqual([])
})

it('shows one figure of the analytics', async () => {
  const read = vi.spyOn(ApiService, 'fetchItemAnalyticsCurrent').mockResolvedValue(answer([{ cost: 1234.567 }]))
  const data = { service: 'analytics', resource: 'costs' }
  expect((await show({ field: 'cost', data })).text()).toContain('1,234.57')
  // An answer without content counts as 0, not as a missing figure.
  read.mockResolvedValue({ ...answer([]), status: 204 })
  expect((await show({ field: 'cost', data })).get('a').text()).toBe('0')
})

it('keeps its figure while reads fail, tells so once, and is well again by itself', async () => {
  const tile = await show()
  const list = vi.mocked(ApiService.fetchItemList)
  // Kept so that the service can recover later in the test.
  const works = list.getMockImplementation()
  list.mockRejectedValue(new Error('Network Error'))
  await vi.advanceTimersByTimeAsync(600_000)
  expect(tile.text()).toContain('12Could not be updated')
  expect(toasts.map(({ text }) => text)).toEqual(['Network Error'])

  toasts.length = 0
  await vi.advanceTimersByTimeAsync(10_000)
  // Five reads: the first, the failed one after 600 seconds, and the retries 3, 6 and 9 seconds
  // later. None of the retries may raise another toast.
  expect([counts().length, toasts.length]).toEqual([5, 0])
  if (works) list.mockImplementation(works)
  // Reaches the retry at 12 seconds, whose success also takes the note about the failure away.
  await vi.advanceTimersByTimeAsync(3_000)
  expect(tile.text()).toBe('Open Work Orders12')
})

it('reads no more once it is gone, even when an answer is still on its way', async () => {
  let arrive = () => {}
  // The answer is held back until `arrive` is called, which happens after the tile is gone. An
  // hour would have room for six more reads.
  vi.mocked(ApiService.fetchItemList).mockReturnValue(new Promise((resolve) => (arrive = () => resolve(answer([])))))
  const tile = await show()
  tile.unmount()
  arrive()
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(counts()).toHaveLength(1)
})
