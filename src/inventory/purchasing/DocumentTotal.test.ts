/*
 * Mounts DocumentTotal for a purchase order with the service mocked and its children stubbed, and
 * reads what it shows from the props of the ContentForm stub. The mocked service answers with the
 * current value of totalCost, so a test can change that number and tell from the form whether the
 * total was read again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import ContentForm from '../../screens/form/ContentForm.vue'
import ReadFailure from '../../widgets/ReadFailure.vue'
import DocumentTotal from './DocumentTotal.vue'

let totalCost: number

async function open(item: DataRecord) {
  const view = mount(DocumentTotal, {
    props: { document: 'purchase-order', item },
    global: { stubs: { ContentForm: true, ReadFailure: true } },
  })
  await flushPromises()
  // A function, so that each call sees the props of that moment and not those after mounting.
  return { view, shown: () => view.getComponent(ContentForm).props() }
}

beforeEach(() => {
  setActivePinia(createPinia())
  totalCost = 120
  // The notes are there to be left out: the form may get the total alone.
  const properties = { totalCost: { title: 'Total' }, notes: { title: 'Notes' } }
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'purchase-order-with-total', properties }))
  // The answer is built on each call; a fixed one would keep returning 120 after totalCost has
  // changed.
  vi.spyOn(ApiService, 'get').mockImplementation(async () => answer({ totalCost }))
})

it('shows what the service works out, beside the record and not in it', async () => {
  const item = { purchaseOrderId: 7 }
  const { shown } = await open(item)
  expect(ApiService.get).toHaveBeenCalledExactlyOnceWith('/procurement/purchaseorderswithtotal/7/totalcost')
  expect(shown()).toMatchObject({ item: { totalCost: 120 }, readonly: true })
  expect(Object.keys(shown().schema.properties)).toEqual(['totalCost'])
  expect(item).toEqual({ purchaseOrderId: 7 })
})

it('reads it anew when the document is saved, and when its lines or work requests change', async () => {
  // Key 0 is a document not stored yet, for which no total is requested.
  const { view, shown } = await open({ purchaseOrderId: 0 })
  expect(ApiService.get).not.toHaveBeenCalled()

  await view.setProps({ item: { purchaseOrderId: 8 } })
  await flushPromises()
  expect(shown().item).toEqual({ totalCost: 120 })

  const announce = (action: 'fetch' | 'update', entityName: string) => {
    // Raised before each announcement, so that a new read shows up as a new number.
    totalCost++
    const entity = { entityId: 1, entityName, friendlyName: '', primaryKey: '', resource: '', service: '' }
    useEntities().updateEntityActions({ action, entity, itemId: 3 })
    return flushPromises()
  }
  await announce('update', 'Vantrel.PurchaseOrderItem')
  expect(shown().item).toEqual({ totalCost: 121 })
  await announce('update', 'Vantrel.WorkRequest')
  expect(shown().item).toEqual({ totalCost: 122 })
  // These two raise the number from 122 to 124, yet the form has to stay at 122: a mere fetch
  // changes nothing, and a receipt's lines don't belong to this document.
  await announce('fetch', 'Vantrel.WorkRequest')
  await announce('update', 'Vantrel.PurchaseReceiptItem')
  expect(shown().item).toEqual({ totalCost: 122 })
})

it('offers to read again what could not be read', async () => {
  // Only the first read fails; the retry falls back to the mock from beforeEach and gets 120.
  vi.mocked(ApiService.get).mockRejectedValueOnce(new Error('Out of order'))
  const { view, shown } = await open({ purchaseOrderId: 7 })
  view.getComponent(ReadFailure).vm.$emit('retry')
  await flushPromises()
  expect(shown().item).toEqual({ totalCost: 120 })
  expect(view.findComponent(ReadFailure).exists()).toBe(false)
})
