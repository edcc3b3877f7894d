import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import InputNumber from './InputNumber.vue'
import InputString from './InputString.vue'
import InputText from './InputText.vue'
import { mountInput } from './mountInput.fixture'

it('hands a text over when the field is left, and refuses what the pattern does not allow', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const { input, written } = mountInput(InputText, { modelValue: 'old', allowedRegExp: '/^[A-Z]+$/', field: 'code' })
  const field = input.get('input')
  const type = (text: string) => {
    field.element.value = text
    return field.trigger('input')
  }
  await type('AB')
  await type('ABc')
  expect(field.element.value).toBe('AB')
  expect(warn).toHaveBeenCalledWith("Invalid value for code: 'ABc'")
  expect(written).toEqual([])

  await field.trigger('focusout')
  await type('')
  await field.trigger('focusout')
  expect(written).toEqual(['AB', ''])
})

it.each([InputText, InputString])('keeps what is being typed when the record changes meanwhile', async (component) => {
  const { input, value, written } = mountInput(component, { modelValue: 'old' })
  const field = input.get('input, textarea')
  await field.setValue('typed')
  value.value = 'changed elsewhere'
  await nextTick()
  expect(field.element).toHaveProperty('value', 'typed')
  await field.trigger('focusout')
  expect(written).toEqual(['typed'])

  value.value = 'changed later'
  await nextTick()
  expect(field.element).toHaveProperty('value', 'changed later')
})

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
