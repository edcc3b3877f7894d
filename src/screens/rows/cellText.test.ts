/*
 * Checks how values are written by the type and format of their field, with the currency symbol
 * set beforehand.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useCurrency } from '../../core/stores/currency'
import { cellText } from './cellText'

beforeEach(() => setActivePinia(createPinia()))

// A plain "n" leaves 2026 a number without a separator, which the strict comparison tells from
// "2026". The time 20:07 is expected six hours earlier, as 2:07 PM.
it.each([
  [1234.5, { type: 'number', format: 'c2' }, '$1,234.50'],
  [1234.5, { type: 'number', format: 'n1' }, '1,234.5'],
  [2026, { type: 'number', format: 'n' }, 2026],
  ['2026-03-05', { type: 'date', format: 'd' }, '3/5/2026'],
  ['2026-03-05T20:07:00', { type: 'date', format: 'g' }, '3/5/2026 2:07 PM'],
  [false, { type: 'boolean' }, 'No'],
  [['Oil', 'Brakes'], { type: 'array' }, 'Oil, Brakes'],
  [null, { type: 'number', format: 'c2' }, null],
])('writes %o as %o', (value, property, text) => {
  Object.assign(useCurrency(), { baseCurrencyCodeSymbol: '$' })
  expect(cellText(value, property)).toBe(text)
})
