import { expect, it } from 'vitest'
import { addMinutes, convertToDateObject, convertToUtcDateTimeString } from './dates'

it.each([
  ['2024-03-05T14:07:09.045', '2024-03-05T14:07:09.045'],
  ['2024-03-05T14:07:09Z', '2024-03-05T14:07:09.000'],
  ['2024-03-05T14:07:09.045-06:00', '2024-03-05T20:07:09.045'],
  ['2024-03-05', '2024-03-05T00:00:00.000'],
])('reads %s as UTC unless it names a zone, and writes %s', (text, utc) => {
  expect(convertToUtcDateTimeString(convertToDateObject(text))).toBe(utc)
})

it('adds minutes without touching the date given', () => {
  const start = new Date('2024-03-05T23:50:00Z')
  expect(addMinutes(20, start).toISOString()).toBe('2024-03-06T00:10:00.000Z')
  expect(start.toISOString()).toBe('2024-03-05T23:50:00.000Z')
})
