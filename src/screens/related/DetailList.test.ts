/*
 * Mounts DetailList for work order 9 and checks which related records it shows, how it opens or
 * adds them, and what it leaves to its host. The schema, entity, templates and records all come
 * from stubbed reads, and navigation is stubbed so that its parameters can be inspected. The stubs
 * read records and templates at the time of each call, so a test can change what a later read
 * finds by assigning these variables. Permissions sit in a store that is made anew for each test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import type { DataRecord, Entity } from '../../core/types'
import DetailList from './DetailList.vue'

const entity: Entity = {
  entityId: 6,
  entityName: 'Vantrel.Task',
  service: 'maintenance',
  resource: 'tasks',
  friendlyName: 'Task',
  primaryKey: 'taskId',
}
/**
 * The formats make 1234.5 into "$1,234.50" and 2 into "2.0". The dotted name supplies the title
 * for groups by that path.
 */
const schema = {
  name: 'task',
  title: 'Task',
  entityId: 'taskId',
  service: 'maintenance',
  resource: 'tasks',
  properties: {
    name: { title: 'Name' },
    cost: { type: 'number', format: 'c2' },
    hours: { type: 'number', format: 'n1' },
    'workRequest.name': { title: 'Work Request' },
  },
}
const rows = [{ fields: [{ property: 'name' }, { text: 'Hours:', property: 'hours' }, { property: 'cost' }] }]
const relationship = {
  title: 'Tasks',
  model: 'task',
  foreignKey: 'workOrderId',
  defaults: { operation: {} },
  mobile: { list: { rows } },
}

/**
 * Assigned again in beforeEach and by single tests; a list that is already mounted sees the change
 * only when it reads again.
 */
let records: DataRecord[]
let templates: DataRecord[]

async function open(props: DataRecord = {}) {
  const item = { workOrderId: 9, editMetadata: [] }
  const list = mount(DetailList, { props: { item, relationship, parentKey: 9, ...props } })
  await flushPromises()
  return list
}
type List = Awaited<ReturnType<typeof open>>
const texts = (list: List) => list.findAll('.list-row').map((row) => row.text())
const add = (list: List) => list.find('[aria-label="Add Task"]')

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  // Names the card that opens by default, the schema's name followed by "-details". Without this
  // right the rows are neither links nor can new ones be added.
  useSecurity().setUserPermissions([{ name: 'task-details', permissionTypeId: 3 }])
  records = [{ taskId: 4, name: 'Brakes', cost: 1234.5, hours: 2, disposition: { dispositionName: 'Blocked' } }]
  templates = []
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async () => answer([entity]))
  // Templates and related records come through the same method, so the resource decides which are
  // returned.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    const data = resource === 'templates' ? templates : records
    // One record is announced as 71, which makes the list look cut short. The check of the length
    // keeps an empty list at 0 instead of 70.
    return { data, status: 200, headers: { 'vantrel-total-count': String(data.length && data.length + 70) } }
  })
})

it('shows the related records and opens one as it is, not as it is shown', async () => {
  const list = await open()
  // The texts of the cells follow each other without spaces. "Blocked" comes from the disposition,
  // which the row definition doesn't mention.
  expect(texts(list)).toEqual(['Brakes2.0$1,234.50Blocked'])
  expect(list.get('[data-name="Hours:"]').text()).toBe('2.0')
  expect(list.find('.state-red').exists()).toBe(true)
  // The total is the one from the header, not the number of rows read.
  expect(list.emitted('total')).toEqual([[71]])
  expect(list.text()).toContain('These are the first 1 of 71.')

  await list.get('.list-row a').trigger('click')
  // The cost must arrive as 1234.5, not as its formatted text, and the parent without its
  // editMetadata.
  const opened = { contentId: 4, dataItem: records[0], relatedItem: { workOrderId: 9 } }
  expect(navigate.to).toHaveBeenCalledWith('task-details', expect.objectContaining(opened))
})

/**
 * A button that isn't found is passed over silently, so a wrong name shows up only in the
 * expectations that follow.
 */
const press = (list: List, name: string) =>
  list
    .findAll('button')
    .find((button) => button.text() === name)
    ?.trigger('click')

it('shows the rest of a long list on request', async () => {
  const list = await open()
  await press(list, 'Show All')
  await flushPromises()
  // Each read returns a single record, so 71 rows can only come from reads that are repeated and
  // appended until the announced total is reached.
  expect(texts(list)).toHaveLength(71)
  expect(list.text()).not.toContain('These are the first')
})

it('puts groups under what their records have in common', async () => {
  // The key of a group is the path without its dot: "workRequest.name" becomes "workRequestname".
  // A null key still gets a heading, with "none" in place of a value.
  records = [
    { key: { workRequestname: 'WR-1' }, items: [{ name: 'Brakes' }, { name: 'Tires' }] },
    { key: { workRequestname: null }, items: [{ name: 'Oil' }] },
  ]
  const defaults = { operation: { groupBy: [{ field: 'workRequest.name' }] } }
  const list = await open({ relationship: { ...relationship, defaults } })
  expect(list.findAll('h3').map((title) => title.text())).toEqual(['Work Request: WR-1', 'Work Request: none'])
  expect(texts(list)).toHaveLength(3)
})

it('shows what has become of the records elsewhere', async () => {
  const list = await open()
  // From here on a new read would empty the list. The row that remains below proves that neither a
  // mere fetch nor a change to entity 7 caused one.
  records = []
  const { updateEntityActions } = useEntities()
  updateEntityActions({ action: 'fetch', itemId: 4, entity })
  updateEntityActions({ action: 'update', itemId: 4, entity: { ...entity, entityId: 7 } })
  await flushPromises()
  expect(texts(list)).toHaveLength(1)

  // This action is for entity 6, the one listed, and does remove the row.
  updateEntityActions({ action: 'delete', itemId: 4, entity })
  await flushPromises()
  expect(list.text()).toContain('No items to display.')
})

// Any of the three reads may fail first. The rejection holds for one call, so pressing "Try again"
// meets the working stubs of beforeEach.
it.each(['fetchSchema', 'fetchEntity', 'fetchItemList'] as const)(
  'can be tried again after %s failed',
  async (read) => {
    vi.mocked(ApiService[read]).mockRejectedValueOnce(new Error('Offline'))
    const list = await open()
    expect(list.find('[aria-label=Loading]').exists()).toBe(false)
    await press(list, 'Try again')
    await flushPromises()
    expect(texts(list)).toHaveLength(1)
  },
)

// The columns are the title, what is added to the entity, the number of templates, and the
// templateId expected on the card.
it.each([
  ['without templates', {}, 0, null],
  ['with one template', { isTemplated: true }, 1, 8],
])('adds a record of a kind %s to its parent', async (_, more, count, templateId) => {
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...entity, ...more }]))
  templates = [{ templateId: 8 }].slice(0, count)
  // Here the header gives the true number, so a single template is announced as 1 and not as 71.
  vi.mocked(ApiService.fetchItemList).mockImplementation(async (_area, resource) => {
    const data = resource === 'templates' ? templates : records
    return { data, status: 200, headers: { 'vantrel-total-count': String(data.length) } }
  })
  // Without parentKeyName the card would be told no relationshipEntityId, and the new record would
  // not be tied to its parent.
  const list = await open({ parentKeyName: 'workOrderId' })
  await add(list).trigger('click')
  await flushPromises()
  const parent = { relatedItem: { workOrderId: 9 }, relationshipEntityIdName: 'workOrderId', relationshipEntityId: 9 }
  const parameters = expect.objectContaining({ ...parent, contentId: null, templateId, readonly: false })
  expect(navigate.to).toHaveBeenCalledWith('task-details', parameters)
})

it('leaves it to its host to add and change records', async () => {
  useSecurity().setUserPermissions([])
  const list = await open({ customAdd: true })
  await add(list).trigger('click')
  await list.get('.list-row button').trigger('click')
  // Both go through the same event: adding sends nothing along, changing sends the record and its
  // key. No permission is needed for either, as the list opens no card itself.
  expect(list.emitted('custom-add')).toEqual([[], [records[0], 4]])
  expect(navigate.to).not.toHaveBeenCalled()
})

it('offers only what the definition and the rights allow', async () => {
  const locked = await open({ canUpdate: false, canAdd: false })
  // A definition that forbids adding leaves the button visible but disabled, whereas showAdd
  // removes it.
  expect([locked.find('a').exists(), add(locked).attributes()]).toEqual([false, expect.toSatisfy(isDisabled)])
  expect(add(await open({ showAdd: false })).exists()).toBe(false)

  useSecurity().setUserPermissions([])
  const list = await open()
  // Missing rights take away the ways to change something, not the rows themselves.
  expect(texts(list)).toHaveLength(1)
  expect([list.find('a').exists(), add(list).exists()]).toEqual([false, false])
})
/**
 * The presence of the attribute counts, whatever its value. Declared after the tests that use it,
 * which works because they run once the module has been evaluated.
 */
const isDisabled = (attributes: object) => 'disabled' in attributes
