/*
 * Drives the clock button and the labor list of one task against a mocked service. The variable
 * stored plays the service's record, and sent collects task saves and clock-ins in one list, so
 * its order shows that the save goes first. A test changes stored after mounting to play a
 * colleague's change, as the screen holds a copy of its own. The person, the workflow and the
 * settings must be in their stores before the view is mounted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { toasts } from '../../core/messages'
import { useSettings } from '../../core/stores/settings'
import { useWorkflows } from '../../core/stores/workflows'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import DetailList from '../../screens/related/DetailList.vue'
import TaskTimeManagement from './TaskTimeManagement.vue'

const entity = {
  entityId: 6,
  entityName: 'Vantrel.Task',
  friendlyName: 'Task',
  service: 'maintenance',
  resource: 'tasks',
  primaryKey: 'taskId',
}
const [open, closed] = ['Open', 'Closed'].map((name, index) => ({ statusId: index, status: { statusId: index, name } }))
const states = [
  { dispositionId: 1, dispositionName: 'Requested', ...open },
  { dispositionId: 2, dispositionName: 'In Progress', ...open },
  { dispositionId: 3, dispositionName: 'Completed', ...closed },
]
const [requested, inProgress, completed] = states.map(({ dispositionId }) => dispositionId)

/** As the service keeps it. */
let stored: DataRecord
/** What was sent, in order. */
let sent: unknown[]

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  stored = {
    taskId: 7,
    notes: null,
    dispositionId: requested,
    workRequest: { workRequestId: 4, workOrderId: 5, workOrder: { siteId: 12 } },
  }
  sent = []
  useUser().data = { personId: 2 }
  // The stored task carries only a dispositionId. Its name and its Open or Closed status have to
  // come from these items; without them no task would count as open.
  useWorkflows().items = states.map((disposition) => ({ entity, disposition }))
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (key) => {
    const isTime = typeof key === 'object' && key.entityName === 'Vantrel.TimeSegment'
    return answer([
      isTime ? { ...entity, entityId: 7, entityName: 'Vantrel.TimeSegment', resource: 'timesegments' } : entity,
    ])
  })
  // Answers with what is stored at the time of the call, and with a clone, so that the code under
  // test cannot change the stored record through its answer.
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer(structuredClone(stored)))
  // The body is the fifth argument; the four before it are skipped.
  vi.spyOn(ApiService, 'putItemAction').mockImplementation(async (...[, , , , body]) => {
    sent.push(body)
    return answer({})
  })
  vi.spyOn(ApiService, 'clockInTask').mockImplementation(async (taskId) => {
    sent.push(taskId)
    return answer({ timeSegmentId: 1, taskId, startTime: new Date(), endTime: null })
  })
})

/**
 * The typed fields lie over a copy of the stored task, as unsaved input would. The stub renders
 * the commands slot, where the button sits, and declares showAdd so that a test can read it.
 */
async function show(typed: DataRecord = {}) {
  const view = mount(TaskTimeManagement, {
    props: { view: { name: 'TaskTimeManagement' }, item: { ...stored, ...typed }, entityId: 6, referencedEntityId: 7 },
    global: { stubs: { DetailList: { props: ['showAdd'], template: '<div><slot name="commands" /></div>' } } },
  })
  await flushPromises()
  return view
}

it('moves the stored task to In Progress, without what has been typed, and clocks in once', async () => {
  const view = await show({ notes: 'Half a sen', dispositionId: completed })
  const button = view.get('button')
  // Both clicks are dispatched before anything is awaited. The first raises isSending in
  // useTaskClock at once, so the second returns without sending.
  await Promise.all([button.trigger('click'), button.trigger('click')])
  await flushPromises()
  // The task is read again before it is saved: the notes are null, not "Half a sen", and the
  // disposition goes from the stored 1 to 2, whatever the 3 on the screen says. The work order
  // inside the work request is not sent along.
  expect(sent).toEqual([
    { task: { taskId: 7, notes: null, dispositionId: inProgress, workRequest: { workRequestId: 4, workOrderId: 5 } } },
    7,
  ])
  expect(toasts.map(({ text }) => text)).toEqual(['Clocked into Task!'])
  expect(view.get('button').text()).toBe('Clock Out')
})

it('only clocks in where the task is in progress already', async () => {
  stored.dispositionId = inProgress
  // The stored and the shown task are both in progress, so moveToInProgress returns before it
  // saves.
  await (await show()).get('button').trigger('click')
  await flushPromises()
  expect(sent).toEqual([7])
})

it.each([requested, inProgress])('does not clock into a task %i that a colleague has closed since', async (shown) => {
  stored.dispositionId = shown
  const view = await show()
  // Only the stored task changes; the mounted one still shows an open disposition and its button.
  // The fresh read finds the task closed and throws the warning before clockInTask is reached.
  stored.dispositionId = completed
  await view.get('button').trigger('click')
  await flushPromises()
  expect(sent).toEqual([])
  expect(toasts).toMatchObject([{ type: 'warning' }])

  await view.setProps({ item: stored })
  await flushPromises()
  expect(view.find('button').exists()).toBe(false)
})

it.each([
  { ofSite: 'ENABLED', ofCustomer: 'Disabled', isOffered: false },
  { ofSite: 'Disabled', ofCustomer: 'Enabled', isOffered: true },
  { ofSite: undefined, ofCustomer: 'Enabled', isOffered: false },
  { ofSite: undefined, ofCustomer: 'Disabled', isOffered: true },
  { ofSite: undefined, ofCustomer: undefined, isOffered: false },
])('offers to add labor by hand: $isOffered, for $ofSite and $ofCustomer', async (one) => {
  const key = constants.Personnel.ALLOW_MANUAL_LABOR_CREATION
  const settings = useSettings()
  settings.settingTypes = [
    { settingTypeId: 3, type: 'Site' },
    { settingTypeId: 4, type: 'Customer' },
  ]
  // Site 12 is the task's own. Where it has no value, the row belongs to site 13 and the
  // customer's setting decides, if there is one. Where both are set, the site's wins.
  settings.items = [
    { settingId: 1, key, value: one.ofSite ?? null, settingTypeId: 3, referencedEntityId: one.ofSite ? 12 : 13 },
    ...(one.ofCustomer ? [{ settingId: 2, key, value: one.ofCustomer, settingTypeId: 4 }] : []),
  ]
  expect((await show()).getComponent(DetailList).props('showAdd')).toBe(one.isOffered)
})
