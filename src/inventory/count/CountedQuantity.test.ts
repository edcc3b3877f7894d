/*
 * Mounts a quantity field for one part, types into it and then gives it another part's row, as
 * happens when a list reuses its cells. The field must lose the focus.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import CountedQuantity from './CountedQuantity.vue'
import { countKey, createStoreroomCount } from './storeroomCount'

it('lets nobody go on typing at another part that has come to the same place', async () => {
  setActivePinia(createPinia())
  const count = createStoreroomCount(3)
  const [bolt, nut] = [7, 8].map((partId) => ({ partId, partInventoryId: partId, quantity: 40 }))
  const cell = mount(CountedQuantity, {
    props: { row: bolt },
    global: { provide: { [countKey as symbol]: count } },
    attachTo: document.body,
  })
  const field = cell.get('input')
  field.element.focus()
  await field.setValue('3')
  await cell.setProps({ row: nut })
  expect(document.activeElement).not.toBe(field.element)
  // The 3 stays with the bolt, the nut has no entry, and the field shows the nut's stored 40.
  expect([count.find(bolt)?.newQuantity, count.find(nut), field.element.value]).toEqual([3, undefined, '40'])
})
