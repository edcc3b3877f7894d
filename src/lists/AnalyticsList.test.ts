/*
 * Mounts the analytics list on mocked service calls and checks what reaches the table, the touch
 * list, the summary beside the table and the request for rows. The mocked `fetchItemList` answers
 * from `records` by the name of the resource, so rows and definitions of custom fields take the
 * same path. `open` mounts the list and waits for pending promises, so the device, the records and
 * the mocks must be set before it is called. The table and the filter popover are driven by the
 * events they emit.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { equals } from '../core/api/query'
import { toasts } from '../core/messages'
import { useCards } from '../core/stores/cards'
import { useDevice } from '../core/stores/device'
import type { CardParameters, DataRecord, Entity } from '../core/types'
import type { AnalyticsDefinition } from '../core/views'
import { registerComponents } from '../core/registry'
import AnalyticsList from './AnalyticsList.vue'
import ListView from './ListView.vue'
import FilterPopover from './savedQueries/FilterPopover.vue'
import DataTable from './table/DataTable.vue'

const asset = { entityId: 1, entityName: 'Vantrel.Asset', friendlyName: 'Asset' } as Entity
const schema = {
  name: 'costs',
  entity: 'Asset',
  service: 'analytics',
  resource: 'costs',
  properties: {
    'asset.name': { title: 'Asset', listVisible: true },
    cost: { title: 'Cost', type: 'number', listVisible: true },
  },
}
/**
 * Both values arrive as text. The one for the tires has to become a real `false` in its column,
 * because the string "false" counts as true in JavaScript.
 */
const customFieldContent = [
  { customField: { customFieldName: 'Fuel Card' }, value: '0471' },
  { customField: { customFieldName: 'Winter Tires' }, value: 'false' },
]
const text = { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' }
const yesNo = { dataTypeId: 2, dataTypeName: 'System.Boolean', typeDescription: 'Boolean' }

let records: Record<string, DataRecord[]>

async function open(changes: Partial<AnalyticsDefinition> = {}, parameters?: CardParameters) {
  // `changes` comes last and so wins over the defaults: a view with `schema: 'costs'` has only a
  // name where the others have the whole schema.
  const view = { schema, data: { service: 'analytics', resource: 'costs', operation: {} }, queryable: true, ...changes }
  const list = mount(AnalyticsList, { props: { view, parameters }, attachTo: document.body })
  await flushPromises()
  return list
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  // Emptied in place, because it is one imported array that the tests of this file share.
  toasts.length = 0
  useDevice().isMobile = false
  records = {
    costs: [{ cost: 7, asset: { name: 'Crane', customFieldContent } }],
    customfields: [
      { customFieldName: 'Fuel Card', fieldType: { dataType: text } },
      { customFieldName: 'Winter Tires', fieldType: { dataType: yesNo } },
    ],
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([asset]))
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    const data = records[resource] ?? []
    return { data, status: 200, headers: { 'vantrel-total-count': String(data.length) } }
  })
})

const table = (list: VueWrapper) => list.getComponent(DataTable)
/**
 * Hidden columns may still be in the schema that the table gets, so only those marked visible
 * count.
 */
const columns = (list: VueWrapper) => {
  const { properties } = table(list).props('schema')
  return Object.keys(properties).filter((name) => properties[name].listVisible)
}

it('shows the row that is chosen beside the table, which keeps some of its columns meanwhile', async () => {
  vi.spyOn(useCards(), 'isAllowed').mockReturnValue(true)
  const list = await open({ summary: { listFields: ['cost'] }, showSaveFilter: true })
  // A custom field becomes a column after those of the schema, with an underscore for the blank in
  // its name.
  expect(columns(list)).toEqual(['asset.name', 'cost', 'Fuel_Card', 'Winter_Tires'])
  expect(list.text()).toContain('Save Filter')

  // Without a row the event only opens the summary, which then asks for a click. With a row it
  // fills it.
  table(list).vm.$emit('show-summary')
  await flushPromises()
  expect(list.get('aside').text()).toBe('Please click on an item from the list to the left.')
  table(list).vm.$emit('show-summary', { asset: { name: 'Crane' }, cost: 7 })
  await flushPromises()
  // The text of titles and values runs together: Asset, Crane, Cost, 7. The summary shows the
  // asset too, although `listFields` keeps that column out of the table meanwhile.
  expect(list.get('aside').text()).toBe('AssetCraneCost7')
  expect(columns(list)).toEqual(['cost'])
  expect(table(list).props()).toMatchObject({ selectable: true, showFiltering: false })
  expect(list.text()).not.toContain('Save Filter')

  await list.get('[aria-label="Close summary"]').trigger('click')
  expect(list.find('aside').exists()).toBe(false)
  expect(table(list).props()).toMatchObject({ selectable: false, showFiltering: true })
})

it('fills the columns of custom fields from the record that a row is about', async () => {
  const list = await open()
  const prepare = table(list).props('prepareRows')
  // The second row has no asset to read custom fields from, and passes through without values for
  // them.
  expect(prepare?.([...records.costs, { cost: 8 }])).toEqual([
    { ...records.costs[0], Fuel_Card: '0471', Winter_Tires: false },
    { cost: 8 },
  ])
})

it('is the touch list on phones, where nothing can be added', async () => {
  useDevice().isMobile = true
  const list = await open({ details: { view: 'asset-details' } })
  expect(list.findComponent(DataTable).exists()).toBe(false)
  expect(list.getComponent(ListView).text()).toContain('Crane')
  // Crane was found just before, so the buttons are read from a list that has loaded, not from an
  // empty one.
  expect(list.findAll('button').map((button) => button.text())).not.toContain('Add')
})

it.each([
  ['a table', false],
  ['the touch list', true],
])('keeps to its year in %s, whatever the saved filter', async (_, isMobile) => {
  useDevice().isMobile = isMobile
  const list = await open({ currentYear: true })
  // Two names joined by "or" are the telling case: with the year put into the same group, a crane
  // of another year would match by its name alone. The year must therefore stand beside the whole
  // group under an "and".
  const cranes = { logic: 'or', filters: [equals('asset.name', 'Crane'), equals('asset.name', 'Hoist')] }
  list.getComponent(FilterPopover).vm.$emit('filter', { filter: cranes })
  // What belongs to the columns may be read after the rows.
  const filter = { logic: 'and', filters: [cranes, equals('year', new Date().getFullYear())] }
  // Compares the filter only, and leaves the rest of the query open.
  const ofFilter = expect.objectContaining({ filter })
  await vi.waitFor(() => expect(ApiService.fetchItemList).toHaveBeenCalledWith('analytics', 'costs', ofFilter))
})

it('takes the schema that the opener names, else its own', async () => {
  const fetch = vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ ...schema, title: 'By month' }))
  expect(table(await open({}, { schema: 'by-month' })).props('schema').title).toBe('By month')
  expect(fetch).toHaveBeenCalledWith('by-month')

  // This mock keeps rejecting, for the last step as well.
  fetch.mockRejectedValue(new Error('Network Error'))
  // When the named schema can't be fetched, the list falls back to the one in its view and reports
  // the failure once.
  expect(table(await open({}, { schema: 'by-month' })).props('schema').name).toBe('costs')
  expect(toasts.map(({ text }) => text)).toEqual(['Network Error'])
  // Here the view itself has only a name for its schema, so there is nothing to fall back on.
  expect((await open({ schema: 'costs' })).text()).toContain('This list could not be loaded.')
})

it('shows the summary above the list once a room offers it', async () => {
  const topSummaryDetail = { name: 'organizationalUnit' }
  // This list has to be opened before the component is registered below, or its absence could not
  // be seen.
  expect((await open({ topSummaryDetail })).find('.above').exists()).toBe(false)

  // Vue prints an object in a template as indented JSON, which explains the blank after the colon
  // in the expected text.
  const Header = { props: ['summaryDetail', 'transactionDates'], template: '<p>{{ transactionDates }}</p>' }
  registerComponents({ TopSummaryDetail: async () => ({ default: Header }) })
  // The dates that the header receives come from the row itself.
  records.costs = [{ cost: 7, transactionDateBegin: 'May', transactionDateEnd: 'June' }]
  expect((await open({ topSummaryDetail })).get('.above').text()).toContain('"transactionDateEnd": "June"')
})
