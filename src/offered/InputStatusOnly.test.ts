/*
 * Fills the workflows with three statuses, mounts the field with a name or an id, and checks the
 * text shown and the id emitted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useWorkflows } from '../core/stores/workflows'
import InputStatusOnly from './InputStatusOnly.vue'

// A known name is exchanged for its id, an unknown one for null, and an id is left as it is,
// without an event.
it.each([
  ['Open', 'Open', [[2]]],
  ['Lost', '', [[null]]],
  [3, 'Closed', undefined],
])('shows the status %j alone as "%s", and gives its id', async (modelValue, shown, given) => {
  setActivePinia(createPinia())
  useWorkflows().items = ['Draft', 'Open', 'Closed'].map((name, index) => {
    // The two ids differ on purpose of the check: 'Open' has status 2 but disposition 11.
    const status = { statusId: index + 1, name }
    const disposition = { dispositionId: index + 10, dispositionName: name, statusId: index + 1, status }
    return { entity: { entityName: 'Vantrel.WorkOrder' }, disposition }
  })
  const status = mount(InputStatusOnly, { props: { title: 'Status', entity: 'WorkOrder', modelValue } })
  await flushPromises()
  expect(status.get('[role=combobox]').text()).toBe(shown)
  expect(status.emitted('update:modelValue')).toEqual(given)
})
