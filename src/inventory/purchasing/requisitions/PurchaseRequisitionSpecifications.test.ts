import { flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { detailsScreenKey } from '../../../core/contexts'
import { useUser } from '../../../core/stores/user'
import type { DataRecord } from '../../../core/types'
import SpecificationForm from '../../../screens/form/SpecificationForm.vue'
import PurchaseRequisitionSpecifications from './PurchaseRequisitionSpecifications.vue'

/**
 * The ids follow the order of the names: parts get 1 and services 2. Both the id and the nested
 * record are set, so that a switch of type replaces the two together.
 */
const [parts, services] = ['Parts', 'Services'].map((purchaseTypeName, index) => ({
  purchaseTypeId: index + 1,
  purchaseType: { purchaseTypeId: index + 1, purchaseTypeName },
}))
const standing = (dispositionName: string) => ({ disposition: { dispositionName } })

beforeEach(() => {
  setActivePinia(createPinia())
  // The site that requisitions without one of their own are expected to get below.
  useUser().data = { siteId: 3 }
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([parts.purchaseType]))
})

async function open(fields: DataRecord) {
  const item = reactive(fields)
  const screen = reactive({
    original: {},
    // Writes to the same item that the component shows, so whatever it fills in can be checked
    // there.
    fillIn: (values: DataRecord) => void Object.assign(item, values),
    processSave: async () => {},
    saveAlong: () => () => {},
    isReadonly: false,
    networkActivity: false,
    loading: false,
    disableChildTemplateSchemata: ['Other'],
    showBlock() {},
  })
  // A shallow mount replaces the form by a stub, and the rules are read from the props handed to
  // it.
  const view = shallowMount(PurchaseRequisitionSpecifications, {
    props: { schema: { name: 'purchase-requisition', properties: {} }, item },
    global: { provide: { [detailsScreenKey]: screen } },
  })
  await flushPromises()
  // A function, because the props have to be read again after a change of the item.
  return { item, screen, rules: () => view.getComponent(SpecificationForm).props('rules') ?? {} }
}

it.each<[string, DataRecord, string[]]>([
  [
    'a new one',
    { purchaseRequisitionId: 0, ...standing('Approved') },
    ['closedByPersonId', 'closedDate', 'purchaseOrderId'],
  ],
  ['a requested one', standing('Requested'), ['closedByPersonId', 'closedDate']],
  ['an approved one', standing('Approved'), ['purchaseOrderId']],
  ['a rejected one', standing('Rejected by Finance'), []],
  ['one for services', { ...services, ...standing('Rejected') }, ['partStoreId', 'workOrderId']],
])('%s has its own locks', async (_, fields, locked) => {
  // The fields of the row come last and win: the new one replaces id 7 by 0, and the one for
  // services replaces the type. The new and the approved row share their disposition, so the id
  // alone makes their locks differ.
  const { rules } = await open({ purchaseRequisitionId: 7, ...parts, ...fields })
  const found = Object.entries(rules()).filter(([, { readonly }]) => readonly)
  // Compares arrays, so the order in which the rules name their fields counts as well.
  expect(found.map(([name]) => name)).toEqual(locked)
})

it.each<[string, DataRecord, DataRecord]>([
  ['a new one is for parts, at the own site', { purchaseRequisitionId: 0, siteId: 1 }, { ...parts, siteId: 3 }],
  ['a template may want services', { purchaseRequisitionId: 0, ...services }, { ...services, siteId: 3 }],
  ['a stored one stays where it is', { purchaseRequisitionId: 7, siteId: 1, ...parts }, { siteId: 1 }],
  ['a stored one without a site gets one', { purchaseRequisitionId: 7, siteId: null, ...parts }, { siteId: 3 }],
])('%s', async (_, fields, expected) => {
  expect((await open(fields)).item).toMatchObject(expected)
})

it('needs a storeroom and takes lines while it is for parts', async () => {
  const { item, screen, rules } = await open({ purchaseRequisitionId: 0, ...parts })
  expect(rules().partStoreId).toEqual({ readonly: false, required: true })

  Object.assign(item, services)
  await flushPromises()
  expect(rules().partStoreId).toEqual({ readonly: true, required: false })
  // 'Other' was disabled from the start and has to stay so, both when the part lines are locked
  // and when they are released.
  expect(screen.disableChildTemplateSchemata).toEqual(['Other', 'Purchase Requisition Part'])

  Object.assign(item, parts)
  await flushPromises()
  expect(screen.disableChildTemplateSchemata).toEqual(['Other'])
})
