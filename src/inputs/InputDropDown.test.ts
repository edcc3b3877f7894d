import { DOMWrapper, flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import InputDropDown from './InputDropDown.vue'
import { mountInput } from './mountInput.fixture'

const data = ['Apple', 'Banana', 'Cherry', 'Blackcherry'].map((name, index) => ({ id: index + 1, name }))
const fruit = { title: 'Fruit', data, valueName: 'id', displayValueName: 'name' }

it('says what is chosen, and takes another option from the keyboard', async () => {
  const { input, written } = mountInput(InputDropDown, { ...fruit, modelValue: 2 })
  await flushPromises()
  const field = input.get('[role=combobox]')
  expect(field.text()).toBe('Banana')
  expect(input.emitted('input-ready')).toEqual([[data]])

  for (const key of 'CHE') await field.trigger('keydown', { key })
  await flushPromises()
  const search = new DOMWrapper(document.body).get<HTMLInputElement>('[aria-label=Search]')
  expect(search.element.value).toBe('CHE')
  await search.trigger('keydown', { key: 'ArrowDown' })
  await search.trigger('keydown', { key: 'Enter' })
  await flushPromises()
  expect(written).toEqual([4])
  expect(field.text()).toBe('Blackcherry')

  await field.trigger('keydown', { key: 'Delete' })
  expect(written).toEqual([4, null])
})

it('shows several as tags, each of which can be closed', async () => {
  const { input, written } = mountInput(InputDropDown, { ...fruit, multiple: true, modelValue: [3, 1] })
  await flushPromises()
  await input.get('[aria-label="Remove Cherry"]').trigger('click')
  expect(written).toEqual([[1]])
})
