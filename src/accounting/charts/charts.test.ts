/*
 * Mounts the chart components with the API mocked, and follows each from its question to the list
 * that a point opens. A case lays its own settings over a shared view, names the rows that come
 * back, and states the query sent, the text of the second point and the filter handed on by a
 * click. The analytics mock adds its period to the query as it answers, so the expected filters
 * depend on the faked date. A last test covers points that were kept from an earlier read.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { equals } from '../../core/api/query'
import { navigate } from '../../core/navigation'
import { useSecurity } from '../../core/stores/security'
import type { DataRecord, QueryFilter, QueryOperation } from '../../core/types'
import Chart from './Chart.vue'
import DemoLineChart from './DemoLineChart.vue'
import MultiYearLineChart from './MultiYearLineChart.vue'
import PmStatusChart from './PmStatusChart.vue'

const and = (...filters: QueryFilter['filters']) => ({ logic: 'and', filters })
const inUse = equals('inUse', true)
/**
 * Saved for assets, so its names start at the asset. Charts whose rows merely lead to an asset
 * must put the path to it in front. Its grouping is expected in none of the questions, as the
 * points have groups of their own.
 */
const savedFor: QueryOperation = {
  filter: and(equals('site_name', 'North'), equals('Asset.name', 'A')),
  expands: [{ name: 'Site' }],
  groupBy: [{ field: 'site_name' }],
}
/**
 * The saved filter after prefixing: site_name gets the path in front and ends up with dots, while
 * Asset.name has its prefix already, whatever the case of its letters, and stays as it is.
 */
const fromSite = [equals('asset.site.name', 'North'), equals('Asset.name', 'A')]
/**
 * The year and month of the date that beforeEach sets; change them together.
 */
const periods = [equals('year', 2026), equals('month', 3)]

const view = {
  title: 'Costs',
  searchAndSelect: { entity: 'Asset' },
  data: { service: 'analytics', resource: 'rows', operation: { filter: and(inUse) } },
  details: { view: 'costs-list', filterProperty: 'state' },
  series: { type: 'pie', field: 'cost', aggregate: { aggregate: 'sum', field: 'state_name' } },
}
/**
 * Summed by state, in order of first occurrence: Due is 2 + 3 = 5 and comes first, Late is 1 and
 * comes second. That makes the second point read 2Late1: its place, its category and its value.
 */
const rows = [
  { state: { name: 'Due' }, cost: 2 },
  { state: { name: 'Late' }, cost: 1 },
  { state: { name: 'Due' }, cost: 3 },
]
const years = { type: 'line', field: 'cost', secondaryField: 'year' }
/**
 * Keys come capitalised, and must be turned into year and month before they can serve as fields or
 * conditions. February is absent, so a month can't be told from the place of its row.
 */
const months = [
  { key: { Year: 2025, Month: 1 }, aggregates: { cost: 4 } },
  { key: { Year: 2025, Month: 3 }, aggregates: { cost: 6 } },
  { key: { Year: 2026, Month: 1 }, aggregates: { cost: 5 } },
]
/**
 * Here the rows themselves come inside their group, instead of sums beside a key.
 */
const groups = [{ key: { Year: 2025 }, items: [{ year: 2025, month: 1, cost: 4 }] }]

interface Case {
  chart: Component
  view: DataRecord
  rows: DataRecord[]
  /**
   * Without it, no saved query takes part.
   */
  queryId?: number
  /**
   * The one query expected to be sent for rows, including the period that the analytics mock has
   * added by then.
   */
  asks: object
  /** The second figure that people can press, and what it hands to the list. */
  shows: string
  /**
   * The conditions of the list in their exact order: those of the question first, those of the
   * point last.
   */
  opens: object[]
  /**
   * The title of the chart, then the point, then the name of the saved query if there is one.
   */
  called: string
}
/**
 * The keys become part of the test names. Opened filters differ by chart: with a line for each
 * year, the choice of years is left out, as the point names its own year. One line through all
 * years keeps that choice beside the year and month of the point.
 */
const cases: Record<string, Case> = {
  'rows of this month': {
    chart: Chart,
    view: {},
    rows,
    asks: { filter: and(inUse, ...periods) },
    shows: '2Late1',
    opens: [inUse, ...periods, equals('state', 'Late')],
    called: 'Costs, Late',
  },
  'a saved query, for the record on screen': {
    chart: Chart,
    view: {
      entity: 'Asset',
      entityPrefix: 'asset',
      parameters: { contentId: 7, currentYear: true },
      data: { ...view.data, foreignKeyId: 'assetId' },
    },
    rows,
    queryId: 3,
    asks: { filter: and(...fromSite, inUse, equals('assetId', 7), periods[0]), expands: [{ name: 'Asset.Site' }] },
    shows: '2Late1',
    opens: [...fromSite, inUse, equals('assetId', 7), periods[0], equals('asset.state', 'Late')],
    called: 'Costs, Late, Northern',
  },
  'checkpoints of assets': {
    chart: PmStatusChart,
    view: { data: { ...view.data, service: 'maintenance' } },
    rows,
    queryId: 3,
    asks: { filter: and(...fromSite, inUse), expands: [{ name: 'Asset.Site' }, { name: 'Checkpoint' }] },
    shows: '2Late1',
    opens: [...fromSite, inUse, equals('state', 'Late')],
    called: 'Costs, Late, Northern',
  },
  'a line for each year': {
    chart: MultiYearLineChart,
    view: { series: years, parameters: { currentYear: true, yearsBack: 1 } },
    rows: months,
    asks: {
      amount: 1000,
      filter: and(inUse, { logic: 'or', filters: [equals('year', 2026), equals('year', 2025)] }),
      groupBy: [
        { field: 'year', dir: 'asc' },
        {
          field: 'month',
          dir: 'asc',
          aggregates: [{ operation: 'Sum(cost)', fieldName: 'cost', friendlyName: 'cost' }],
        },
      ],
    },
    // January of the second year: March of the first stands two rows below.
    shows: '5',
    opens: [inUse, equals('year', 2026), equals('month', 1)],
    called: 'Costs, Jan 2026',
  },
  'one line through all years': {
    chart: MultiYearLineChart,
    view: {
      series: { type: 'line', field: 'cost' },
      category: { field: 'month' },
      parameters: { currentYear: true },
      data: { ...view.data, operation: { filter: and(inUse), groupBy: [{ field: 'year' }, { field: 'month' }] } },
    },
    rows: months,
    asks: {
      amount: 1000,
      filter: and(inUse, { logic: 'or', filters: [periods[0]] }),
      groupBy: [{ field: 'year' }, { field: 'month' }],
    },
    shows: '36',
    opens: [inUse, { logic: 'or', filters: [periods[0]] }, equals('year', 2025), equals('month', 3)],
    called: 'Costs, 3',
  },
  'a line for each group': {
    chart: DemoLineChart,
    view: {
      data: { ...view.data, service: 'history', operation: { filter: and(inUse), groupBy: [{ field: 'year' }] } },
      series: { type: 'line', field: 'cost' },
      category: { field: 'month' },
      details: { view: 'costs-list', filterProperty: 'month' },
    },
    rows: [...groups, { key: { Year: 2026 }, items: [{ year: 2026, month: 1, cost: 5 }] }],
    asks: { filter: and(inUse), groupBy: [{ field: 'year' }] },
    shows: '5',
    opens: [inUse, equals('year', 2026), equals('month', 1)],
    called: 'Costs, 1 2026',
  },
}

beforeEach(() => {
  // Months count from zero here, so this is 5 March 2026. Faking the date alone leaves real timers
  // running, which flushPromises may need.
  vi.useFakeTimers({ now: new Date(2026, 2, 5), toFake: ['Date'] })
  setActivePinia(createPinia())
  // The permission bears the name of the view that the points open.
  useSecurity().setUserPermissions([{ name: 'costs-list', permissionTypeId: 3 }])
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([]))
  // Keeps logged errors out of the test output; they don't fail a test either.
  vi.spyOn(console, 'error').mockReturnValue()
})

it.each(Object.entries(cases))('asks for %s, and hands on what a point shows', async (_, one) => {
  // The id matches the queryId of the cases, and the name is what ends their expected figure. The
  // operation is stored as JSON text.
  const saved = { queryId: 3, name: 'Northern', value: JSON.stringify({ operation: savedFor }) }
  const sent: unknown[] = []
  const send = async (resource: string, query: unknown) => {
    // Looking up saved queries is answered but not recorded, so that sent holds nothing but
    // questions for rows.
    if (resource.endsWith('queries')) return answer([saved])
    // The round trip through JSON takes a copy of this moment, which later changes to the query
    // can't reach. It also drops keys that are undefined.
    sent.push(JSON.parse(JSON.stringify(query)))
    return answer(one.rows)
  }
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation((_area, resource, query) => send(resource, query))
  vi.spyOn(ApiService, 'fetchItemAnalyticsHistorical').mockImplementation((_area, resource, query) =>
    send(resource, query),
  )
  // Stands in for the service that adds the current period to the query it is given. No parameters
  // mean year and month; currentYear alone means the year.
  vi.spyOn(ApiService, 'fetchItemAnalyticsCurrent').mockImplementation((resource, query, asked) => {
    const { currentYear, currentMonth } = asked ?? { currentYear: true, currentMonth: true }
    // Pushing into the same object matters: readChart hands on the copy it sent, and that is how
    // the period reaches the opened list.
    query?.filter?.filters.push(...(currentMonth ? periods : currentYear ? [periods[0]] : []))
    return send(resource, query)
  })
  // The spread is shallow: a case that brings data or series replaces them whole, which is why
  // cases spread view.data again.
  const chart = mount(one.chart, { props: { view: { ...view, ...one.view }, parameters: { queryId: one.queryId } } })
  await flushPromises()
  // A second round for what starts only after the first answers are in, such as rows read once the
  // saved query is known.
  await flushPromises()
  expect(sent).toEqual([one.asks])

  const point = chart.findAll('.chart-view a')[1]
  expect(point.text()).toBe(one.shows)
  await point.trigger('click')
  // The list begins at its first page with ten records, whatever amount the chart itself asked
  // for. The filter is compared in full, so an extra condition fails as well.
  expect(navigate.to).toHaveBeenCalledWith('costs-list', {
    operation: expect.objectContaining({ page: 1, amount: 10, filter: and(...one.opens) }),
    figure: one.called,
  })
})

// With caching left out, the kept point shows and nothing is read. With false, one read replaces
// it by the sum for Due, 5.
it.each([
  [undefined, 0, '1Late7'],
  [false, 1, '1Due5'],
])('shows the points from the last time at once, unless caching is %s', async (caching, reads, first) => {
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(rows))
  // Any service but analytics reads through fetchItemList, the call that is counted here.
  const data = { ...view.data, service: 'maintenance' }
  // It needs a list of points and an asked entry to pass as a drawn chart.
  const value = { points: [{ category: 'Late', value: 7, conditions: [] }], asked: {} }
  const kept = { view: { ...view, data, caching, searchAndSelect: undefined }, parameters: { value } }
  const chart = mount(Chart, { props: kept })
  await flushPromises()
  expect([read.mock.calls.length, chart.find('.chart-view a').text()]).toEqual([reads, first])
})
