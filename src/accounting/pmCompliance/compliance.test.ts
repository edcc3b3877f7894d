/*
 * Runs the three summaries of monthly work over a few small rows and compares the complete
 * results.
 */
import { expect, it } from 'vitest'
import { complianceByMonth, complianceBySite, statusPoints } from './compliance'

const work = (siteId: number, month: number, pmsInCompliance: number, pmsOutOfCompliance: number) => ({
  siteId,
  siteName: `Site ${siteId}`,
  year: 2026,
  month,
  pmsInCompliance,
  pmsOutOfCompliance,
  percentageCompliant: pmsInCompliance / (pmsInCompliance + pmsOutOfCompliance),
})
/**
 * February stands before January to show that the months get sorted, and the row without a year
 * and month must drop out everywhere.
 */
const rows = [work(1, 2, 90, 10), work(1, 1, 0, 5), work(2, 1, 3, 2), { ...work(2, 0, 1, 0), year: 0 }]

it('counts all work of a month alike, however little a site has done', () => {
  // January has 0 + 3 kept out of 5 + 5, which gives 0.3.
  expect(complianceByMonth(rows, 'pmsInCompliance', 'pmsOutOfCompliance')).toEqual([
    { period: 'Jan-2026', share: 0.3 },
    { period: 'Feb-2026', share: 0.9 },
  ])
})

it('leaves the months empty in which a site had no work', () => {
  expect(complianceBySite(rows)).toEqual({
    periods: ['Jan-2026', 'Feb-2026'],
    rows: [
      { siteName: 'Site 1', 'Jan-2026': 0, 'Feb-2026': 0.9 },
      { siteName: 'Site 2', 'Jan-2026': 0.6 },
    ],
  })
})

it('adds up how the work of each month went, for all assets', () => {
  // `completedValue` does not end in `Count`, so it makes no point. The two assets add up to 2 + 2
  // and 1 + 1.
  const asset = { assetId: 1, year: 2026, month: 1, completedOnTimeCount: 2, notCompletedCount: 1, completedValue: 9 }
  const points = statusPoints([asset, { ...asset, assetId: 2 }, { ...asset, month: 0 }])
  expect(points.map(({ category, series, value }) => [category, series, value])).toEqual([
    ['Jan-2026', 'Completed On Time', 4],
    ['Jan-2026', 'Not Completed', 2],
  ])
})
