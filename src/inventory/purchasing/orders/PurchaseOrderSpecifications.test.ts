/*
 * Checks which fields of a purchase order can be edited, by reading the props that the view hands
 * to a stubbed `SpecificationForm`. The record is reactive and shared with the view, so a test
 * edits it as a person would, waits for the watchers and reads the props again. The work requests
 * come from the list spy, whose answer has to be set before `open`, because the view loads them
 * while it mounts.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { detailsScreenKey } from '../../../core/contexts'
import type { DataRecord } from '../../../core/types'
import SpecificationForm from '../../../screens/form/SpecificationForm.vue'
import PurchaseOrderSpecifications from './PurchaseOrderSpecifications.vue'

const [parts, services] = [1, 2]

async function open(record: DataRecord) {
  const item = reactive(record)
  const view = mount(PurchaseOrderSpecifications, {
    props: { schema: { name: 'purchase-order', properties: {} }, item },
    global: {
      stubs: { SpecificationForm: true, DocumentTotal: true },
      provide: { [detailsScreenKey as symbol]: { fillIn: (values: DataRecord) => Object.assign(item, values) } },
    },
  })
  await flushPromises()
  // `form` is a function so that it gives the props of the moment, not those at mounting.
  return { item, form: () => view.getComponent(SpecificationForm).props() }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
})

// Going to services clears the storeroom and locks its field; going back makes it required again.
// Once the order has an id, its type is fixed.
it('needs a storeroom for parts alone, however often the type of a new order changes', async () => {
  const { item, form } = await open({ purchaseOrderId: 0, purchaseTypeId: parts, partStoreId: 5 })
  expect(form().rules).toEqual({ partStoreId: { required: true } })

  item.purchaseTypeId = services
  await flushPromises()
  expect(form()).toMatchObject({ readonly: false, rules: { partStoreId: { readonly: true, required: false } } })
  expect(item.partStoreId).toBeNull()

  item.purchaseTypeId = parts
  await flushPromises()
  expect(form().rules).toEqual({ partStoreId: { required: true } })

  item.purchaseOrderId = 7
  await flushPromises()
  expect(form().rules).toMatchObject({ purchaseTypeId: { readonly: true } })
})

const [started, done] = ['Open', 'Closed'].map((name) => ({ disposition: { status: { name } } }))
// Two things together lock an order: it is for services, and it has requests that are all done. An
// empty list must not pass for finished work.
it.each([
  { order: 'of services that are done', purchaseTypeId: services, requests: [done, done], isLocked: true },
  { order: 'of services with open work', purchaseTypeId: services, requests: [done, started], isLocked: false },
  { order: 'of services without any work yet', purchaseTypeId: services, requests: [], isLocked: false },
  { order: 'of parts', purchaseTypeId: parts, requests: [done], isLocked: false },
])('locks a stored order $order: $isLocked', async ({ purchaseTypeId, requests, isLocked }) => {
  vi.mocked(ApiService.fetchItemList).mockResolvedValue(answer(requests))
  const { form } = await open({ purchaseOrderId: 7, purchaseTypeId })
  expect(form().readonly).toBe(isLocked)
})

it('stays open when nobody can say whether work is', async () => {
  // A failed read must not lock the form, since open work cannot be ruled out.
  vi.mocked(ApiService.fetchItemList).mockRejectedValue(new Error('Out of order'))
  const { form } = await open({ purchaseOrderId: 7, purchaseTypeId: services })
  expect(form().readonly).toBe(false)
})
