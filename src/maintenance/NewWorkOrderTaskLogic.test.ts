/*
 * Mounts the details screen for a new task with a related record and checks how the task gets its
 * work request: a single open one is taken, several are offered for choice, and where there is
 * none a new one has to be created first. Spies on `ApiService` answer from `kinds` and `lists`,
 * so a test fills `lists` before it calls `addTask`, because the screen reads them while it
 * mounts. What happened is then read from the calls of `createItem`, the toasts and the spied
 * navigation.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { toasts } from '../core/messages'
import { navigate } from '../core/navigation'
import type { DataRecord } from '../core/types'
import '../screens/components'
import ContentDetails from '../screens/details/ContentDetails.vue'
import './components'

/**
 * Keyed by schema name, as `fetchSchema` asks for them; `fetchEntity` looks up the same entries by
 * their resource instead.
 */
const kinds: Record<string, DataRecord> = {
  task: { resource: 'tasks', primaryKey: 'taskId', friendlyName: 'Task' },
  'work-request': { resource: 'workrequests', primaryKey: 'workRequestId', friendlyName: 'Work Request' },
}
const requests = [
  { workRequestId: 5, workRequestName: 'WR-5', description: 'Leaks oil' },
  { workRequestId: 6, workRequestName: 'WR-6', description: 'Mirror is loose' },
]
const order = { workOrderId: 9, assetId: 3 }

/** What the service holds, by resource. */
let lists: Record<string, DataRecord[]>

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  // The array is shared with the code that adds toasts, so it is emptied in place; otherwise
  // messages of an earlier test would show up in `messages()`.
  toasts.length = 0
  lists = { workrequests: [], tasks: [] }
  vi.restoreAllMocks()
  vi.spyOn(navigate, 'back').mockReturnValue()
  vi.spyOn(navigate, 'replace').mockReturnValue()
  vi.spyOn(ApiService, 'fetchSchema').mockImplementation(async (name) => {
    const { resource, primaryKey, friendlyName } = kinds[name]
    return answer({ name, title: friendlyName, entityId: primaryKey, service: 'maintenance', resource, properties: {} })
  })
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (criteria) => {
    const kind = Object.values(kinds).find(({ resource }) => resource === Object(criteria).resource)
    return answer([{ entityId: 1, entityName: 'Vantrel.Work', service: 'maintenance', ...Object(kind) }])
  })
  // The filter is ignored, so `lists.workrequests` must hold open requests only. The list is
  // looked up at the time of the call, which lets a test change it halfway.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_, resource) => answer(lists[resource]))
  vi.spyOn(ApiService, 'fetchNewItem').mockImplementation(async () => answer({ editMetadata: [] }))
  // Whatever is created comes back with the request id 7, which is the id that the callback after
  // creation gets to see.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, item) => answer({ ...item, workRequestId: 7 }))
})

async function addTask(relatedItem: DataRecord) {
  const screen = mount(ContentDetails, { props: { view: { schema: 'task' }, parameters: { relatedItem } } })
  // Imports that mounting has started must settle first; only then can flushing let the mocked
  // answers reach the screen.
  await vi.dynamicImportSettled()
  await flushPromises()
  const press = async (label: string) => {
    await screen
      .findAll('button')
      .find((button) => button.text().includes(label))
      ?.trigger('click')
    await flushPromises()
  }
  return { screen, press }
}
const created = () => vi.mocked(ApiService.createItem).mock.calls.map(([, resource, item]) => [resource, item])
const messages = () => toasts.map(({ text }) => text)

it('puts the new task of a work order under its only open work request', async () => {
  lists.workrequests = requests.slice(0, 1)
  const { press } = await addTask(order)
  await press('Save')
  expect(created()).toEqual([['tasks', expect.objectContaining({ taskId: 0, workRequestId: 5 })]])
})

it('has one of several open work requests chosen', async () => {
  lists.workrequests = requests
  const { screen, press } = await addTask(order)
  expect(messages()).toEqual(['There is more than one open Work Request.'])
  expect(screen.get('h2').text()).toBe('Select a Work Request to continue')
  // Nothing is chosen yet, so the heading has to stay. The second input then stands for the second
  // request, WR-6, whose id 6 ends up in the task.
  await press('Continue')
  expect(screen.find('h2').exists()).toBe(true)

  await screen.findAll('input')[1].setValue()
  await press('Continue')
  await press('Save')
  expect(created()).toEqual([['tasks', expect.objectContaining({ workRequestId: 6 })]])
})

it.each([
  ['its task', [{ taskId: 77 }], ['task-details', { contentId: 77 }]],
  ['the work request itself when it has none', [], ['work-request-details', { contentId: 7 }]],
])('has a work request created where none is open, and opens %s', async (_, tasks, card) => {
  const { screen, press } = await addTask(order)
  expect(messages()).toEqual(['There are no open Work Requests.'])
  expect(screen.get('h2').text()).toBe('You must create a new Work Request first.')

  // The record is there, even if what follows fails: it must not be created again.
  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce({ message: 'No connection' })
  // Both clicks are dispatched before the screen can be drawn anew, so this also checks that a
  // double click creates one request. The rejected read is the one for its tasks, since the open
  // requests were read in `addTask`.
  await Promise.all([press('Save'), press('Save')])
  expect(messages()).toContain('No connection')
  expect(navigate.replace).not.toHaveBeenCalled()

  // Trying again repeats only the search for a task: `createItem` still has its one call. With
  // task 77 in the list that task opens; with an empty list the request 7 does.
  lists.tasks = tasks
  await press('Try again')
  expect(created()).toEqual([['workrequests', expect.objectContaining(order)]])
  expect(navigate.replace).toHaveBeenCalledExactlyOnceWith(...card)
})

it('leaves the screen when no work request is to be created', async () => {
  const { press } = await addTask(order)
  await press('Cancel')
  expect(navigate.back).toHaveBeenCalledTimes(1)
})

// A related record that names its work request leaves nothing to look up, whether or not it has a
// work order, so the form shows at once and no list is read.
it.each([
  ['a work request', { workOrderId: 9, workRequestId: 6 }],
  ['a work request without a work order', { workOrderId: null, workRequestId: 6 }],
])('asks nothing for a task of %s', async (_, relatedItem) => {
  const { screen } = await addTask(relatedItem)
  expect(screen.text()).toContain('Save')
  expect(ApiService.fetchItemList).not.toHaveBeenCalled()
})
