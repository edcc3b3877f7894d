/*
 * Checks that the part field's own filter is narrowed to the component code of the related item
 * before the schema reaches ContentForm.
 */
import { shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { equals } from '../../core/api/query'
import ContentForm from '../form/ContentForm.vue'
import StandardRepairPartSpecifications from './StandardRepairPartSpecifications.vue'

it('offers the parts of the repaired component and those of none', () => {
  setActivePinia(createPinia())
  const operation = { filter: { filters: [equals('isStocked', true)] } }
  const schema = { name: 'part', properties: { partId: { resource: { operation } } } }
  const props = { schema, item: {}, relatedItem: { componentCodeId: 5 } }
  const form = shallowMount(StandardRepairPartSpecifications, { props }).getComponent(ContentForm)

  // For code 5, a part fits if its componentCodeId is 5 or null; the stock condition still applies
  // to both.
  const fitting = [equals('componentCodeId', 5), { field: 'componentCodeId', operator: 'isnull' }]
  expect(form.props('schema').properties.partId.resource?.operation?.filter).toEqual({
    logic: 'and',
    filters: [equals('isStocked', true), { logic: 'or', filters: fitting }],
  })
  // The definition passed in must keep its single filter, or each opening would add another.
  expect(operation.filter.filters).toHaveLength(1)
})
