/*
 * Checks that the asset of a work estimate can be edited while its id is 0, and is read-only once
 * it has one.
 */
import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it } from 'vitest'
import WorkEstimateSpecifications from './WorkEstimateSpecifications.vue'

it('lets the asset be chosen until the estimate is stored', async () => {
  const schema = {
    name: 'work-estimate',
    entityId: 'workEstimateId',
    properties: { assetId: { inputType: 'InputText', detailVisible: true } },
  }
  const form = mount(WorkEstimateSpecifications, {
    props: { schema, item: { workEstimateId: 0, assetId: '18' } },
    global: { plugins: [createPinia()] },
  })
  const isFree = () => !form.find('textarea[readonly]').exists()
  expect(isFree()).toBe(true)
  // The form stays mounted and gets the stored estimate, so it has to follow the item instead of
  // deciding once.
  await form.setProps({ item: { workEstimateId: 305, assetId: '18' } })
  expect(isFree()).toBe(false)
})
