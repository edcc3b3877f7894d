/*
 * Opens the work order form with its inner form stubbed and checks two things: the rules it hands
 * down as the order changes, and what it answers before a save. Its confirmAssetStatus runs the
 * checks and questions and emits a custom-save event with the outcome: completed, failed or
 * cancelled. The save itself is a second step, processSave, which ends in a mock of the screen.
 * The mocked service reads openWork and stored at the time of the call, so a test can change them
 * between two saves.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import { answerQuestion, questions } from '../../core/messages'
import { useSettings } from '../../core/stores/settings'
import { useWorkflows } from '../../core/stores/workflows'
import OpenItems from '../../screens/form/OpenItems.vue'
import SpecificationForm from '../../screens/form/SpecificationForm.vue'
import WorkOrderSpecifications from './WorkOrderSpecifications.vue'

/**
 * The ids run from 1 to 4 in this order. REVIEW has the status Open, yet open tasks keep it from
 * being saved just as they do Completed.
 */
const dispositions = ['In Progress', 'REVIEW', 'Completed', 'Not Needed'].map((dispositionName, index) => {
  const status = index < 2 ? { statusId: 1, name: 'Open' } : { statusId: 2, name: 'Closed' }
  return { dispositionId: index + 1, dispositionName, statusId: status.statusId, status }
})
const [inProgress, review, completed, notNeeded] = dispositions.map(({ dispositionId }) => dispositionId)
const [internal, external] = ['Internal', 'External'].map((name, index) => ({ workOrderTypeId: index + 1, name }))

const order = { workOrderId: 7, workOrderTypeId: 1, dispositionId: inProgress, assetId: 3, vendorStoreId: 5 }

/** What the service holds, by resource: the work that is still open, and all else. */
let openWork: Record<string, object[]>
let stored: Record<string, object[]>

function open(record: object) {
  // Reactive, so that the form follows a change that a test makes to the order, and the test sees
  // what the form writes into it.
  const item = reactive({ ...order, workOrderType: internal, billingMethodId: null, ...record })
  const processSave = vi.fn()
  const view = mount(WorkOrderSpecifications, {
    props: { schema: { name: 'work-order', properties: {} }, item },
    global: {
      stubs: { SpecificationForm: true },
      provide: { [detailsScreenKey as symbol]: { processSave } },
    },
  })
  return {
    item,
    processSave,
    rules: () => view.getComponent(SpecificationForm).props('rules'),
    openItems: () => view.getComponent(OpenItems).props('items'),
    /** Presses Save, and answers each question. Resolves with what the view says to it. */
    async save(confirms = true) {
      const asked: string[] = []
      // Not awaited: it may stay pending until its question is answered, and that happens only in
      // the loop below.
      void view.vm.confirmAssetStatus()
      await flushPromises()
      // An answer may bring up the next question, so the list is looked at again after each flush.
      while (questions.length) {
        asked.push(questions[0].message)
        answerQuestion(confirms)
        await flushPromises()
      }
      const answers = view.emitted('custom-save') ?? []
      // Emitted events pile up over the life of a view, so this holds for its first save only.
      // Tests that save again call confirmAssetStatus themselves and pick the event by its index.
      expect(answers).toHaveLength(1)
      return { asked: asked.join(), answer: answers[0][0] }
    },
    view,
  }
}

beforeEach(() => {
  setActivePinia(createPinia())
  openWork = stored = {}
  // Has to follow setActivePinia, as the store that is spied on belongs to the active Pinia.
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(dispositions)
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    // Queries for open work are told apart by the text "Open" in their filter. The total goes into
    // the header below because countOpen takes it from there and not from the rows.
    const rows = (JSON.stringify(query).includes('"Open"') ? openWork : stored)[resource] ?? []
    return { ...answer(rows), headers: { 'vantrel-total-count': String(rows.length) } }
  })
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ disposition: { dispositionName: 'In Service' } }))
})

it('needs a vendor for external work alone, and forgets it when a new order turns internal', async () => {
  const { item, rules } = open({ workOrderId: 0, workOrderTypeId: 2, workOrderType: external })
  expect(rules()).toMatchObject({ vendorStoreId: { readonly: false, required: true } })
  // The form fetches the type that belongs to a changed workOrderTypeId. The test never sets
  // workOrderType itself, so the new rules can only come from this answer.
  vi.mocked(ApiService.fetchItem).mockResolvedValue(answer(internal))
  item.workOrderTypeId = 1
  await flushPromises()
  expect(rules()).toMatchObject({ vendorStoreId: { readonly: true, required: false } })
  expect(item.vendorStoreId).toBeNull()
  expect(rules()).not.toHaveProperty('assetId')

  // An id turns the new order into a stored one, and from then on its type and its asset are
  // fixed.
  item.workOrderId = 7
  await flushPromises()
  expect(rules()).toMatchObject({ workOrderTypeId: { readonly: true }, assetId: { readonly: true } })
})

it('changes nothing in a stored order that it opens', async () => {
  const { item, rules } = open({})
  await flushPromises()
  // Opening is no change of type: an internal order that already has a vendor keeps it, although
  // the field is locked.
  expect(item.vendorStoreId).toBe(5)
  expect(rules()).toMatchObject({ workOrderTypeId: { readonly: true }, vendorStoreId: { readonly: true } })
})

// Tasks are named before requests: with 1 task and 3 requests open, only the task is mentioned. In
// Progress may be saved even with 2 of each.
it.each([
  [completed, 1, 3, 'A Task is'],
  [completed, 0, 2, '2 Work Requests are'],
  [review, 2, 2, '2 Tasks are'],
  [inProgress, 2, 2, undefined],
  [completed, 0, 0, undefined],
])('with disposition %i, %i open tasks and %i open requests says: %s', async (dispositionId, tasks, requests, said) => {
  const request = (_: unknown, index: number) => ({ workRequestId: index + 1, workRequestName: 'Leaks oil' })
  // Tasks are merely counted here, so empty objects do. The requests are also listed, and carry an
  // id and a name.
  openWork = { tasks: Array(tasks).fill({}), workrequests: Array.from({ length: requests }, request) }
  const { save, openItems } = open({ dispositionId })
  const { answer } = await save()
  expect(answer).toMatchObject({ type: said ? 'pre-save-failed' : 'pre-save-completed' })
  if (said) {
    const message = `This Work Order cannot be saved. ${said} still open on this Work Order`
    expect(answer).toHaveProperty('params.error.message', message)
  }
  // Of the dispositions tried here, Completed alone lists the open requests; REVIEW refuses
  // without listing them.
  expect(openItems()).toHaveLength(dispositionId === completed ? requests : 0)
})

it('counts what is open as it is closed, and refuses when nobody knows', async () => {
  const { save, openItems, view } = open({ dispositionId: completed })
  // Lets whatever is read on opening finish while nothing is open, so that the refusal below can
  // only come from a new count.
  await flushPromises()
  // Opened since, on another device.
  openWork = { tasks: [{}] }
  expect((await save()).answer).toMatchObject({ type: 'pre-save-failed' })

  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce(new Error('Offline'))
  await view.vm.confirmAssetStatus()
  // The first event is from the save above; the second belongs to the failed read.
  const [, unknown] = view.emitted('custom-save') ?? []
  expect(unknown).toMatchObject([{ type: 'pre-save-failed' }])
  expect(unknown).toHaveProperty('0.params.error.message', expect.stringContaining('Nothing is saved'))

  openWork = {}
  await view.vm.confirmAssetStatus()
  expect(view.emitted('custom-save')?.[2]).toEqual([{ type: 'pre-save-completed' }])
  expect(openItems()).toEqual([])
})

// The question takes both the setting "Prompt" and an asset that is in service. Only a yes reaches
// the screen as deactivateAsset; in the other cases its processSave gets undefined.
it.each([
  ['Prompt', 'In Service', true, { urlParameters: { deactivateAsset: true } }],
  ['Prompt', 'In Service', false, undefined],
  ['Prompt', 'Out of Service', true, undefined],
  ['Automatic', 'In Service', true, undefined],
])('with "%s", an asset "%s" and the answer %s creates with %o', async (value, dispositionName, confirms, sent) => {
  vi.spyOn(useSettings(), 'setting').mockReturnValue({ settingId: 1, settingTypeId: 1, key: '', value })
  vi.mocked(ApiService.fetchItem).mockResolvedValue(answer({ disposition: { dispositionName } }))
  const { save, view, processSave } = open({ workOrderId: 0 })
  const { asked } = await save(confirms)
  expect(asked).toBe(value === 'Prompt' && dispositionName === 'In Service' ? 'Take this Asset out of service?' : '')
  // The form has to remember the answer from confirmAssetStatus until this second step, since
  // nothing is passed in here.
  await view.vm.processSave()
  expect(processSave).toHaveBeenCalledExactlyOnceWith(sent)
})

it.each([
  [internal, 'inventorytransactiondetails', 'return all used Parts'],
  [external, 'externalworkorderpartusages', 'ignore all Part costs'],
])('asks what becomes of used parts: %o', async (workOrderType, resource, words) => {
  // Used parts are found under a different resource for each type of order, so each case fills
  // only its own.
  stored = { workrequests: [{ workRequestId: 1 }], tasks: [{ taskId: 2 }], [resource]: [{}] }
  const { workOrderTypeId } = workOrderType
  const { asked, answer } = await open({ workOrderType, workOrderTypeId, dispositionId: notNeeded }).save(false)
  expect(asked).toContain(words)
  expect(answer).toEqual({ type: 'pre-save-cancelled' })
})

it('saves nothing when the used parts could not be read', async () => {
  const error = new Error('Offline')
  const read = vi.mocked(ApiService.fetchItemList)
  read.mockImplementation(async (_area, _resource, query) => {
    // Counting open work still succeeds, with 0. The failure therefore comes from reading the used
    // parts, and its error is passed on unchanged.
    if (!JSON.stringify(query).includes('"Open"')) throw error
    return { ...answer([]), headers: { 'vantrel-total-count': '0' } }
  })
  expect((await open({ dispositionId: notNeeded }).save()).answer).toEqual({
    type: 'pre-save-failed',
    params: { error },
  })
})
