/*
 * Runs typed amounts through the currency field and checks the number written while typing and the
 * text shown on leaving. setValue writes at once, whereas focusout puts the text into its final
 * form. Much depends on whether a comma or point parts off the cents, which the field judges by
 * the text and also by what stood there before.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { useCurrency } from '../core/stores/currency'
import InputCurrency from './InputCurrency.vue'
import { mountInput } from './mountInput.fixture'

it.each([
  ['$', '1,234.5', {}, 1234.5, '$1,234.50'],
  ['$', '12.345', {}, 12.34, '$12.34'],
  ['$', '1.2.3', {}, 0, '1.2.3'],
  ['$', '1o0', {}, 0, '1o0'],
  ['$', '12abc', {}, 0, '12abc'],
  ['$', 'abc', {}, 0, 'abc'],
  ['$', '-5', {}, 0, '-5'],
  ['$', '$(5)', {}, 0, '$(5)'],
  ['$', '$-5', { isCredit: true }, -5, '$-5.00'],
  ['$', '12 EUR', {}, 12, '$12.00'],
  ['$', '12,50 €', {}, 12.5, '$12.50'],
  ['$', '1.234,56', {}, 1234.56, '$1,234.56'],
  ['$', 'Rs. 500', {}, 500, '$500.00'],
  ['$', '1,234,567', {}, 1234567, '$1,234,567.00'],
  ['$', '0,125', { format: 'c4' }, 0.125, '$0.1250'],
  ['Rs.', 'Rs.1,200.50', {}, 1200.5, 'Rs.1,200.50'],
  ['$', '12.5', { isCredit: true }, -12.5, '$-12.50'],
  ['$', '1234567', { format: 'c0' }, 1234567, '$1234567'],
  ['$', '1.2345', { format: 'c4' }, 1.2345, '$1.2345'],
  ['$', '', {}, 0, ''],
  ['$', '', { isCredit: true }, 0, '$0.00'],
])('in %s reads %j as %j %d and then shows %s', async (symbol, typed, props, amount, shown) => {
  // No row expects 7, so each amount, 0 included, counts as a change and gets written.
  const { input, written } = mountInput(InputCurrency, { modelValue: 7, ...props })
  useCurrency().baseCurrencyCodeSymbol = symbol
  const field = input.get('input')
  await field.trigger('focusin')
  await field.setValue(typed)
  // In 1.234,56 the last mark parts off the cents, which gives 1234.56. Digits beyond the format
  // are dropped: 12.345 becomes 12.34.
  expect(written).toEqual([amount])

  await field.trigger('focusout')
  // A text that is no amount writes 0 but stays readable, so 1o0 can still be mended.
  expect(field.element.value).toBe(shown)
})

it.each([
  ['thousands', 'is being shortened', ['$1,234', '$1,23', '$1,2'], [1234, 123, 12]],
  ['cents', 'is typed over', ['1', '1,', '1,5'], [1, 1.5]],
  ['cents', 'has a point before its hundreds', ['1.234', '$1.23,', '$1.234,5'], [1.23, 1234, 1234.5]],
])('has %s behind the comma of an amount that %s', async (_, _how, entries, amounts) => {
  const { input, written } = mountInput(InputCurrency, { modelValue: 1234.5 })
  const field = input.get('input')
  await field.trigger('focusin')
  // The same comma is read by its history: $1,23 is 123 when shortened from $1,234, while 1,5
  // typed from scratch is 1.5. The entry 1, writes nothing, as the amount is still 1.
  for (const typed of entries) await field.setValue(typed)
  expect(written).toEqual(amounts)
})

it('takes what is pasted over an amount for another one, though it begins alike', async () => {
  const { input, written } = mountInput(InputCurrency, { modelValue: 1234.5 })
  const field = input.get('input')
  field.element.select()
  // Announces that the whole selected text is being replaced. Otherwise $1,50 could pass for a
  // shortened $1,234.50 and be read as 150.
  await field.trigger('beforeinput')
  await field.setValue('$1,50')
  expect(written).toEqual([1.5])
})

it('follows a later value, but not while somebody is typing', async () => {
  const { input, value } = mountInput(InputCurrency, { modelValue: 7 })
  const field = input.get('input')
  value.value = 8
  await nextTick()
  expect(field.element.value).toBe('$8.00')
  await field.trigger('focusin')
  value.value = 9
  await nextTick()
  expect(field.element.value).toBe('$8.00')
})
