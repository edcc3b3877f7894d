/*
 * Checks when the text and number inputs hand over what is typed, and in what form. `type`
 * imitates the keyboard with an `input` event alone, whereas `setValue` of the test utilities
 * sends a `change` as well, so the choice between them decides what a test proves. Leaving the
 * field is a `focusout`. The tests compare the text in the field with the list of values written.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { h, nextTick } from 'vue'
import type { DataRecord } from '../core/types'
import DataGrid from '../widgets/DataGrid.vue'
import InputNumber from './InputNumber.vue'
import InputString from './InputString.vue'
import InputText from './InputText.vue'
import { mountInput } from './mountInput.fixture'

/** As the keyboard does: `change` comes only when the field is left. */
async function type({ element }: { element: HTMLInputElement }, text: string) {
  // Vue passes over an event of the same millisecond in which its listeners came.
  await new Promise((resolve) => setTimeout(resolve, 2))
  // Set directly on the element, as `setValue` would add the `change` that must not come yet.
  element.value = text
  element.dispatchEvent(new Event('input', { bubbles: true }))
  return flushPromises()
}

it('hands a text over when the field is left, in capitals where only those are allowed', async () => {
  // The pattern stands between slashes here and without them in the test of the phone keyboard;
  // both lead to capitals.
  const { input, written } = mountInput(InputText, { modelValue: 'old', allowedRegExp: '/^[A-Z]+$/' })
  const field = input.get('input')
  await type(field, 'abC')
  expect(field.element.value).toBe('ABC')
  expect(written).toEqual([])

  await field.trigger('focusout')
  await field.setValue('')
  await field.trigger('focusout')
  // The browser fills in an address by itself.
  await field.setValue('FILLED')
  // No `focusout` comes before this, so `change` alone has to be enough.
  await field.trigger('change')
  expect(written).toEqual(['ABC', '', 'FILLED'])
})

it('hands on every letter inside a table, whose row may be gone before the field is left', async () => {
  setActivePinia(createPinia())
  const rows = [{ notes: 'old' }]
  // Writes straight into the row, so that the rows themselves show whether the letters arrived.
  const component = ({ row }: { row: DataRecord }) =>
    h(InputText, { modelValue: row.notes, 'onUpdate:modelValue': (text) => (row.notes = text) })
  const grid = mount(DataGrid, {
    props: { rows, columns: [{ field: 'notes', title: 'Notes', width: 100, component }] },
  })
  await nextTick()
  // The field is never left here, and the row must have the text all the same.
  await grid.get('input').setValue('new')
  expect(rows).toEqual([{ notes: 'new' }])
})

it.each([InputText, InputString])('keeps what is being typed when the record changes meanwhile', async (component) => {
  const { input, value, written } = mountInput(component, { modelValue: 'old' })
  const field = input.get<HTMLInputElement>('input, textarea')
  await type(field, 'typed')
  // The record changes while the typed text has not been handed over. The field keeps the text,
  // which then wins when the field is left.
  value.value = 'changed elsewhere'
  await nextTick()
  expect(field.element).toHaveProperty('value', 'typed')
  await field.trigger('focusout')
  expect(written).toEqual(['typed'])

  // "Undo", pressed in another field.
  await type(field, 'undone')
  // The field has already been left, so no `focusout` would follow; the text has to be written at
  // once.
  expect(written).toEqual(['typed', 'undone'])

  // Nothing typed is waiting any more, so the field follows the record again.
  value.value = 'changed later'
  await nextTick()
  expect(field.element).toHaveProperty('value', 'changed later')
})

it.each([
  [InputText, { type: 'number' }, '12.5'],
  [InputNumber, { format: 'n' }, 12.5],
])('reads a number that "Undo" brings back after the field was left', async (component, props, number) => {
  const { input, value } = mountInput(component, { modelValue: null, ...props })
  const field = input.get('input')
  // The comma is read as a decimal point: `InputText` hands over the string 12.5 and `InputNumber`
  // the number.
  await type(field, '12,5')
  await field.trigger('focusout')
  value.value = null
  await nextTick()
  // Typed again without leaving the field, the text must still be read and rewritten as 12.5.
  await type(field, '12,5')
  expect([value.value, field.element.value]).toEqual([number, '12.5'])
})

it('hands over the capitals of a word that a phone has put together', async () => {
  const { input, written } = mountInput(InputText, { modelValue: '', allowedRegExp: '^[A-Z]+$' })
  const field = input.get('input')
  field.element.value = 'abc'
  // While a word is being composed the text is left alone; the capitals are due once
  // `compositionend` has come.
  field.element.dispatchEvent(new InputEvent('input', { isComposing: true }))
  await field.trigger('compositionend')
  await field.trigger('focusout')
  expect(written).toEqual(['ABC'])
})

it.each([InputText, InputString])('marks what is too long, whole as it was pasted', async (component) => {
  const { input, written } = mountInput(component, { modelValue: '', maxLength: 4 })
  const field = input.get('input, textarea')
  await field.setValue('12345')
  await field.trigger('focusout')
  // Five characters exceed the limit of 4, yet all five are written, so that nothing is cut off
  // silently; the message marks them.
  expect([written, input.get('.error-message').text()]).toEqual([['12345'], expect.stringContaining('than 4')])
})

// The percent formats divide by a hundred, so 30 becomes 0.3. The long number is the largest safe
// integer and must not lose a digit. An empty field gives null, not 0.
it.each([
  ['n2', '12.5', 12.5],
  ['p2', '30', 0.3],
  ['p', '7.1', 0.071],
  ['n0', '9007199254740991', 9007199254740991],
  ['n0', '', null],
])('reads a number in the format %s: %j is %d', async (format, typed, number) => {
  const { input, written } = mountInput(InputNumber, { modelValue: 1, format })
  await input.get('input').setValue(typed)
  expect(written).toEqual([number])
})
