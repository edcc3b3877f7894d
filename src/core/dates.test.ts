/*
 * Reads texts and writes them back as UTC.
 */
import { expect, it } from 'vitest'
import { convertToDateObject, convertToUtcDateTimeString } from './dates'

// The third row moves six hours ahead, from 14:07 at -06:00 to 20:07; the last, without a time, is
// midnight UTC.
it.each([
  ['2024-03-05T14:07:09.045', '2024-03-05T14:07:09.045'],
  ['2024-03-05T14:07:09Z', '2024-03-05T14:07:09.000'],
  ['2024-03-05T14:07:09.045-06:00', '2024-03-05T20:07:09.045'],
  ['2024-03-05', '2024-03-05T00:00:00.000'],
])('reads %s as UTC unless it names a zone, and writes %s', (text, utc) => {
  expect(convertToUtcDateTimeString(convertToDateObject(text))).toBe(utc)
})
