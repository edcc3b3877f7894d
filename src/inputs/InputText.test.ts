import { expect, it, vi } from 'vitest'
import InputNumber from './InputNumber.vue'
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

  await field.trigger('blur')
  await type('')
  await field.trigger('blur')
  expect(written).toEqual(['AB', ''])
})

it.each([
  ['n2', '12.5', 12.5],
  ['p2', '30', 0.3],
  ['p', '7.1', 0.071],
  ['n0', '', null],
])('reads a number in the format %s: %j is %d', async (format, typed, number) => {
  const { input, written } = mountInput(InputNumber, { modelValue: 1, format })
  await input.get('input').setValue(typed)
  expect(written).toEqual([number])
})
