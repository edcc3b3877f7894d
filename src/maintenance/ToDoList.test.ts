/*
 * Mounts the to do list of a work order and works it as a person would, through checkboxes,
 * panels, fields and buttons, then compares what is shown, emitted and sent to the service. The
 * listed items, the single stored item and the stored status of the order are mocked apart from
 * each other, so that each can differ from what the screen already holds. `open` sets up the list
 * and the status and then mounts, so a test that needs another `storedItem` or a failing call
 * arranges it before the action that uses it.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { toasts } from '../core/messages'
import { useEntities } from '../core/stores/entities'
import ToDoList from './ToDoList.vue'
import './components'

const text = { inputType: 'InputText', type: 'string', detailVisible: true }
/**
 * The description is read-only here and the name is not, yet for an existing item the tests expect
 * the opposite. What can be typed therefore does not follow from the schema alone.
 */
const schema = {
  name: 'todo-list-item',
  title: 'To Do Item',
  service: 'maintenance',
  resource: 'todoitems',
  entityId: 'toDoItemId',
  properties: {
    name: { ...text, title: 'Name' },
    description: { ...text, title: 'Description', readonly: true },
    completedDate: { ...text, title: 'Completed' },
  },
}
/**
 * An item without a completed date is open. `tickedElsewhere` is this same item after completion,
 * while `recalls` is another one that is completed from the start.
 */
const roadTest = { toDoItemId: 1, workOrderId: 7, name: 'Road test', description: 'Uphill', completedDate: null }
const tickedElsewhere = { ...roadTest, completedDate: '2026-03-06T08:00:00Z' }
const recalls = { ...roadTest, toDoItemId: 2, name: 'Check for recalls', completedDate: '2026-03-05T08:00:00Z' }

/** As somebody has changed it meanwhile. */
let storedItem: object
/** The order as it is stored. */
const store = (status: string) =>
  vi
    .spyOn(ApiService, 'fetchItem')
    .mockImplementation(async (_area, resource) =>
      answer(resource === 'todoitems' ? storedItem : { disposition: { status: { name: status } } }),
    )

async function open(items: object[] = [roadTest, recalls], status = 'Open') {
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer(items))
  store(status)
  // The person has just chosen the other status, and not saved it.
  const item = { workOrderId: 7, disposition: { status: { name: status === 'Open' ? 'Closed' : 'Open' } } }
  // The test that closes the order announces its update with these same numbers, 123 for the
  // entity and 7 for the record.
  const props = { view: { name: 'ToDoList' }, item, entityId: 123, referencedEntityId: 7 }
  // Only an element that is in the document can take the focus, which `type` relies on.
  const list = mount(ToDoList, { props, attachTo: document.body })
  await flushPromises()
  return list
}
const marks = (list: VueWrapper) => list.findAll('[role=checkbox]')
const checked = (list: VueWrapper) => marks(list).map((mark) => mark.attributes('aria-checked'))
const addButton = (list: VueWrapper) => list.find('[aria-label="Add To Do Item"]')
const panels = (list: VueWrapper) => list.findAll('[aria-expanded][role=button]')

async function press(list: VueWrapper, label: string) {
  await list
    .findAll('button')
    .find((button) => button.text() === label)
    ?.trigger('click')
  await flushPromises()
}

/** The record takes it when the field is left. */
async function type(list: VueWrapper, field: number, words: string) {
  // Fields are counted through the whole list in the order of the page. With only the first item
  // open, 0 is its name, 1 its description and 2 its date; a new item on top moves these on by
  // three.
  const input = list.findAll<HTMLInputElement>('input, textarea')[field]
  input.element.focus()
  await input.setValue(words)
}

/** Name, description and date, with whether each can be changed. */
const fields = (list: VueWrapper) =>
  list.findAll<HTMLInputElement>('input, textarea').map(({ element }) => [element.value, !element.readOnly])

async function changeDescription(list: VueWrapper) {
  await panels(list)[0].trigger('click')
  await flushPromises()
  await type(list, 1, 'Downhill')
  await press(list, 'Save')
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  // The name differs from the listed one, so a test can tell whether the listed or the stored item
  // was sent.
  storedItem = { ...roadTest, name: 'Long road test' }
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_area, _resource, _id, item) => answer(item))
  vi.spyOn(ApiService, 'putItemAction').mockResolvedValue(answer(tickedElsewhere))
})

it.each([
  ['Open', 'Begin by adding a to do list', true],
  ['Closed', 'No To Do List', false],
])('of a work order with the status %s says "%s" when it is empty', async (status, words, canAdd) => {
  const list = await open([], status)
  expect(list.text()).toContain(words)
  expect(addButton(list).exists()).toBe(canAdd)
  // True says that no item is left open, which holds for an empty list too.
  expect(list.emitted('todo-status')).toEqual([[true]])
})

it('takes no more items once the order is stored as closed', async () => {
  const list = await open()
  // This only changes what the next read of the order answers. The list learns of it through the
  // update below, which has to come after.
  store('Closed')
  const entity = { entityName: 'Vantrel.WorkOrder', service: '', resource: '', friendlyName: '', primaryKey: '' }
  useEntities().updateEntityActions({ action: 'update', itemId: 7, entity: { ...entity, entityId: 123 } })
  await flushPromises()
  expect(addButton(list).exists()).toBe(false)
  expect(marks(list)).toHaveLength(2)
})

it('ticks an item off once, and never back', async () => {
  const list = await open()
  expect(checked(list)).toEqual(['false', 'true'])
  // Neither these clicks nor the next one wait for an answer, so the first item is clicked twice
  // while its completion is under way, and once more when it is done. One call must come of it,
  // and none for the item that was completed already.
  for (const mark of marks(list)) void mark.trigger('click')
  await marks(list)[0].trigger('click')
  await flushPromises()
  await marks(list)[0].trigger('click')
  expect(checked(list)).toEqual(['true', 'true'])
  expect(vi.mocked(ApiService.putItemAction).mock.calls).toEqual([
    ['maintenance', 'todoitems', 1, 'completetodoitem', storedItem],
  ])
  // First false, as the road test is open, then true once it is ticked off.
  expect(list.emitted('todo-status')).toEqual([[false], [true]])
})

it('says why an item could not be completed, and leaves it open', async () => {
  vi.mocked(ApiService.putItemAction).mockRejectedValue(new Error('Offline'))
  const list = await open()
  await marks(list)[0].trigger('click')
  await flushPromises()
  expect([toasts[0].text, checked(list)[0]]).toEqual(['Offline', 'false'])
})

it('saves a changed description of an item that was ticked off meanwhile, and reads the list again', async () => {
  // The list still shows the item as open. The expected call carries the completed date of the
  // stored item with only the description replaced, so saving must not undo the tick.
  storedItem = tickedElsewhere
  const list = await open()
  await changeDescription(list)
  expect(vi.mocked(ApiService.updateItem).mock.calls).toEqual([
    ['maintenance', 'todoitems', 1, { ...tickedElsewhere, description: 'Downhill' }],
  ])
  expect(panels(list)[0].attributes('aria-expanded')).toBe('false')
  // Once for opening the list and once after saving.
  expect(ApiService.fetchItemList).toHaveBeenCalledTimes(2)
})

it('keeps a typed description when the item could not be saved, and when it is ticked off', async () => {
  vi.mocked(ApiService.updateItem).mockRejectedValue(new Error('Offline'))
  const list = await open()
  await changeDescription(list)
  expect(toasts[0].text).toBe('Offline')
  // The answer to ticking off carries the old description, "Uphill"; it must not replace the words
  // that were typed but not saved.
  await marks(list)[0].trigger('click')
  await flushPromises()
  expect(fields(list)[1]).toEqual(['Downhill', true])
  expect(panels(list)[0].attributes('aria-expanded')).toBe('true')
})

it('does not send an item that belongs to no work order', async () => {
  // The stored item still belongs to order 7, so the 0 of the listed item is what keeps it from
  // being sent.
  const list = await open([{ ...roadTest, workOrderId: 0 }])
  await changeDescription(list)
  expect(toasts[0].text).toMatch(/^An unexpected error has occurred\. {2}If/)
  expect(ApiService.updateItem).not.toHaveBeenCalled()
})

it('lets a name be typed only in a new item, which belongs to the work order and is open', async () => {
  // The new item comes with the year 1 as its completed date and without a work order. What is
  // sent must have null and 7 in their place, or the item would not be an open one of this order.
  const blank = { toDoItemId: 0, name: null, description: null, completedDate: '0001-01-01T00:00:00Z' }
  const editMetadata = [{ fieldName: 'Name', fieldType: { dataTypeId: 1 } }]
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ ...blank, editMetadata }))
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, _resource, item) => answer(item))
  const list = await open()
  await panels(list)[0].trigger('click')
  await flushPromises()
  expect(fields(list).map(([, isFree]) => isFree)).toEqual([false, true, false])

  await addButton(list).trigger('click')
  await flushPromises()
  // The new item stands first with only its name free; the last three are the fields of the road
  // test, which is still open below it.
  expect(fields(list).map(([, isFree]) => isFree)).toEqual([true, false, false, false, true, false])
  await type(list, 0, 'Clean the cab')
  await press(list, 'Save')
  expect(vi.mocked(ApiService.createItem).mock.lastCall?.[2]).toMatchObject({
    name: 'Clean the cab',
    workOrderId: 7,
    completedDate: null,
  })
  // The mocked list answers the same two items however often it is read, so the saved draft leaves
  // no mark of its own behind.
  expect(marks(list)).toHaveLength(2)
})
