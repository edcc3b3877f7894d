import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { formHostKey, formKey } from '../../core/contexts'
import { useDevice } from '../../core/stores/device'
import InputDropDown from '../../inputs/InputDropDown.vue'
import FormField from './FormField.vue'

it('does not complain while somebody is in its list, but once the focus goes elsewhere', async () => {
  setActivePinia(createPinia())
  await useDevice().getDeviceInformation()
  const property = { title: 'Fruit', data: [{ id: 1, name: 'Apple' }], valueName: 'id', displayValueName: 'name' }
  const field = mount(FormField, {
    attachTo: document.body,
    props: { field: 'fruit', control: InputDropDown, property, required: true, readonly: false, item: {} },
    global: {
      provide: {
        [formKey]: { isNew: true, validationErrors: { fruit: ['Required'] }, unfinished: new Set() },
        [formHostKey]: { refusedSaves: 0 },
      },
    },
  })
  await flushPromises()
  const box = field.get<HTMLElement>('[role=combobox]')
  const faults = () => field.findAll('.error-message').length

  box.element.focus()
  await box.trigger('click')
  const search = new DOMWrapper(document.body).get<HTMLElement>('[aria-label=Search]')
  search.element.focus()
  await flushPromises()
  expect(faults()).toBe(0)

  await search.trigger('keydown', { key: 'Tab' })
  await flushPromises()
  expect(faults()).toBe(0)
  box.element.blur()
  await flushPromises()
  expect(faults()).toBe(1)
})
