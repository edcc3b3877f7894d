/*
 * Checks how dates, amounts, shares and the values of columns and fields turn into text. The
 * formatters read the currency symbol, the settings and the report params at the time of the call,
 * so tests put them in first. The expected times hold only where local time is six hours behind
 * UTC on the dates used.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { textToBase64 } from './browser/base64'
import { currency, date, dateTime, gridFormatFilter, percentage, valueText } from './formats'
import { useCurrency } from './stores/currency'
import { useSettings } from './stores/settings'

// Params left over from an earlier test would change the zone in which dateTime writes.
beforeEach(() => {
  setActivePinia(createPinia())
  sessionStorage.clear()
})

const evening = new Date('2024-03-06T02:07:00Z')

// Text without a zone counts as UTC, so 02:07 is still the evening before, while a bare day begins
// at local midnight. 0 means no date, not 1970.
it.each([
  [evening, '3/5/2024', '3/5/2024 8:07 PM'],
  ['2024-03-06T02:07:00', '3/5/2024', '3/5/2024 8:07 PM'],
  ['2024-03-06', '3/6/2024', '3/6/2024 12:00 AM'],
  [evening.getTime(), '3/5/2024', '3/5/2024 8:07 PM'],
  ['soon', '', ''],
  [null, '', ''],
  [0, '', ''],
])('writes the date %s as %s and %s', (value, day, dayAndTime) => {
  expect(date(value)).toBe(day)
  expect(dateTime(value)).toBe(dayAndTime)
})

// The formatter throws on the unknown zone name, and local time stands in.
it.each([
  [{ currentTimezone: 'Europe/Oslo' }, '3/6/2024 3:07 AM'],
  [{ currentTimezone: 'Nowhere/Land' }, '3/5/2024 8:07 PM'],
  [{}, '3/5/2024 8:07 PM'],
])('shows times in the zone that the hosting page asks for: %j', (operation, text) => {
  sessionStorage.setItem('params', JSON.stringify({ operation: textToBase64(JSON.stringify(operation)) }))
  expect(dateTime(evening)).toBe(text)
})

// Undefined brings in the default, here the setting's 3. Commas need a decimal point further on,
// hence €1235, and none follows a minus directly: -123.40.
it.each([
  [1234.5, 2, '€1,234.50'],
  [1234567.891, 2, '€1,234,567.89'],
  [1234.5, 0, '€1235'],
  [-1234.5, 2, '€-1,234.50'],
  [-123.4, 2, '€-123.40'],
  [0, 2, '€0.00'],
  [0, undefined, '€0.000'],
  [null, 2, ''],
])('writes the amount %s with %s decimals as %s', (value, decimals, text) => {
  useCurrency().baseCurrencyCodeSymbol = '€'
  useSettings().items = [
    { settingId: 1, key: 'Vantrel.Inventory.PartPricingDecimalPlaces', value: '3', settingTypeId: 1 },
  ]
  expect(currency(value, decimals)).toBe(text)
})

it('writes amounts without decimals when the service does not say how many', () => {
  expect(currency(12.4)).toBe('$12')
})

it('writes shares as percentages', () => {
  // A share of 0 stays blank, whereas currency writes 0 out.
  expect([percentage(0.256), percentage(0.5, 0), percentage(0)]).toEqual(['25.60 %', '50 %', ''])
})

// Without digits, "n" means two decimals. Whatever doesn't fit comes back as the same value, not
// as text.
it.each([
  [1234.5, { type: 'number', format: 'c2' }, '$1,234.50'],
  [1234.5, { type: 'number', format: 'n0' }, '1,235'],
  [1234.5, { type: 'number', format: 'n' }, '1,234.50'],
  [0.256, { type: 'number', format: 'p1' }, '25.6 %'],
  [1234.5, { type: 'number', format: 'g' }, 1234.5],
  [1234.5, { type: 'string', format: 'n0' }, 1234.5],
  [1234.5, undefined, 1234.5],
  ['Pump', { type: 'number', format: 'n0' }, 'Pump'],
])('writes %s in a column %j as %s', (value, column, text) => {
  expect(gridFormatFilter(value, column)).toBe(text)
})

// A plain "n" keeps the year 2026 free of a comma.
it.each([
  [1234.5, { type: 'number', format: 'c2' }, '$1,234.50'],
  [1234.5, { type: 'number', format: 'n1' }, '1,234.5'],
  [2026, { type: 'number', format: 'n' }, 2026],
  ['2026-03-05', { type: 'date', format: 'd' }, '3/5/2026'],
  ['2026-03-05T20:07:00', { type: 'date', format: 'g' }, '3/5/2026 2:07 PM'],
  ['soon', { type: 'date', format: 'd' }, 'soon'],
  [false, { type: 'boolean' }, 'No'],
  [['Oil', 'Brakes'], { type: 'array' }, 'Oil, Brakes'],
  [null, { type: 'number', format: 'c2' }, null],
])('writes %o in a field %o as %o', (value, field, text) => {
  Object.assign(useCurrency(), { baseCurrencyCodeSymbol: '$' })
  expect(valueText(value, field)).toBe(text)
})
