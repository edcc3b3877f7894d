/*
 * Mounts the table with a mocked service that holds a thousand costs, and checks what it asks for,
 * what it shows and what it tells its host. Rows come from the service page by page or, with the
 * data prop, from the host. The tests act through headings, keys and clicks, or send an event from
 * a child such as the grid, then compare the requests and events that follow. Answers arrive
 * asynchronously, so that flushPromises() stands between an action and a look at the rows it
 * brings.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { QVirtualScroll } from 'quasar'
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { equals } from '../../core/api/query'
import { toasts } from '../../core/messages'
import type { Schema } from '../../core/schema'
import type { DataRecord, QueryOperation } from '../../core/types'
import DataGrid from '../../widgets/DataGrid.vue'
import { GridGroup, UNREAD } from '../../widgets/grid/gridColumn'
import AdvancedFilter from '../filter/AdvancedFilter.vue'
import FilterPopover from '../savedQueries/FilterPopover.vue'
import DataTable from './DataTable.vue'

const schema: Schema = {
  name: 'cost',
  service: 'analytics',
  resource: 'costs',
  properties: {
    'asset.name': { title: 'Asset', type: 'string', listVisible: true },
    cost: { title: 'Cost', type: 'number', format: 'n2', listVisible: true },
    notes: { title: 'Notes', type: 'string' },
  },
}
/**
 * A cost equals the index of its row, so that a misplaced row is seen at once.
 */
const costs = Array.from({ length: 1_000 }, (_, index) => ({ asset: { name: `Truck ${index}` }, cost: index }))
let fetchItemList: MockInstance<typeof ApiService.fetchItemList>

/**
 * An answer of the service; the header with the total lets the table know its length from the
 * first page.
 */
const page = (records: DataRecord[], total = records.length) => ({
  data: records,
  status: 200,
  headers: { 'vantrel-total-count': String(total) },
})

beforeEach(() => {
  // Empties the state of the history entry, so that nothing kept there by one test reaches the
  // next.
  history.replaceState(null, '')
  setActivePinia(createPinia())
  toasts.length = 0
  fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, _resource, query) => {
    // Pages count from 1: page 6 of 100 rows is the slice from 500 to 600. The order asked for is
    // ignored here.
    const { page: number = 1, amount = 10 } = query as QueryOperation
    return page(costs.slice((number - 1) * amount, number * amount), costs.length)
  })
})

async function mountTable(props: object = {}) {
  const table = mount(DataTable, { props: { schema, ...props }, attachTo: document.body })
  await flushPromises()
  const grid = () => table.getComponent(DataGrid)
  // Row 0 is the one with the headings, so that the first record is row 1.
  const cells = (row: number) =>
    table
      .findAll('[role=row]')
      [row].findAll('[role]')
      .map((cell) => cell.text())
  const sortBy = (title: string) =>
    table
      .findAll('[role=columnheader] button')
      .find((heading) => heading.text() === title)
      ?.trigger('click')
  return { table, grid, cells, sortBy }
}

it('takes a late word of a longer list for what is there now', async () => {
  const { grid } = await mountTable({ data: costs.slice(0, 3) })
  grid().getComponent(QVirtualScroll).vm.$emit('virtual-scroll', { index: 40, from: 20, to: 60 })
  // Three rows end at index 2, to which both ends of the range 20 to 60 are cut.
  expect(grid().emitted('rows-shown')?.at(-1)).toEqual([2, 2])
})

it('reads the rows that come into sight, each at its place', async () => {
  const { table, grid, cells } = await mountTable()
  expect(table.get('[role=status]').text()).toBe('1,000 rows')
  expect(cells(0)).toEqual(['Asset', 'Cost'])
  expect(cells(3)).toEqual(['Truck 2', '2.00'])

  grid().vm.$emit('rows-shown', 550, 620)
  await flushPromises()
  // Pages hold 100 rows: 550 to 620 lie on page 6 (500 to 599) and page 7 (600 to 699). Pages 2 to
  // 5 are skipped, and row 499 stays UNREAD.
  expect(fetchItemList.mock.calls.map(([, , query]) => (query as QueryOperation).page)).toEqual([1, 6, 7])
  const { rows } = grid().props()
  expect([rows[499], rows[500], rows[699]]).toEqual([
    UNREAD,
    { asset: { name: 'Truck 500' }, cost: 500 },
    { asset: { name: 'Truck 699' }, cost: 699 },
  ])
})

it('reads on until a page comes short where the service does not count its rows', async () => {
  fetchItemList.mockImplementation(async (_area, _resource, query) => {
    const { page: number = 1, amount = 10 } = query as QueryOperation
    // Without the header with the total, a full first page of 100 leaves the end open. The second
    // brings 50, which ends the list at 150.
    return { ...page(costs.slice(0, 150).slice((number - 1) * amount, number * amount)), headers: {} }
  })
  const { table, grid } = await mountTable()
  expect(table.get('[role=status]').text()).toBe('More than 100 rows')
  grid().vm.$emit('rows-shown', 80, 100)
  await flushPromises()
  expect(table.get('[role=status]').text()).toBe('150 rows')
})

it('stays at its row while the person does not want to leave that', async () => {
  // Refuses the first choice and allows the next, so that the two presses leave a count of 0 and
  // then 1.
  const mayChoose = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true)
  const { table } = await mountTable({ showSummary: true, mayChoose })
  const press = async () => {
    await table.findAll('[role=row]')[2].trigger('click')
    await flushPromises()
    return table.emitted('show-summary')?.length ?? 0
  }
  expect([await press(), await press()]).toEqual([0, 1])
})

it('is found as it was left, with the summary of its row', async () => {
  const { table, sortBy } = await mountTable({ showSummary: true })
  await sortBy('Cost')
  await flushPromises()
  await table.findAll('[role=row]')[3].trigger('click')
  // A prop that changes after the choice must not cost the place.
  await table.setProps({ selectable: true })
  table.unmount()

  // A second table, as upon a return to the list, starts with the saved order and tells of the
  // chosen row without a click.
  const { table: later } = await mountTable({ showSummary: true })
  expect(fetchItemList.mock.lastCall?.[2]).toMatchObject({ orderBy: [{ field: 'cost', dir: 'asc' }] })
  expect(later.emitted('show-summary')).toEqual([[{ asset: { name: 'Truck 2' }, cost: 2 }]])
})

it('gives the room of short texts to the long ones', async () => {
  fetchItemList.mockResolvedValue(page([{ asset: { name: 'Truck for Preventive Maintenance' }, cost: 5 }]))
  const { grid } = await mountTable()
  const [asset, cost] = grid().props('columns')
  expect(asset.width).toBeGreaterThan(250)
  expect(cost.width).toBeLessThan(100)
})

it('lets the service sort, and drops what an earlier order brings late', async () => {
  const { cells, sortBy } = await mountTable()
  // Is replaced once the mock is called, and then lets the held request finish.
  let answerLate = () => {}
  fetchItemList.mockImplementationOnce(
    () => new Promise((resolve) => (answerLate = () => resolve(page([{ asset: { name: 'Late' } }])))),
  )
  await sortBy('Cost')
  // Answers the second sorting at once, while the first still waits.
  fetchItemList.mockResolvedValueOnce(page([{ asset: { name: 'Ambulance' }, cost: 5 }]))
  await sortBy('Asset')
  await flushPromises()
  // The older answer arrives last and must not take the place of Ambulance.
  answerLate()
  await flushPromises()
  expect(fetchItemList).toHaveBeenLastCalledWith(
    'analytics',
    'costs',
    expect.objectContaining({ orderBy: [{ field: 'asset.name', dir: 'asc' }] }),
  )
  expect(cells(1)).toEqual(['Ambulance', '5.00'])
})

it('keeps what it shows when reading anew fails', async () => {
  const { table, cells, sortBy } = await mountTable()
  // Fails once; after that the mock answers as set up, so that trying again succeeds.
  fetchItemList.mockRejectedValueOnce({ message: 'Network Error' })
  await sortBy('Cost')
  await flushPromises()
  expect(cells(1)).toEqual(['Truck 0', '0.00'])
  expect(table.text()).toContain('The list could not be loaded anew.')

  const retry = table.findAll('button').find((button) => button.text() === 'Try again')
  await retry?.trigger('click')
  await flushPromises()
  expect(table.text()).not.toContain('could not')
})

it('shows groups with their totals, and closes them', async () => {
  const aggregates = [{ aggregate: 'sum', field: 'cost', column: 'cost' }]
  // The totals 7 and 8 are not the sums of the rows, 3 and 7, which shows that they are taken from
  // the answer.
  const groups = [
    { key: { assetname: 'Truck 1' }, aggregates: { cost: 7 }, items: costs.slice(0, 3) },
    { key: { assetname: 'Truck 2' }, aggregates: { cost: 8 }, items: costs.slice(3, 5) },
  ]
  fetchItemList.mockResolvedValue(page(groups))
  const { table, grid, cells } = await mountTable({
    defaultOperation: { groupBy: [{ field: 'asset.name', aggregates }] },
  })
  expect(grid().props('rows')[0]).toBeInstanceOf(GridGroup)
  expect(cells(1)).toEqual(['Asset: Truck 1 (3)', '7.00'])
  expect(cells(2)).toEqual(['Truck 0', '0.00'])

  await table.findAll('[role=row]')[1].trigger('click')
  // The three rows of the first group are gone, so that the second group follows right behind it.
  expect(cells(2)).toEqual(['Asset: Truck 2 (2)', '8.00'])
})

it('hands over the chosen row as it was prepared, not as it is shown', async () => {
  // Adds a field that has no column, and which the chosen row must still carry.
  const prepareRows = (rows: DataRecord[]) => rows.map((row) => ({ ...row, Tire_Size: 12 }))
  const { table, grid } = await mountTable({ prepareRows, showSummary: true, selectable: true })
  await grid().trigger('keydown', { key: 'ArrowDown' })
  await grid().trigger('keydown', { key: 'Enter' })
  expect(table.emitted('show-summary')).toEqual([[{ asset: { name: 'Truck 1' }, cost: 1, Tire_Size: 12 }]])
  expect(table.get('[aria-selected=true]').text()).toContain('Truck 1')
})

it('sorts by itself what its host hands over', async () => {
  const { table, grid, cells, sortBy } = await mountTable({ data: [costs[12], costs[3]], showDetails: true })
  await sortBy('Asset')
  // Numbers in texts count as numbers: character by character, Truck 12 would stand before Truck
  // 3.
  expect(cells(1)).toEqual(['Truck 3', '3.00'])
  expect(fetchItemList).not.toHaveBeenCalled()

  await grid().trigger('keydown', { key: 'End' })
  // The End key had led to the second of two rows; with a single row left, Enter opens that one.
  await table.setProps({ data: [costs[7]] })
  await grid().trigger('keydown', { key: 'Enter' })
  expect(table.emitted('show-details')).toEqual([[{ asset: { name: 'Truck 7' }, cost: 7 }]])
})

it('lets its host draw the cells of a column, whose buttons do not open the row', async () => {
  const cells = { cost: { props: ['row'], template: '<button>Delete {{ row.asset.name }}</button>' } }
  const { table } = await mountTable({ cells, showDetails: true })
  // The click bubbles up from the button through the row, which must not take it for its own.
  await table.get('[role=gridcell] button').trigger('click')
  expect(table.emitted('show-details')).toBeUndefined()
  expect(table.get('[role=gridcell] button').text()).toBe('Delete Truck 0')
})

it('hides the conditions that hold under every filter from whoever changes the filter', async () => {
  const { table, sortBy } = await mountTable({ fixedConditions: [equals('partStore_partStoreId', 7)] })
  const found = () => (fetchItemList.mock.lastCall?.[2] as QueryOperation).filter?.filters
  // The condition is asked for as a path, though it was given with an underscore.
  expect(found()).toEqual([equals('partStore.partStoreId', 7)])
  expect(table.get('[role=status]').text()).toBe('1,000 rows')

  await sortBy('Cost')
  // The host is told of the order alone; the fixed condition stays out.
  expect(table.emitted('operation-updated')).toEqual([[{ orderBy: [{ field: 'cost', dir: 'asc' }] }]])
  await table
    .findAll('button')
    .find((button) => button.text() === 'Filter')
    ?.trigger('click')
  await vi.waitFor(() => expect(table.findComponent(AdvancedFilter).props('operation').filter).toBeUndefined())

  await table.setProps({ fixedConditions: [equals('partStore_partStoreId', 8)] })
  expect(found()).toEqual([equals('partStore.partStoreId', 8)])
})

it('tells its host of every change of the query, and starts with the one it is told', async () => {
  const byName = (name: string): QueryOperation => ({ filter: { logic: 'and', filters: [equals('asset.name', name)] } })
  // Starts from a filter and keeps no place, so that the last mounting must return to José.
  const choice = { schema: { ...schema, entity: 'Asset' }, startOperation: byName('José'), keepsPlace: false }
  const { table, sortBy } = await mountTable(choice)
  const press = (label: string) =>
    table
      .findAll('button')
      .find((button) => button.text() === label)
      ?.trigger('click')
  const told = () => table.emitted<[QueryOperation]>('operation-updated')?.at(-1)?.[0]
  const asked = () => fetchItemList.mock.lastCall?.[2]

  await sortBy('Cost')
  const orderBy = [{ field: 'cost', dir: 'asc' }]
  // Sorting adds to the query in effect, while the filters chosen below replace it, order
  // included.
  expect(told()).toEqual({ ...byName('José'), orderBy })
  await press('Filter')
  // The filter is imported upon the click, so that it is there once that import has settled.
  await vi.dynamicImportSettled()
  await flushPromises()
  table.getComponent(AdvancedFilter).vm.$emit('set-operation', byName('Zoë'))
  expect(told()).toEqual(byName('Zoë'))
  table.getComponent(FilterPopover).vm.$emit('filter', byName('Ana'), { queryId: 3, name: 'Of Ana' })
  expect(told()).toEqual(byName('Ana'))
  expect(asked()).toMatchObject(byName('Ana'))
  // Lets the list for Ana arrive, since that is what must stay on show when the next reading
  // fails.
  await flushPromises()
  fetchItemList.mockRejectedValueOnce({ message: 'Network Error' })
  await press('Clear Filter')
  expect(told()).toEqual({})
  expect(asked()).not.toHaveProperty('filter')
  await flushPromises()
  // What shows is still the filtered list.
  expect(table.get('[role=status]').text()).toBe('1,000 rows: Saved filter "Of Ana"')
  table.unmount()

  await mountTable(choice)
  expect(asked()).toMatchObject(byName('José'))
})

it('reads the address that its host names, also when that becomes another', async () => {
  const get = vi.spyOn(ApiService, 'getList').mockResolvedValue(page(costs.slice(0, 2)))
  const { table } = await mountTable({ fetchUrl: '/events/1/details' })
  await table.setProps({ fetchUrl: '/events/2/details' })
  // The address is read through getList as it stands, once for the first and once more after the
  // change.
  expect(get.mock.calls.map(([url]) => url)).toEqual(['/events/1/details', '/events/2/details'])
})
