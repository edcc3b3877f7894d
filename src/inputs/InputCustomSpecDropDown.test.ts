/*
 * Checks the drop-down for a custom field, which takes its choices and its kind, one or several,
 * from the record instead of from props of its own. recordWith builds a record with one such
 * field, Load, and the component finds it by its title. If the record brings no choices along,
 * they are read through ApiService.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import InputCustomSpecDropDown from './InputCustomSpecDropDown.vue'
import InputDropDown from './InputDropDown.vue'
import { mountInput } from './mountInput.fixture'

/**
 * Snow is 3, Sand 4 and Salt 5, so an id can't be mistaken for a position in the list.
 */
const availableCustomFieldValues = ['Snow', 'Sand', 'Salt'].map((value, index) => ({
  availableCustomFieldValueId: index + 3,
  value,
  ordinal: index,
}))

const recordWith = (typeDescription: string, values = availableCustomFieldValues) => ({
  customFieldContent: [
    {
      customField: {
        customFieldId: 8,
        customFieldName: 'Load',
        fieldType: { dataType: { typeDescription } },
        availableCustomFieldValues: values,
      },
    },
  ],
})

it.each([
  ['Multiple Selection List', '[3,5]', 'Snow, Salt'],
  ['Multiple Selection List', [4], 'Sand'],
  ['Drop Down Selection', '4', 'Sand'],
  ['Drop Down Selection', 4, 'Sand'],
  ['Drop Down Selection', null, ''],
])('shows for a %s the stored %j as %s', async (typeDescription, modelValue, shown) => {
  // Stored choices come as JSON text, arrays, digits or numbers. All are understood, and none is
  // written back in another form just for being shown.
  const { input, written } = mountInput(InputCustomSpecDropDown, {
    modelValue,
    title: 'Load',
    item: recordWith(typeDescription),
  })
  await flushPromises()
  expect(input.get('[role=combobox]').text()).toBe(shown)
  expect(written).toEqual([])
})

it.each([
  ['Drop Down Selection', 8, null],
  ['Multiple Selection List', [3, 8], [3]],
])('begins a new record without a choice of the %s that is gone', async (typeDescription, modelValue, value) => {
  const props = { modelValue, title: 'Load', item: recordWith(typeDescription) }
  // Both get the same props and differ only in being stored or new. Id 8 is none of the choices:
  // the stored record keeps it, while the new one goes from [3, 8] to [3], or from 8 to null.
  const stored = mountInput(InputCustomSpecDropDown, props)
  const begun = mountInput(InputCustomSpecDropDown, props, true)
  await flushPromises()
  expect([stored.value.value, begun.value.value]).toEqual([modelValue, value])
})

it('reads the values that the record does not bring along', async () => {
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(availableCustomFieldValues))
  const item = recordWith('Drop Down Selection', [])
  const { input, value } = mountInput(InputCustomSpecDropDown, { modelValue: null, title: 'Load', item })
  await flushPromises()

  expect(read.mock.calls[0][2]).toMatchObject({ filter: { filters: [{ field: 'customFieldId', value: 8 }] } })
  // Emitted by the inner drop-down directly, as only the passing on of its choice matters here.
  input.getComponent(InputDropDown).vm.$emit('update:modelValue', 5)
  expect(value.value).toBe(5)
})

it('says so when the record has no such field', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The title Cargo matches no customFieldName in the record, whose only field is Load.
  const { input } = mountInput(InputCustomSpecDropDown, { title: 'Cargo', item: recordWith('Drop Down Selection') })
  await flushPromises()
  expect(input.text()).toBe('An unexpected error has occurred with this custom spec.')
})
