/*
 * Tests the rules that a work request form applies before and around a save. Every test mounts the
 * component through open, with the edited item as a prop and the stored record as the original of
 * a provided screen, because many rules depend on the difference between the two. Validation
 * answers through the custom-save event, while the field rules are read from the props of the
 * inner form. Joining a new request to its estimate is called directly and judged by the records
 * that are created.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import type { CardParameters, DataRecord } from '../../core/types'
import SpecificationForm from '../../screens/form/SpecificationForm.vue'
import WorkRequestSpecifications from './WorkRequestSpecifications.vue'

/**
 * Whether a request counts as closed hangs on the name of the status, which Completed and Repair
 * Unnecessary share.
 */
const dispositions = {
  requested: { dispositionId: 1, disposition: { dispositionName: 'Requested', status: { name: 'Open' } } },
  completed: { dispositionId: 2, disposition: { dispositionName: 'Completed', status: { name: 'Closed' } } },
  unnecessary: { dispositionId: 3, disposition: { dispositionName: 'Repair Unnecessary', status: { name: 'Closed' } } },
}

/** The names of those that the service finds. */
let openTasks: string[]

beforeEach(() => {
  setActivePinia(createPinia())
  openTasks = []
  // Reads openTasks at the time of each call, so a test can change the tasks after mounting and
  // the next request finds them.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () =>
    answer(openTasks.map((name, index) => ({ taskId: index + 1, name }))),
  )
})

/**
 * Without an original the stored record is the item itself, as when nothing has been edited.
 */
async function open(item: DataRecord, original = item, parameters?: CardParameters) {
  const screen = { original, processSave: async () => {}, networkActivity: false, loading: false }
  const view = mount(WorkRequestSpecifications, {
    props: { schema: { name: 'work-request', properties: {} }, item, parameters },
    global: { provide: { [detailsScreenKey]: { ...screen, disableChildTemplateSchemata: [], showBlock() {} } } },
  })
  await flushPromises()
  return view
}

// The last column is the start of the refusal, and undefined means that the save may go on. An
// open request passes with Brakes still to do, whereas a completed one with three tasks gets “3
// Tasks are still open on this Work Request.”
it.each([
  ['closes without open tasks', 'completed' as const, [], undefined],
  ['stays open whatever its tasks', 'requested' as const, ['Brakes'], undefined],
  ['names one', 'completed' as const, ['Brakes'], 'A Task is'],
  ['counts several', 'completed' as const, ['Brakes', 'Tires', 'Oil'], '3 Tasks are'],
])('%s', async (_, disposition, tasks, refusal) => {
  const view = await open({ workRequestId: 7, ...dispositions[disposition] })
  // Opened since, on another device.
  openTasks = tasks
  // The tasks changed after the form was opened, so the validation has to ask the service again; a
  // list kept from mounting would be empty and let the request close.
  await view.vm.validateDispositionAgainstTasks()
  const error = `This Work Request cannot be closed. ${refusal} still open on this Work Request.`
  const expected = refusal ? { type: 'pre-save-failed', params: { error } } : { type: 'pre-save-completed' }
  // One event with one argument: a second custom-save would fail here as well.
  expect(view.emitted('custom-save')).toEqual([[expected]])
  expect(view.findAll('li').map((item) => item.text())).toEqual(refusal ? tasks : [])
})

const { requested, completed, unnecessary } = dispositions
// The columns are the edited item, the stored record and the names of the ruled fields in their
// order. The completion time is ruled only if the stored record is closed too, so not while a
// request is just being completed. An interval brings a rule for the disposition, unless the
// stored one was already unnecessary, and a rule for itself once it is stored.
it.each<[string, DataRecord, DataRecord, string[]]>([
  ['a new one', { workRequestId: 0, ...completed }, { ...completed }, []],
  ['a stored one', { workRequestId: 7, ...requested }, { ...requested }, ['assetId']],
  ['one that is being completed', { workRequestId: 7, ...completed }, { ...requested }, ['assetId']],
  ['a completed one', { workRequestId: 7, ...completed }, { ...completed }, ['assetId', 'completedDateTime']],
  ['one with an interval just chosen', { workRequestId: 7, pmIntervalId: 4 }, {}, ['assetId', 'dispositionId']],
  [
    'one with a stored interval',
    { workRequestId: 7, pmIntervalId: 4 },
    { pmIntervalId: 4 },
    ['assetId', 'pmIntervalId', 'dispositionId'],
  ],
  [
    'one that was unnecessary all the same',
    { workRequestId: 7, pmIntervalId: 4, ...unnecessary },
    { pmIntervalId: 4, ...unnecessary },
    ['assetId', 'pmIntervalId'],
  ],
])('%s has its own rules', async (_, item, original, ruled) => {
  const view = await open(item, original)
  expect(Object.keys(view.getComponent(SpecificationForm).props('rules') ?? {})).toEqual(ruled)
})

it('refuses to call unnecessary what has an interval, unless it was called so before', async () => {
  const item = { workRequestId: 7, pmIntervalId: 4, ...unnecessary }
  // The same item is judged against two stored records. Only the one that turns a requested repair
  // into an unnecessary one is refused.
  for (const [original, type] of [
    [requested, 'pre-save-failed'],
    [unnecessary, 'pre-save-completed'],
  ] as const) {
    const view = await open(item, original)
    await view.vm.validateDispositionAgainstTasks()
    expect(view.emitted('custom-save')).toMatchObject([[{ type }]])
  }
})

it('tells the estimate once, however often that fails before', async () => {
  const create = vi.spyOn(ApiService, 'createItem').mockRejectedValueOnce(new Error('Offline'))
  const parameters = { relationshipEntityIdName: 'workEstimateId', relationshipEntityId: 5 }
  const view = await open({ workRequestId: 0 }, {}, parameters)
  // The request gets its key only by being saved, and the mapping needs that key: 0 becomes 9
  // before the estimate is told.
  await view.setProps({ item: { workRequestId: 9 } })

  await expect(view.vm.mapWorkRequestWorkEstimate()).rejects.toThrow('not yet part of its Work Estimate')
  create.mockResolvedValue(answer({ workRequestWorkEstimateMappingId: 1 }))
  await view.vm.mapWorkRequestWorkEstimate()
  // Called once more after the success, which must send nothing. Three calls thus lead to two
  // records sent: the one that failed and the one that was stored.
  await view.vm.mapWorkRequestWorkEstimate()
  expect(create.mock.calls.map(([, , mapping]) => mapping)).toEqual(
    Array.from({ length: 2 }, () => ({ workRequestId: 9, workEstimateId: 5 })),
  )
})
