import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { constants } from '../../../core/constants'
import { detailsScreenKey } from '../../../core/contexts'
import { answerQuestion, questions } from '../../../core/messages'
import { useSettings } from '../../../core/stores/settings'
import { useWorkflows } from '../../../core/stores/workflows'
import type { DataRecord } from '../../../core/types'
import SpecificationForm from '../../../screens/form/SpecificationForm.vue'
import { openAndClosed } from '../dispositions.fixture'
import PurchaseReceiptSpecifications from './PurchaseReceiptSpecifications.vue'

/**
 * The types, dispositions and sites below share the numbers 1 and 2, so a mixed-up constant would
 * not show as a type error.
 */
const [parts, services] = [1, 2]
const [received, closed] = [1, 2]
const [north, south] = [1, 2]
const lines = 'Purchase Receipt Item'

/**
 * Agrees with its order on the site, so that nothing is corrected unless a test says otherwise.
 */
const receipt = {
  purchaseReceiptId: 9,
  purchaseTypeId: parts,
  dispositionId: received,
  siteId: north,
  partStoreId: 5,
  partStore: { siteId: north },
  purchaseOrder: { partStore: { siteId: north } },
}

async function open(record: DataRecord) {
  // The overlay is shallow: a given `purchaseOrder` or `partStore` replaces the whole object.
  const item = reactive<DataRecord>({ ...receipt, ...record })
  const screen = reactive({
    original: { ...item },
    disableChildTemplateSchemata: [] as string[],
    // Writes to the item and the original alike, so what the view fills in does not count as a
    // change by the person.
    fillIn(values: DataRecord) {
      Object.assign(item, values)
      Object.assign(screen.original, values)
    },
  })
  const view = mount(PurchaseReceiptSpecifications, {
    props: { schema: { name: 'purchase-receipt', properties: {} }, item },
    global: {
      stubs: { SpecificationForm: true, DocumentTotal: true },
      provide: { [detailsScreenKey as symbol]: screen },
    },
  })
  await flushPromises()
  return {
    item,
    screen,
    rules: () => view.getComponent(SpecificationForm).props('rules'),
    /** What the view says to a Save. */
    async save() {
      await view.vm.confirmParts()
      // Vue keeps all events since mounting, so the result of a later save also contains those of
      // the earlier ones.
      return view.emitted('custom-save')?.flat()
    },
  }
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The questions outlive a test, as they are not part of the new Pinia; each answer takes one off
  // the list.
  while (questions.length) answerQuestion(true)
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(openAndClosed)
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  // No message means that nothing speaks against closing.
  vi.spyOn(ApiService, 'get').mockResolvedValue(answer(null))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, _resource, id) =>
    answer({ name: id === north ? 'North' : 'South' }),
  )
})

// The order is at the south site, the receipt at the north one. Storeroom 5 is dropped when it
// belongs to the north and must then be chosen; when it is in the south already, it stays and is
// locked.
it.each([
  { storeroom: 'of the wrong site', partStore: { siteId: north }, partStoreId: null, rule: { required: true } },
  { storeroom: 'of the right site', partStore: { siteId: south }, partStoreId: 5, rule: { readonly: true } },
])('moves to the site of its order, with a storeroom $storeroom', async ({ partStore, partStoreId, rule }) => {
  const { item, rules } = await open({ partStore, purchaseOrder: { partStore: { siteId: south } } })
  expect(questions).toMatchObject([{ title: 'Purchase Receipt' }])
  expect(questions[0].message).toContain('Order Site (South) does not match Purchase Receipt Site (North)')
  expect(item).toMatchObject({ siteId: south, partStoreId })
  expect(rules()).toEqual({ siteId: { readonly: true }, partStoreId: rule })

  // What is chosen in its place can be chosen again.
  item.partStoreId = 6
  await flushPromises()
  expect(rules()?.partStoreId).toEqual(rule)
})

// The sites differ here too, but neither a closed receipt nor one without an id is moved, and
// nobody is told.
it.each([
  { kind: 'closed', record: { dispositionId: closed } },
  { kind: 'new', record: { purchaseReceiptId: 0 } },
])('stays where it is when it is $kind', async ({ record }) => {
  const { item, rules } = await open({ ...record, purchaseOrder: { partStore: { siteId: south } } })
  expect(questions).toEqual([])
  expect(item.siteId).toBe(north)
  expect(rules()).toEqual({})
})

// Services clear storeroom 5 and parts bring it back.
it('takes a work order and no parts for services', async () => {
  const { item, screen, rules } = await open({ purchaseReceiptId: 0, purchaseTypeId: services })
  expect(rules()).toEqual({ workOrderId: { readonly: false }, partStoreId: { readonly: true, required: false } })
  expect(screen.disableChildTemplateSchemata).toEqual([lines])
  expect(item.partStoreId).toBeNull()

  item.purchaseTypeId = parts
  await flushPromises()
  expect(rules()).toEqual({ workOrderId: { readonly: false } })
  expect(screen.disableChildTemplateSchemata).toEqual([])
  expect(item.partStoreId).toBe(5)

  item.purchaseTypeId = services
  await flushPromises()
  // Type and site change together, before the watchers run. Storeroom 5 belongs to the north, so
  // it must not return at the south site.
  Object.assign(item, { purchaseTypeId: parts, siteId: south })
  await flushPromises()
  expect(item.partStoreId).toBeNull()
})

it('needs an order where the settings say so', async () => {
  const key = constants.Procurement.PURCHASE_RECEIPT_REQUIRE_PURCHASE_ORDER
  // The setting is text, and `True` with a capital has to count.
  useSettings().items = [{ settingId: 1, settingTypeId: 1, key, value: 'True' }]
  const { rules } = await open({ purchaseReceiptId: 0 })
  expect(rules()).toEqual({ purchaseOrderId: { required: true } })
})

// An unchanged disposition is saved without asking the service. Closing asks, and a message in the
// answer stops the save and is shown.
it('asks whether its order lets it be closed, and tells why not', async () => {
  const { item, save } = await open({})
  expect(await save()).toEqual([{ type: 'pre-save-completed' }])
  expect(ApiService.get).not.toHaveBeenCalled()

  item.dispositionId = closed
  // Two events, since the one of the first save is counted again.
  expect(await save()).toHaveLength(2)
  vi.mocked(ApiService.get).mockResolvedValue(answer({ message: 'Two filters are still on order.' }))
  expect(await save()).toEqual([
    { type: 'pre-save-completed' },
    { type: 'pre-save-completed' },
    { type: 'pre-save-failed' },
  ])
  expect(questions).toMatchObject([{ title: 'Purchase Receipt', message: 'Two filters are still on order.' }])

  // A failed request also stops the save, and its error travels with the event instead of
  // appearing as a question.
  const error = new Error('Out of order')
  vi.mocked(ApiService.get).mockRejectedValue(error)
  expect((await save())?.at(-1)).toEqual({ type: 'pre-save-failed', params: { error } })
})
