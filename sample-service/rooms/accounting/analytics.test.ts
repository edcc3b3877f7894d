// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import type { Row } from '../../query.ts'
import { createService } from '../../service.ts'

let call: Awaited<ReturnType<typeof callerOf>>
// Each test gets a service of its own, so none sees the changes of another. `void` matters: `call`
// is a function, and Vitest would take a function returned from here for a clean-up and run it
// after the test.
beforeEach(async () => void (call = await callerOf(createService(), 'maya.okafor')))

/**
 * Rounds to cents, as sums of fractions drift: 0.1 and 0.2 add up to 0.30000000000000004, which
 * becomes 0.3.
 */
const sumOf = (rows: Row[], field: string) =>
  Math.round(rows.reduce((total, row) => total + Number(row[field]), 0) * 100) / 100
const asking = (filters: object[]) => ({ query: { filter: { logic: 'and', filters } } })

const year = new Date().getFullYear()
/**
 * The index tells the two ends apart: 0 gives the start in November of last year, 1 the end of
 * this year.
 */
const period = ['gte', 'lte'].map((operator, end) => ({
  field: 'transactionDate',
  operator,
  value: end ? `${year}-12-31` : `${year - 1}-11-01`,
}))

it.each([
  ['workreasons', 'workReasonId', 'costsbyworkreason', 'cost'],
  ['maintenancecodes', 'systemCodeId', 'summarycostsbycode', 'cost'],
  ['assets', 'assetId', 'costsbyworkreason', 'cost'],
])('shows in the chart of %s what the costs behind its slices add up to', async (chart, key, resource, cost) => {
  // The same unit and period go to the chart and to the list behind it; otherwise their sums could
  // not be compared.
  const unit = { field: 'organizationalUnitId', operator: 'eq', value: 2 }
  const { data } = await call('GET', `accounting/costsummaryrollup/${chart}`, asking([unit, ...period]))
  expect(sumOf(data.data, 'cost')).toBe(data.total)
  const [slice] = data.data
  const chosen = { field: key, operator: 'eq', value: slice[key] }
  const costs = await call('GET', `accounting/${resource}`, asking([unit, ...period, chosen]))
  // The length is checked as well, so that an empty list can not pass with a sum of 0.
  expect([costs.data.length > 0, sumOf(costs.data, cost)]).toEqual([true, slice.cost])
})

it('answers charts with totals alone', async () => {
  const aggregates = [{ operation: 'Sum(cost)', fieldName: 'cost', friendlyName: 'cost' }]
  const query = { groupBy: [{ field: 'year' }, { field: 'month', aggregates }] }
  const { data } = await call('GET', 'analytics/assetcosts', { query })
  // `toEqual` also fails on further fields with a value, so this proves that the group carries no
  // `items`.
  expect(data[0]).toEqual({
    key: { Year: expect.any(Number), Month: expect.any(Number) },
    aggregates: { cost: expect.any(Number) },
  })
})

it('finds every figure of the PM compliance in its list, also where one site did far more than the others', async () => {
  const { data: detail } = await call('GET', 'analytics/SitePMComplianceDetail')
  const { data: sites } = await call('GET', 'analytics/sitepmcompliance')
  const { data: states } = await call('GET', 'analytics/pmstatuscountbyasset')
  const kept = detail.filter((row: Row) => row.inCompliance)
  expect(sumOf(sites, 'pmsInCompliance')).toBe(kept.length)
  expect(sumOf(sites, 'pmsOutOfCompliance')).toBe(detail.length - kept.length)
  // Work done early and work done on time both count as compliant.
  expect(sumOf(states, 'completedEarlyCount') + sumOf(states, 'completedOnTimeCount')).toBe(kept.length)
  const works = [1, 2].map((siteId) => detail.filter((row: Row) => row.siteId === siteId).length)
  // Guards the uneven data that the title speaks of: site 1 needs more than four times the rows of
  // site 2.
  expect(works[0]).toBeGreaterThan(4 * works[1])
})
