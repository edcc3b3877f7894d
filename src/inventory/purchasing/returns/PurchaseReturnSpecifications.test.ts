/*
 * Checks that a purchase return can name a work order while it is for services, and that a switch
 * to parts both locks the field and empties it.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick, reactive } from 'vue'
import type { DataRecord } from '../../../core/types'
import SpecificationForm from '../../../screens/form/SpecificationForm.vue'
import PurchaseReturnSpecifications from './PurchaseReturnSpecifications.vue'

it('names a work order for services alone', async () => {
  const ofType = (purchaseReturnTypeName: string) => ({ purchaseReturnType: { purchaseReturnTypeName } })
  const item = reactive<DataRecord>({ workOrderId: 4, ...ofType('Services') })
  // The form is a stub, so the rules are read as the props it receives.
  const view = mount(PurchaseReturnSpecifications, {
    props: { schema: { name: 'purchase-return', properties: {} }, item },
    global: { stubs: { SpecificationForm: true, DocumentTotal: true } },
  })
  const rules = () => view.getComponent(SpecificationForm).props('rules')
  expect(rules()).toEqual({ workOrderId: { readonly: false } })

  Object.assign(item, ofType('Parts'))
  // The new rules reach the stub with the next rendering, so reading them at once would still show
  // the old ones.
  await nextTick()
  expect(rules()).toEqual({ workOrderId: { readonly: true } })
  expect(item.workOrderId).toBeNull()
})
