/*
 * Mounts the specifications with stubbed children and looks at the schema handed to ContentForm,
 * where a field counts as open when it isn't marked readonly.
 */
import { shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import type { Schema } from '../../core/schema'
import ContentForm from '../../screens/form/ContentForm.vue'
import PartInventorySpecifications from './PartInventorySpecifications.vue'

const field = (title: string, more = {}) => ({ title, inputType: 'InputText', detailVisible: true, ...more })
const schema: Schema = {
  name: 'part-inventory',
  properties: {
    partId: field('Part'),
    partStoreId: field('Storeroom'),
    isStocked: field('Stocked'),
    fifoCost: field('FIFO Cost'),
    hasMonthlyRestockLimits: field('Monthly Stocking Levels'),
    Bin_Color: field('Bin Color', { isCustomField: true }),
  },
}
/** The service locks it in this record. */
const editMetadata = [{ fieldName: 'FifoCost', readonly: true, fieldType: { dataTypeId: 1 } }]

// Key 0 is a record not stored yet: everything but the locked FIFO cost is open. With key 7 the
// part, the storeroom and the monthly levels are closed as well, which leaves the stocked flag and
// the custom field.
it.each([
  [0, ['partId', 'partStoreId', 'isStocked', 'hasMonthlyRestockLimits', 'Bin_Color']],
  [7, ['isStocked', 'Bin_Color']],
])('lets people change what a Save stores of the record with the key %s', (partInventoryId, open) => {
  setActivePinia(createPinia())
  const view = shallowMount(PartInventorySpecifications, { props: { schema, item: { partInventoryId }, editMetadata } })
  const { properties } = view.getComponent(ContentForm).props('schema')
  expect(Object.keys(properties).filter((name) => !properties[name].readonly)).toEqual(open)
})
