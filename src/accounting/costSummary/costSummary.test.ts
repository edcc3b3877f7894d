/*
 * Checks how cost rows become the points of a chart, and how a saved configuration becomes filters
 * and a subject. The first tests feed rows to pointsOf, the last builds sections with JSON queries
 * as they are stored.
 */
import { expect, it } from 'vitest'
import { allOf, equals } from '../../core/api/query'
import type { QueryFilter } from '../../core/types'
import { configuredFilters, configuredSubject, type CostSummaryChart } from './costSummaryView'
import { pointsOf } from './summaryPoints'

const chart: CostSummaryChart = {
  category: 'Costs',
  title: 'Codes',
  url: '/codes',
  type: 'pie',
  displayId: 'codeId',
  display: ['code', 'description'],
  operations: {},
}
/**
 * Ids start at 0, and every row costs 10, so nine rows make 90.
 */
const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ codeId: index, code: `0${index}`, description: 'Brakes', cost: 10 }))

// Nine rows are drawn at most, and the rest is the total less those: for twelve rows and 125 that
// is 125 - 90 = 35. A rest of 0.009 gives no slice, one of 0.01 does.
it.each([
  ['nothing but its rows', 9, 90, 9, undefined],
  ['less than a cent', 9, 90.009, 9, undefined],
  ['a cent', 9, 90.01, 10, 0.01],
  ['rows beyond the ninth', 12, 125, 10, 35],
  ['costs without rows', 0, 5, 1, 5],
])('shows the rest of %s as one slice', (_, count, total, slices, rest) => {
  const points = pointsOf({ data: rows(count), total }, chart)
  expect(points).toHaveLength(slices)
  expect(points.find(({ category }) => category === 'Other Operational')?.value).toBe(rest)
})

it('names a slice in full, and knows its costs', () => {
  // An id of 0 must still give a condition.
  expect(pointsOf({ data: rows(1), total: 10 }, chart)[0]).toMatchObject({
    category: '00 Brakes',
    filterData: [equals('codeId', 0)],
    displayData: [
      { field: 'code', value: '00' },
      { field: 'description', value: 'Brakes' },
    ],
  })
})

// The months lie apart, so taking a row's place for its month would fail.
it('puts each cost at its own month, whichever come before it', () => {
  const data = [
    { year: 2025, month: 12, cost: 1 },
    { year: 2026, month: 3, cost: 2 },
  ]
  const points = pointsOf({ data }, { ...chart, type: 'line' })
  expect(points.map(({ series, category }) => `${category} ${series}`)).toEqual(['Dec 2025', 'Mar 2026'])
})

/**
 * Without a filter, JSON drops the key, and the section reads as one that sets nothing.
 */
const section = (sectionName: string, filter?: QueryFilter) => ({
  sectionName,
  query: { value: JSON.stringify({ operation: { filter } }) },
})
const from = { field: 'transactionDate', operator: 'gte', value: '2026-01-01' }
const until = { ...from, operator: 'lte', value: '2026-01-31' }

it('asks for what lies within both bounds of a period, and leaves out the asset that goes along', () => {
  const general = section('general', allOf(equals('assetId', 7), from, until))
  // One section is empty and the one for maintenance codes is absent; both must give an empty
  // filter.
  const configuration = { cardConfigurationSections: [general, section('workReasonCostDetails')] }
  expect(configuredFilters(configuration)).toEqual({
    transactionDatesFilter: allOf(from, until),
    workReasonsFilter: allOf(),
    maintenanceCodesFilter: allOf(),
  })
  expect(configuredSubject(configuration, 'assetId')).toBe(7)
  // A field that the general section doesn't mention gives no subject.
  expect(configuredSubject(configuration, 'organizationalUnitId')).toBeUndefined()
})
