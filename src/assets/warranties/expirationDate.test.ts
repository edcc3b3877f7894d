/*
 * Runs `expirationDate` over short months, leap days, fractions, changes of the clocks and a
 * measure that is no time.
 */
import { expect, it } from 'vitest'
import { expirationDate } from './expirationDate'

// The clocks of these tests go forward on 8 March 2026 and back on 1 November.
it.each([
  ['2026-03-05T10:00', 2, 'Years', '2028-03-05T10:00'],
  ['2024-02-29T10:00', 1, 'year', '2025-02-28T10:00'],
  ['2026-01-31T10:00', 1, 'Months', '2026-02-28T10:00'],
  ['2028-01-31T10:00', 1, 'Months', '2028-02-29T10:00'],
  ['2026-11-30T10:00', 1, 'Quarters', '2027-02-28T10:00'],
  ['2026-01-15T10:00', 1.5, 'Months', '2026-03-15T10:00'],
  ['2026-02-08T02:30', 3, 'Months', '2026-05-08T02:30'],
  ['2026-03-07T10:00', 1, 'Days', '2026-03-08T10:00'],
  ['2026-10-31T10:00', 0.5, 'Weeks', '2026-11-04T10:00'],
  ['2026-03-07T10:00', 24, 'Hours', '2026-03-08T11:00'],
  ['2026-03-05T10:00', 90, 'minutes', '2026-03-05T11:30'],
  ['2026-03-05T10:00', 100_000, 'Miles', '2026-03-05T10:00'],
])('from %s on, %s %s end at %s', (start, count, measure, end) => {
  // Texts without a zone are read as local time. Across the change in March one day ends at 10:00
  // again, but 24 hours end at 11:00.
  expect(expirationDate(new Date(start), count, measure)).toEqual(new Date(end))
})
