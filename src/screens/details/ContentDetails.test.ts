/*
 * Mounts the details screen in a DOM with a spied ApiService and checks which requests it sends,
 * what its toasts say and where it navigates. Before each test the stores, the toasts and the
 * spies are set anew; a test then replaces the answers it cares about, calls open and works the
 * screen through the field and press that open returns. Toasts and questions are module-level
 * lists shared with the code under test, so their contents are read straight from them. Several
 * tests hold a promise back by keeping its resolve function, which lets them act in the middle of
 * a read or a save. The specification views, blocks and commands that take part in saving are
 * small components registered by name inside the tests.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import {
  type Component,
  defineComponent,
  type FunctionalComponent,
  h,
  inject,
  onMounted,
  type Plugin,
  toRaw,
} from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { NoAnswer } from '../../core/api/NoAnswer'
import { cardHostKey, detailsScreenKey, formHostKey } from '../../core/contexts'
import { answerQuestion, questions, toasts, messages } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { registerNewItemLogic } from '../../core/newItemLogic'
import { registerComponents, registerFirstRead } from '../../core/registry'
import type { Schema } from '../../core/schema'
import { useAuth } from '../../core/stores/auth'
import { useDevice } from '../../core/stores/device'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import type { CardParameters, DataRecord, Entity } from '../../core/types'
import type { ViewDefinition } from '../../core/views'
import { loadBarcodeRenderer } from '../../widgets/barcode/drawBarcode'
import ContentDetails from './ContentDetails.vue'

/**
 * friendlyName and displayValue together make the name of a record in messages: with description
 * 'Replace the brake pads' a failed save speaks of 'Task: Replace the brake pads'.
 */
const taskEntity: Entity = {
  entityId: 4,
  entityName: 'Vantrel.Task',
  service: 'maintenance',
  resource: 'tasks',
  friendlyName: 'Task',
  primaryKey: 'taskId',
  displayValue: '["description"]',
}
/**
 * Describes description and notes but not siteId or dueDate, which a stored record also has. A
 * save must send those along all the same.
 */
const schema: Schema = {
  name: 'task',
  entityId: 'taskId',
  service: 'maintenance',
  resource: 'tasks',
  properties: {
    description: { title: 'Description', inputType: 'InputText' },
    notes: { title: 'Notes', inputType: 'InputText' },
  },
}
/**
 * The reads of a stored record and its update are expected to pass this on as their last argument;
 * the read of a blank gets no such argument.
 */
const operation = { expands: [{ name: 'Site' }] }
const view: ViewDefinition = {
  name: 'ContentDetails',
  schema: 'task',
  data: { service: 'maintenance', resource: 'tasks', operation },
}

/**
 * Paired with number below to show that the data type decides how a custom value is sent: '007'
 * stays text, while '120' becomes 120 in the record.
 */
const text = { fieldTypeId: 1, dataTypeId: 1, dataType: dataType('System.String', 'Plain Text') }
const number = { fieldTypeId: 2, dataTypeId: 2, dataType: dataType('System.Double', 'Numeric') }
/**
 * A function declaration, so the constants above can call it before its own line is reached. A
 * const arrow function would throw there.
 */
function dataType(dataTypeName: string, typeDescription: string) {
  return { dataTypeId: 1, dataTypeName, typeDescription }
}
/**
 * One id serves both as the id of the value and as the id of the field, which is why the two are
 * equal in the expected lists.
 */
const customValue = (id: number, customFieldName: string, fieldType: typeof text, value: string | Date | null) => ({
  entityCustomFieldValueId: id,
  customFieldId: id,
  customField: { customFieldName, fieldTypeId: fieldType.fieldTypeId, fieldType },
  value,
})

/**
 * A function rather than a constant, so that each answer is a fresh object and what a screen
 * writes into one can't leak into the next read. The custom field called 'notes' has the name of a
 * field of the record itself; it must neither be sent nor replace 'Front axle'.
 */
const stored = (): DataRecord => ({
  taskId: 12,
  description: 'Replace the brake pads',
  notes: 'Front axle',
  siteId: 3,
  dueDate: new Date('2026-05-01T12:00:00Z'),
  templateId: null,
  site: { siteId: 3, name: 'North' },
  editMetadata: [],
  customFieldContent: [
    customValue(1, 'Torque Nm', number, '120'),
    customValue(2, 'Bay', text, '007'),
    customValue(4, 'Next Check', text, new Date('2026-06-01T12:00:00Z')),
    customValue(3, 'notes', text, 'not the notes of the task'),
  ],
})
/**
 * A taskId of 0 stands for a record that isn't stored yet. The null fields matter to the 'wasnull'
 * rules, which compare with what stood there at the start.
 */
const blank = (): DataRecord => ({ taskId: 0, description: null, notes: null, workOrderId: null, editMetadata: [] })

beforeEach(() => {
  // Has to come before the first use of a store: useDevice below would otherwise find no active
  // Pinia, or the one of the test before.
  setActivePinia(createPinia())
  localStorage.clear()
  // Emptied in place, because the code under test holds the same array.
  toasts.length = 0
  // The width decides what follows a creation: here the address is replaced by that of the new
  // record, while the tests that set this to false stay on the screen and go on with it.
  useDevice().isMobile = true
  // Must run before the spies are set. Spying on a method that is already spied on gives back the
  // old spy, and its calls would count in the next test.
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(navigate, 'back').mockReturnValue()
  vi.spyOn(navigate, 'replace').mockReturnValue()
  // A clone per call, since the schema is a shared constant and a change made by one screen would
  // otherwise show in the next.
  vi.spyOn(ApiService, 'fetchSchema').mockImplementation(async () => answer(structuredClone(schema)))
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async () => answer([taskEntity]))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer(stored()))
  // Answers with the id that was asked for, so a record opened as 77 also carries 77.
  vi.spyOn(ApiService, 'fetchEditItem').mockImplementation(async (_, __, taskId) => answer({ ...stored(), taskId }))
  vi.spyOn(ApiService, 'fetchNewItem').mockImplementation(async () => answer(blank()))
  vi.spyOn(ApiService, 'fetchEntityTemplate').mockImplementation(async () => answer({ ...blank(), templateId: 5 }))
  // Whatever key is sent, the answer has 77. Where a test finds 77 later on, it came from this
  // creation and not from the form.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, item) => answer({ ...item, taskId: 77 }))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, ___, item) => answer({ ...item }))
  vi.spyOn(ApiService, 'post').mockImplementation(async () => answer(stored().customFieldContent))
})

/**
 * Returns once the promises that are ready have settled, so a test that holds an answer back gets
 * the screen in its waiting state. The second argument overrides parts of the view. Attaching to
 * the body is needed for focus: an element outside the document can't become
 * document.activeElement.
 */
async function open(
  parameters: CardParameters = {},
  more: Partial<ViewDefinition> = {},
  { plugins = [], stubs = {} }: { plugins?: Plugin[]; stubs?: Record<string, Component> } = {},
) {
  const provide = { [cardHostKey]: { cardName: 'task-details' } }
  const props = { view: { ...view, ...more }, parameters }
  const screen = mount(ContentDetails, { props, global: { provide, plugins, stubs }, attachTo: document.body })
  await flushPromises()
  // Finds an input through its label, by the beginning of the label's text. The search runs on
  // each call, so it finds the present element after the screen has drawn a new one. Without a
  // matching label the selector asks for the id 'undefined' and the result answers exists() with
  // false.
  const field = (title: string) => {
    const id = screen
      .findAll('label')
      .find((label) => label.text().startsWith(title))
      ?.attributes('for')
    // The attribute form takes ids that would need escaping after a hash sign.
    return screen.find<HTMLInputElement>(`[id="${id}"]`)
  }
  // Clicks the first button whose text contains the label. If there is none, nothing happens and
  // nothing fails, so a test has to check the effect of the press. It doesn't wait for a save that
  // is held up elsewhere; the flush only lets ready promises run.
  const press = async (label: string) => {
    await screen
      .findAll('button')
      .find((button) => button.text().includes(label))
      ?.trigger('click')
    await flushPromises()
  }
  return { screen, field, press }
}
const said = () => toasts.map((toast) => toast.text)

it('asks for what its own form needs while the record is still on its way', async () => {
  const read = vi.fn(async () => {})
  registerComponents({ TaskForm: async () => ({ default: {} }) })
  registerFirstRead('TaskForm', read)
  // A promise that never settles: if the first read of the form waited for the record, it would
  // not be called at all.
  vi.mocked(ApiService.fetchEditItem).mockReturnValue(new Promise(() => {}))
  await open({ contentId: 12 }, { specificationsView: 'TaskForm' })
  expect(read).toHaveBeenCalledExactlyOnceWith(12)
})

it.each<[string, CardParameters, Partial<ViewDefinition>, string[], keyof typeof ApiService, unknown[]]>([
  ['an id', { contentId: 12 }, {}, ['Update'], 'fetchEditItem', [12, operation]],
  [
    'an id and a row without it',
    { contentId: 12, dataItem: { id: 1 } },
    {},
    ['Update'],
    'fetchEditItem',
    [12, operation],
  ],
  ['a stored row', { dataItem: { taskId: 12 } }, {}, ['Update'], 'fetchEditItem', [12, operation]],
  ['an id without the right to update', { contentId: 12 }, {}, ['Create'], 'fetchItem', [12, operation]],
  [
    'an id in a view for plain reads',
    { contentId: 12 },
    { useGetUrlOnly: true },
    ['Update'],
    'fetchItem',
    [12, operation],
  ],
  ['an id in an editable view', { contentId: 12 }, { readonly: false }, [], 'fetchEditItem', [12, operation]],
  ['nothing', { contentId: null }, {}, ['Create'], 'fetchNewItem', []],
  ['preset fields', { dataItem: { notes: 'x' } }, {}, ['Create', 'Update'], 'fetchNewItem', []],
  ['a template', { templateId: 5 }, {}, ['Create'], 'fetchEntityTemplate', [5]],
])('reads the record for %s', async (_, parameters, more, rights, method, rest) => {
  // Turns 'Update' into the permission 'Tasks-Update'. It has to be set before the screen is
  // opened, because the choice of the read depends on it.
  useSecurity().setUserPermissions(rights.map((right) => ({ name: `Tasks-${right}`, permissionTypeId: 1 })))
  // Other tests create records without any rights, on an entity that has no createPermissionName.
  // Setting one makes the rights count here.
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...taskEntity, createPermissionName: 'x' }]))
  const { screen } = await open(parameters, more)

  // The row 'an id' expects fetchEditItem('maintenance', 'tasks', 12, operation), and the same id
  // without the right to update expects fetchItem with the same arguments. For a blank the rest is
  // empty, so a third argument would fail the test.
  expect(ApiService[method]).toHaveBeenCalledExactlyOnceWith('maintenance', 'tasks', ...rest)
  expect(screen.text()).toContain('Description')
  expect(said()).toEqual([])
})

it.each<[string, CardParameters, Partial<ViewDefinition>, string, boolean]>([
  ['a blank', {}, {}, 'Cannot create Task', true],
  ['preset fields', { dataItem: {} }, {}, 'Cannot create Task', false],
  [
    'preset fields in an editable view',
    { dataItem: {} },
    { readonly: false },
    'Unauthorized: Cannot fetch Task',
    false,
  ],
  ['a template', { templateId: 5 }, {}, 'Unauthorized: Cannot create Task.', true],
])('says so when the person may not create %s', async (_, parameters, more, message, goesBack) => {
  // No permissions are set in this test, and the new Pinia starts without those of an earlier one.
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...taskEntity, createPermissionName: 'x' }]))
  await open(parameters, more)
  expect(said()).toEqual([message])
  // With preset fields the screen stays where it is, whereas a blank or a template leads back.
  expect(navigate.back).toHaveBeenCalledTimes(goesBack ? 1 : 0)
  expect(ApiService.fetchNewItem).not.toHaveBeenCalled()
})

it('reads a record once, while what describes it is on its way', async () => {
  let describe = () => {}
  // Keeps the schema back until describe is called. The record must be asked for before that, and
  // the arrival of the schema must not cause a second read.
  vi.mocked(ApiService.fetchSchema).mockReturnValue(
    new Promise((resolve) => (describe = () => resolve(answer(structuredClone(schema))))),
  )
  const { screen } = await open({ contentId: 12 })
  expect(ApiService.fetchEditItem).toHaveBeenCalledOnce()
  expect(screen.text()).not.toContain('Description')

  describe()
  await flushPromises()
  expect(screen.text()).toContain('Description')
  expect(ApiService.fetchEditItem).toHaveBeenCalledOnce()
})

it('changes nothing when a record is opened and saved as it is', async () => {
  const { press, field } = await open({ contentId: 12 })
  expect(field('Notes').element.value).toBe('Front axle')
  expect(field('Torque Nm').element.value).toBe('120')
  await press('Save')

  // Picks the fields that belong in the request. The nested site, editMetadata and
  // customFieldContent of the stored record are left out of it.
  const { taskId, description, notes, siteId, dueDate, templateId } = stored()
  // Custom values travel in the record under their names with underscores for spaces, converted by
  // type: 'Torque Nm' with '120' becomes Torque_Nm: 120, and the date of 'Next Check' becomes an
  // ISO string. For the custom field 'notes' the record's own 'Front axle' is sent instead of 'not
  // the notes of the task'.
  expect(ApiService.updateItem).toHaveBeenCalledExactlyOnceWith(
    'maintenance',
    'tasks',
    12,
    {
      taskId,
      description,
      notes,
      siteId,
      dueDate,
      templateId,
      Torque_Nm: 120,
      Bay: '007',
      Next_Check: '2026-06-01T12:00:00.000Z',
    },
    operation,
  )
  // The same values go out a second time as a list of their own, where they stay text: '120' and
  // not 120. It has three entries for four custom fields, since the one called 'notes' is left out
  // here too.
  expect(ApiService.post).toHaveBeenCalledExactlyOnceWith(
    '/entities/entitycustomfieldvalues/updatelist?templateId=null&referencedEntityId=12',
    [
      { entityCustomFieldValueId: 1, customFieldId: 1, referencedEntityId: 12, value: '120' },
      { entityCustomFieldValueId: 2, customFieldId: 2, referencedEntityId: 12, value: '007' },
      { entityCustomFieldValueId: 4, customFieldId: 4, referencedEntityId: 12, value: '2026-06-01T12:00:00.000Z' },
    ],
  )
  expect(said()).toEqual(['Saved successfully'])
})

it('creates a record once, however often Save is pressed, and opens it under its own address', async () => {
  vi.spyOn(navigate, 'to').mockResolvedValue()
  // Matches because description is null in the blank and 'Wash' when saved, so the save also leads
  // to the named card.
  const rules = [{ operator: 'wasnull', field: 'description', card: 'work-order-details' }]
  const { press, field } = await open({}, { events: { onSave: { rules } } })
  // Save is pressed while the field is still being written in.
  field('Description').element.focus()
  await field('Description').setValue('Wash')
  // Both clicks are sent before either flush, so the second one arrives while the first save is
  // still running.
  await Promise.all([press('Save'), press('Save')])

  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  expect(navigate.replace).toHaveBeenCalledExactlyOnceWith('task-details', { contentId: 77 })
  expect(navigate.to).toHaveBeenCalledExactlyOnceWith('work-order-details', expect.objectContaining({ contentId: 77 }))
})

it('updates the record that it has created when only the custom fields failed', async () => {
  vi.mocked(ApiService.fetchNewItem).mockResolvedValue(answer({ ...blank(), templateId: null, customFieldContent: [] }))
  // Fails once only; the second save gets the usual answer. By then the record exists under 77,
  // and a second creation would store it twice.
  vi.mocked(ApiService.post).mockRejectedValueOnce({ status: 500, data: { friendlyMessage: 'No custom fields today' } })
  const { press, screen } = await open()
  await press('Save')
  expect(toasts).toMatchObject([
    { text: expect.stringContaining('is saved, but'), reasons: ['No custom fields today'] },
  ])
  // Whoever reloads the page must not find a blank form.
  expect(screen.emitted('view-updated')).toEqual([[{ contentId: 77 }]])

  await press('Save')
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  // Index 2 of the arguments is the key, after service and resource.
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.[2]).toBe(77)
  // One call after two saves: the save whose custom fields failed must not have led away from the
  // form.
  expect(navigate.replace).toHaveBeenCalledExactlyOnceWith('task-details', { contentId: 77 })
})

it('keeps the key of a record whose update is answered without it', async () => {
  // An update may be answered without a record. The screen then has to keep its own, or the second
  // save would lack the key and create a copy.
  vi.mocked(ApiService.updateItem).mockResolvedValue(answer(null))
  const { press, field } = await open({ contentId: 12 })
  await press('Save')
  expect(field('Notes').element.value).toBe('Front axle')
  await press('Save')
  expect(vi.mocked(ApiService.updateItem).mock.calls.map(([, , key]) => key)).toEqual([12, 12])
  expect(ApiService.createItem).not.toHaveBeenCalled()
})

it('goes on with a created record in a desktop browser, where Delete and reading again mean that record', async () => {
  useDevice().isMobile = false
  vi.spyOn(ApiService, 'deleteItem').mockResolvedValue(answer(null))
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(answer({ ...stored(), taskId: 77 }))
  const { screen, press } = await open({}, { canRemove: true })
  // There is nothing to delete yet. The button has to appear after the save, since it is pressed
  // further down.
  expect(screen.text()).not.toContain('Delete')
  await press('Save')
  expect(screen.emitted('view-updated')).toEqual([[{ contentId: 77 }]])

  // Announces a change of record 77. The screen was opened without an id, so it reads again only
  // if it has taken over the key from the creation.
  useEntities().updateEntityActions({ action: 'update', entity: taskEntity, itemId: 77, source: 'another screen' })
  await flushPromises()
  // Exactly one read in the whole test: the creation itself has not caused another.
  expect(ApiService.fetchEditItem).toHaveBeenCalledExactlyOnceWith('maintenance', 'tasks', 77, operation)

  await press('Delete')
  // Delete asks first; the request goes out after this answer.
  answerQuestion(true)
  await flushPromises()
  expect(ApiService.deleteItem).toHaveBeenCalledExactlyOnceWith('maintenance', 'tasks', 77)
  expect(navigate.back).toHaveBeenCalledTimes(1)
})

it('takes over what another screen has saved, and keeps what is being typed', async () => {
  const { field, press } = await open({ contentId: 12 })
  const { element } = field('Description')
  element.focus()
  // Set by hand with a lone input event, because setValue would also send change and so end the
  // typing that this test is about.
  element.value = 'Replace the brake discs'
  await field('Description').trigger('input')
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(
    answer({ ...stored(), description: 'Brakes', notes: 'Rear axle' }),
  )
  useEntities().updateEntityActions({ action: 'update', entity: taskEntity, itemId: 12, source: 'another screen' })
  await flushPromises()

  expect(field('Notes').element.value).toBe('Rear axle')
  expect(field('Description').element.value).toBe('Replace the brake discs')
  await press('Save')
  // The screen showed 'Replace the brake discs' throughout, so the message has to name the
  // colleague's words, which the person has not seen.
  expect(said().at(-1)).toContain('Description (now “Brakes”)')
})

// Enter keeps the typed code, which then differs from the colleague's C-300 and is reported on
// saving. Escape gives the typed code up, so C-300 is taken and the save goes through, also when
// the field was empty before. The third column serves only the title.
it.each([
  ['Enter', 'A-100', 'tells of', 'Tag (now “C-300”)'],
  ['Escape', 'A-100', 'takes', 'Saved successfully'],
  ['Escape', null, 'takes', 'Saved successfully'],
])('%s after a code typed over %s %s what a colleague has written there meanwhile', async (key, code, _, outcome) => {
  await loadBarcodeRenderer()
  const barcode = { fieldTypeId: 3, dataTypeId: 3, dataType: dataType('IBarcode', 'Code 128 Barcode') }
  // Sets what the following reads answer, so calling it again plays the part of a colleague who
  // has saved.
  const tagged = (tag: string | null) =>
    vi
      .mocked(ApiService.fetchEditItem)
      .mockResolvedValue(answer({ ...stored(), customFieldContent: [customValue(5, 'Tag', barcode, tag)] }))
  tagged(code)
  const { field, press } = await open({ contentId: 12 })
  // The flush in open isn't enough for this field, so it is waited for.
  await vi.waitFor(() => expect(field('Tag').exists()).toBe(true))
  // The input is looked up again after the click, since the click may have put another element in
  // its place.
  await field('Tag').trigger('click')
  field('Tag').element.focus()
  await field('Tag').setValue('B-2')

  tagged('C-300')
  useEntities().updateEntityActions({ action: 'update', entity: taskEntity, itemId: 12, source: 'another screen' })
  await flushPromises()
  // The new record has arrived, but the input must keep both the focus and the half-typed code.
  expect(document.activeElement).toBe(field('Tag').element)
  expect(field('Tag').element.value).toBe('B-2')
  await field('Tag').setValue('B-200')
  await field('Tag').trigger('keydown', { key })
  await field('Tag').trigger('keyup', { key })
  await press('Save')
  expect(said().at(-1)).toContain(outcome)
})

it('never undoes what a colleague has saved meanwhile, and asks before it takes the place of their words', async () => {
  const { field, press } = await open({ contentId: 12 })
  // Writes and leaves the field, so the text counts as finished and not as still being typed.
  const write = async (words: string) => {
    await field('Description').setValue(words)
    await field('Description').trigger('focusout')
  }
  const sent = () => vi.mocked(ApiService.updateItem).mock.calls.map(([, , , record]) => record)
  vi.mocked(ApiService.updateItem).mockClear()
  // Queued after open, so these answer the reads that a save makes before it sends anything: the
  // first has no connection, the later ones bring notes that a colleague has changed.
  vi.mocked(ApiService.fetchEditItem)
    .mockRejectedValueOnce(new NoAnswer('Offline'))
    .mockResolvedValue(answer({ ...stored(), notes: 'Rear axle' }))
  await write('Replace the brake discs')
  await press('Save')
  // Without a connection, nothing is said of what others may have changed.
  expect([said(), sent()]).toEqual([['Offline'], []])
  await press('Save')
  // Two changes to different fields are merged: the description typed here and the notes of the
  // colleague, with no question asked.
  expect(sent()).toMatchObject([{ description: 'Replace the brake discs', notes: 'Rear axle' }])

  // Now both have changed the same field. The first press only reports the other text, and the
  // list of sent records stays at one; the second press counts as consent and sends 'Brakes'.
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(answer({ ...stored(), description: 'Discs, not pads' }))
  await write('Brakes')
  await press('Save')
  expect(said().at(-1)).toContain('Description (now “Discs, not pads”)')
  expect(sent()).toHaveLength(1)
  await press('Save')
  expect(sent()[1]).toMatchObject({ description: 'Brakes' })
})

it('stores what stood there when Save was pressed, and keeps what is typed while that waits', async () => {
  // Collects the resolve functions in the order in which the waits begin: index 0 is the photo,
  // which starts with the screen, and index 1 is the read that the save makes.
  const steps: (() => void)[] = []
  const wait = () => new Promise<void>((resolve) => steps.push(resolve))
  const Photo = defineComponent({
    props: { item: { type: Object, required: true } },
    setup(props) {
      const { item } = toRaw(props)
      // Handed over during setup, so the wait is already pending when Save is pressed. Once it
      // ends it writes photoId into the item, and the save has to send that 9 although it came
      // after the press.
      inject(formHostKey)?.waitFor(wait().then(() => Object.assign(item, { photoId: 9 })))
      return () => null
    },
  })
  registerComponents({ Photo: async () => ({ default: Photo }) })
  const { field, press } = await open({ contentId: 12 }, { views: [{ name: 'Photo', position: 'top' }] })
  // Set after opening, so it meets the read made by the save and not the first one.
  vi.mocked(ApiService.fetchEditItem).mockImplementationOnce(async () => {
    await wait()
    return answer({ ...stored(), notes: 'Rear axle' })
  })
  await field('Description').setValue('Replace the brake discs')
  await press('Save')
  // The first digit of 150.
  await field('Torque Nm').setValue('1')
  field('Bay').element.value = '008'
  await field('Bay').trigger('input')
  // The Tab key: the browser tells of the text before it moves the focus.
  await field('Bay').trigger('change')
  steps[0]()
  // The read starts only after the photo is done; until then there is no second step to resolve.
  await vi.waitFor(() => expect(steps).toHaveLength(2))
  await field('Torque Nm').setValue('15')
  steps[1]()
  await vi.waitFor(() => expect(said()).toEqual(['Saved successfully']))

  // Torque_Nm and Bay are as they stood at the press, not '15' and '008' as typed since. The notes
  // come from the read and the photoId from the block, both of which the save was waiting for.
  const sent = { description: 'Replace the brake discs', notes: 'Rear axle', photoId: 9, Torque_Nm: 120, Bay: '007' }
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.[3]).toMatchObject(sent)
  // What was typed during the save must survive its answer, in which the field is still 120.
  expect(field('Torque Nm').element.value).toBe('15')
})

it('stores a record that can not be read anew, once the person has heard of that', async () => {
  const { press } = await open({ contentId: 12 })
  // Each later read fails, also the one of the second press. That press therefore stores the
  // record without having read it anew.
  vi.mocked(ApiService.fetchEditItem).mockRejectedValue({ status: 500 })
  await press('Save')
  expect(ApiService.updateItem).not.toHaveBeenCalled()
  await press('Save')
  // The message of the first press is gone by now, so this list holds only the result of the
  // second.
  expect(said()).toEqual(['Saved successfully'])
})

it('lets a block have the record read again, and lead to another block', async () => {
  // Its button text contains the notes, so a test can see in the label whether the block was given
  // the record that was read again.
  const MeterList: FunctionalComponent<DataRecord, { refresh: () => void }> = (props, { emit }) => {
    const screen = inject(detailsScreenKey)
    return h('div', [
      h('button', { onClick: () => emit('refresh') }, `Refresh ${props.referencedEntityId}: ${props.item.notes}`),
      h('button', { onClick: () => screen?.showBlock('Meters') }, 'Go to meters'),
    ])
  }
  MeterList.props = ['item', 'referencedEntityId', 'entityId', 'view']
  registerComponents({ MeterList: async () => ({ default: MeterList }) })
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView').mockReturnValue()
  // Both blocks use the same component, registered as MeterList and named meter-list in the view.
  const views = ['Summary', 'Meters'].map((title) => ({ name: 'meter-list', title, lazyLoad: false }))
  const { screen, press } = await open({ contentId: 12 }, { views })
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(answer({ ...stored(), notes: 'Rear axle' }))
  await press('Refresh 12: Front axle')
  expect(screen.text()).toContain('Refresh 12: Rear axle')

  await press('Go to meters')
  // Each block has the button, and press takes the first one, in Summary. The element scrolled to
  // must be the other block, which is the last.
  expect(scroll.mock.contexts).toEqual([screen.findAll('section.block').at(-1)?.element])
})

it('says that a record could not be opened, and opens it on the next try', async () => {
  vi.mocked(ApiService.fetchEditItem).mockRejectedValueOnce({ message: 'No connection' })
  const { screen, press } = await open({ contentId: 12 })
  expect(said()).toEqual(['No connection'])
  expect(screen.text()).not.toContain('Save')

  await press('Try again')
  expect(screen.text()).toContain('Description')
})

it('fills a blank from its parent, and never writes the parent over a stored record', async () => {
  const relatedItem = { taskId: 1, workOrderId: 9, description: 'The whole order', notes: 'Of the order' }
  const parent = { relatedItem, relationshipEntityId: 9, relationshipEntityIdName: 'workOrderId' }
  const added = await open(parent)
  await added.press('Save')
  // Everything but the key is taken from the parent: its taskId is 1, and the new record must
  // still be sent with 0.
  expect(vi.mocked(ApiService.createItem).mock.lastCall?.[2]).toMatchObject({ ...relatedItem, taskId: 0 })

  // The parent is a task itself.
  const child = await open({ relatedItem, relationshipEntityId: 1, relationshipEntityIdName: 'taskId' })
  await child.press('Save')
  expect(vi.mocked(ApiService.createItem).mock.lastCall?.[2]).toMatchObject({ taskId: 0 })
  expect(ApiService.updateItem).not.toHaveBeenCalled()

  // A stored record that belongs to the same parent: its own description and notes have to win
  // over those of the order.
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(answer({ ...stored(), workOrderId: 9 }))
  const opened = await open({ ...parent, contentId: 12 })
  await opened.press('Save')
  const { description, notes } = stored()
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.[3]).toMatchObject({ taskId: 12, description, notes })
})

it('starts a related record with what was settled first, and leaves the rest to the person', async () => {
  // The first attempt fails, which must keep the blank from being read; 'Try again' then runs the
  // logic a second time.
  const logic = vi.fn().mockRejectedValueOnce({ message: 'No connection' })
  // Settles two fields that the parent fills as well. The settled values win: workOrderId 8 over
  // 9, and 'Settled' over 'Of the order'.
  logic.mockResolvedValue([{ action: 'addToItem', item: { notes: 'Settled', workOrderId: 8 } }])
  registerNewItemLogic('related-task', logic)
  useDevice().isMobile = false
  const relatedItem = { workOrderId: 9, notes: 'Of the order' }
  const { press, field } = await open({ relatedItem }, { schema: 'related-task' })
  expect(said()).toEqual(['No connection'])
  expect(ApiService.fetchNewItem).not.toHaveBeenCalled()

  await press('Try again')
  expect(field('Notes').element.value).toBe('Settled')
  field('Notes').element.focus()
  await field('Notes').setValue('Changed since')
  await press('Save')
  // The settled notes are a starting value. What the person writes afterwards is sent and stays on
  // the screen.
  expect(vi.mocked(ApiService.createItem).mock.lastCall?.[2]).toMatchObject({ workOrderId: 8, notes: 'Changed since' })
  expect(field('Notes').element.value).toBe('Changed since')

  await open({ relatedItem, contentId: 12 }, { schema: 'related-task' })
  // Still the two calls from the new record: opening a stored one doesn't run the logic.
  expect(logic).toHaveBeenCalledTimes(2)
})

it('refuses to save while one of the records that a new one brings along has faults', async () => {
  const ChildEditor = defineComponent({
    props: ['schema', 'items', 'dataItem', 'parentKeyName', 'disable'],
    emits: ['set-valid'],
    setup: (props, { emit }) => {
      return () =>
        [true, false].map((valid) =>
          h('button', { onClick: () => emit('set-valid', valid) }, `${props.schema.name} ${valid}`),
        )
    },
  })
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...taskEntity, isTemplated: true }]))
  // Answers with the name that was asked for; with the usual schema both editors would be called
  // 'task' and their buttons could not be told apart.
  vi.mocked(ApiService.fetchSchema).mockImplementation(async (name) => answer({ ...structuredClone(schema), name }))
  const templateApplicableProperties = ['Parts', 'Steps'].map((entityPropertyName, entityPropertyId) => ({
    entityPropertyId,
    entityPropertyName,
    fieldType: { dataType: { typeDescription: 'Collection' } },
  }))
  vi.spyOn(ApiService, 'get').mockResolvedValue(answer({ templateApplicableProperties }))
  const { press } = await open({}, {}, { stubs: { NewChildRelatedEntities: ChildEditor } })
  // The fault is reported first and the good news of the other editor after it. If the screen kept
  // only the latest report, the save would go through.
  await press('part false')
  await press('step true')
  await press('Save')
  expect(said()).toEqual(['Please resolve all errors before continuing.'])
  expect(ApiService.createItem).not.toHaveBeenCalled()

  await press('part true')
  await press('Save')
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
})

type ViewEmit = (event: 'form-ready' | 'set-valid' | 'custom-save', payload?: unknown) => void

/** Offers a specification view with these steps. */
function registerView(
  name: string,
  stepsOf: (props: { item: DataRecord }, emit: ViewEmit) => Record<string, () => unknown>,
) {
  const view = defineComponent({
    props: { item: { type: Object, required: true }, parameters: Object },
    emits: ['form-ready', 'set-valid', 'custom-save'],
    setup(props, { emit, expose }) {
      // The steps are built during setup, so they can use inject, and exposed so that the screen
      // can call them by the names given in customSave.
      expose(stepsOf(props, emit))
      onMounted(() => {
        // Reports a valid form as soon as it is mounted; a view that is meant to block a save does
        // so in its steps.
        emit('set-valid', true)
        emit('form-ready')
      })
      return () => h('p', `Task ${props.parameters?.contentId}`)
    },
  })
  registerComponents({ [name]: async () => ({ default: view }) })
}

it('lets a specification view check the record and store it with parameters of its own', async () => {
  registerView('TaskSpecifications', (props, emit) => {
    const screen = inject(detailsScreenKey)
    return {
      // Answers by an event: 'pre-save-completed' lets the save go on to the step that stores.
      check: () => emit('custom-save', { type: 'pre-save-completed' }),
      // Leaves the request to the screen and only adds parameters, so updateItem is still what
      // gets called.
      store: () => screen?.processSave({ urlParameters: { deactivateAsset: true } }),
      finish: () => emit('custom-save', { type: 'post-save-failed', params: { error: `After ${props.item.taskId}` } }),
    }
  })
  const customSave = { preSave: 'check', processSave: 'store', postSave: 'finish' }
  const specificationsView = { name: 'task-specifications', customSave }
  const { screen, press } = await open({ contentId: 12 }, { specificationsView })
  expect(screen.text()).toContain('Task 12')

  await press('Save')
  // With parameters of its own the last argument becomes an object that wraps the operation, where
  // a plain save passes the operation itself.
  const query = { operation, urlParameters: { deactivateAsset: true } }
  expect(vi.mocked(ApiService.updateItem).mock.calls.map((call) => call[4])).toEqual([query])
  // The last step runs after the record is stored, so its error follows the success message and
  // doesn't replace it.
  expect(said()).toEqual(['Saved successfully', 'After 12'])
})

it('offers no Save for a record that can only be read, whatever part its view takes in saving', async () => {
  registerView('ReadTask', () => ({}))
  // Names a step for storing, which must not bring back the Save button in a view that is
  // readonly.
  const specificationsView = { name: 'ReadTask', customSave: { processSave: 'store' } }
  const { screen } = await open({ contentId: 12 }, { readonly: true, specificationsView })
  expect(screen.text()).not.toContain('Save')
})

it('saves what a view has added to the record, and takes nothing of it for typed', async () => {
  let count = () => {}
  registerView('CountedTask', () => {
    const screen = inject(detailsScreenKey)
    // Adds a value on behalf of the view. It has to be part of the next save, yet must not count
    // as an entry that the person could lose.
    count = () => screen?.fillIn({ defects: 2 })
    return {}
  })
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const { screen, press } = await open({ contentId: 12 }, { specificationsView: 'CountedTask' })
  await screen.get('.screen-body').trigger('pointerdown')
  count()
  // Has to be cancelable: otherwise preventDefault would have no effect, and the check below would
  // pass whatever the screen does.
  const closing = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(closing)
  expect(closing.defaultPrevented).toBe(false)

  await press('Save')
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.[3]).toMatchObject({ defects: 2 })
})

it('lets a specification view store a new record by a request of its own, and goes on with it', async () => {
  // Stands in for createItem: its answer brings the key 80, with which the screen goes on.
  const send = vi.fn(async (record: DataRecord) => ({ ...record, taskId: 80, notes: 'Numbered' }))
  registerView('CopiedTask', () => {
    const screen = inject(detailsScreenKey)
    return { store: () => screen?.processSave({ send }) }
  })
  const specificationsView = { name: 'CopiedTask', customSave: { processSave: 'store' } }
  const { press } = await open({}, { specificationsView })
  await press('Save')

  // The mock keeps a reference to the record and not a copy, so this sees the record as it is now.
  // The key 80 was written into it after the call, which began with the 0 of the blank, while the
  // notes of the answer are not in it.
  expect(send).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ taskId: 80, notes: null }))
  expect(ApiService.createItem).not.toHaveBeenCalled()
  expect(said()).toEqual(['Saved successfully'])
  expect(navigate.replace).toHaveBeenCalledWith('task-details', { contentId: 80 })
})

it('finishes the save of a person who leaves meanwhile, and takes nobody anywhere', async () => {
  const finish = vi.fn()
  registerView('TaskNotes', () => ({ finish }))
  let store = () => {}
  vi.mocked(ApiService.createItem).mockReturnValue(
    new Promise((resolve) => (store = () => resolve(answer({ ...blank(), taskId: 77 })))),
  )
  const specificationsView = { name: 'TaskNotes', customSave: { postSave: 'finish' } }
  const { screen, press } = await open({}, { specificationsView })
  await press('Save')
  // While the save runs, the body of the screen takes no input.
  expect(screen.get('.screen-body').element).toHaveProperty('inert', true)
  // Leaves while the creation is under way. The request can't be called back, so its last step and
  // its message still have to come, but moving someone who is already elsewhere would be wrong.
  screen.unmount()
  store()
  await flushPromises()

  expect(finish).toHaveBeenCalledTimes(1)
  expect(said()).toEqual(['Saved successfully'])
  expect(navigate.replace).not.toHaveBeenCalled()
})

it('names the record to whoever has left when its save fails', async () => {
  let fail = () => {}
  // Keeps the update open until the screen is gone. The toast then has to name the record, since
  // no form is left that shows which one is meant.
  vi.mocked(ApiService.updateItem).mockReturnValue(
    new Promise((_, reject) => (fail = () => reject({ status: 400, data: { notes: ['Too long'] } }))),
  )
  const { screen, press } = await open({ contentId: 12 })
  await press('Save')
  screen.unmount()
  fail()
  await flushPromises()
  expect(toasts).toMatchObject([{ text: 'Task: Replace the brake pads could not be saved:', reasons: ['Too long'] }])
})

it('asks whoever leaves while a picture is being sent, and then saves nothing', async () => {
  let finishSending = () => {}
  registerView('TaskPhoto', () => {
    // Never ends until finishSending is called, so the pressed Save is still waiting and has sent
    // nothing.
    inject(formHostKey)?.waitFor(new Promise<void>((resolve) => (finishSending = resolve)))
    return {}
  })
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  // The optional page segment lets one route match both addresses, so leaving is a change of
  // parameter within it.
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:page?', component: {} }] })
  await router.push('/task')
  const { screen, press } = await open({ contentId: 12 }, { specificationsView: 'TaskPhoto' }, { plugins: [router] })
  // The same preparation as in the test of fillIn, where closing is not held up. Here the waiting
  // save is what makes the difference.
  await screen.get('.screen-body').trigger('pointerdown')
  await press('Save')
  const closing = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(closing)
  expect(closing.defaultPrevented).toBe(true)
  // Not awaited, because the navigation stays open until the question is answered.
  const leaving = router.push('/elsewhere')
  await flushPromises()
  expect(questions.map(({ title }) => title)).toEqual(['Leave without saving?'])

  answerQuestion(true)
  await leaving
  expect(router.currentRoute.value.path).toBe('/elsewhere')
  screen.unmount()
  // The picture is done after the person has agreed to leave without saving. The save that was
  // waiting for it must not resume.
  finishSending()
  await flushPromises()
  expect(ApiService.updateItem).not.toHaveBeenCalled()
})

it('takes no address at its word about the names of fields', async () => {
  // The name of the field comes from the parameters. Looking up '__proto__' in an ordinary object
  // gives Object.prototype, so setting readonly on what is found there would give it to every
  // ordinary object.
  const { screen } = await open({ contentId: 12, relationshipEntityIdName: '__proto__', readonlyForeignKey: true })
  expect(screen.text()).toContain('Description')
  expect(Object.prototype).not.toHaveProperty('readonly')
})

it('stays with a record that it has created until the last step of the save has gone through', async () => {
  vi.spyOn(navigate, 'to').mockResolvedValue()
  const link = vi.fn()
  // Three attempts end in three ways: the first rejects, the second reports a failure by an event,
  // the third goes through.
  link.mockRejectedValueOnce('No link today')
  registerView('LinkedSpecifications', (props, emit) => {
    // Makes the notes differ from the null of the blank. The rule has to hold even at the third
    // save, when the record has long been stored with 'Typed'.
    props.item.notes = 'Typed'
    return {
      async link() {
        await link(props.item.taskId)
        // Some steps answer instead.
        if (link.mock.calls.length < 3) emit('custom-save', { type: 'post-save-failed', params: { error: 'Not yet' } })
      },
    }
  })
  const specificationsView = { name: 'linked-specifications', customSave: { postSave: 'link' } }
  const rules = [{ operator: 'wasnull', field: 'notes', card: 'note-details' }]
  const { press } = await open({}, { specificationsView, events: { onSave: { rules } } })
  await press('Save')
  await press('Save')
  expect(navigate.replace).not.toHaveBeenCalled()
  expect(navigate.to).not.toHaveBeenCalled()

  await press('Save')
  // The same key each time: the repeated saves go on with the record created by the first.
  expect(link.mock.calls).toEqual([[77], [77], [77]])
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  expect(navigate.replace).toHaveBeenCalledExactlyOnceWith('task-details', { contentId: 77 })
  expect(navigate.to).toHaveBeenCalledExactlyOnceWith('note-details', expect.objectContaining({ contentId: 77 }))
})

it('saves what its own blocks keep, and says so instead of "Saved successfully" when that fails', async () => {
  const saved: string[] = []
  registerView('KeepingSpecifications', ({ item }) => {
    // Fails on its first run only and notes whose record it was called for.
    const save = async () => {
      saved.push(item.notes)
      if (saved.length === 1) throw 'The books are closed'
    }
    inject(detailsScreenKey)?.saveAlong({ save, hasChanges: () => false })
    return {}
  })
  const specificationsView = 'keeping-specifications'
  // A second screen with the same view stays open underneath. Its block keeps 'Front axle', so a
  // save that reached beyond its own screen would add that to the list.
  await open({ contentId: 12 }, { specificationsView })
  const { press } = await open({ dataItem: { notes: 'On top' } }, { specificationsView })

  await press('Save')
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  // The failure of the block takes the place of the success message, and the second line tells
  // that the record itself was stored.
  expect(said()).toEqual(['The books are closed', 'Everything else is saved.'])
  await press('Save')
  expect(said()).toEqual(['Saved successfully'])
  expect(saved).toEqual(['On top', 'On top'])
})

it('lets no command go on with a record whose entries can not be stored', async () => {
  const goOn = vi.fn()
  const Order = defineComponent(() => {
    const screen = inject(detailsScreenKey)
    // Passes on what saveChanges answers, so the test can tell a refused save from one that never
    // came back.
    return () => h('button', { onClick: async () => goOn(await screen?.saveChanges()) }, 'Order')
  })
  registerComponents({ Order: async () => ({ default: Order }) })
  // Starts with no value, so that the '12-' below is the only fault.
  const customFieldContent = [{ ...customValue(1, 'Torque Nm', number, ''), value: null }]
  vi.mocked(ApiService.fetchEditItem).mockResolvedValue(answer({ ...stored(), customFieldContent }))
  const { field, press } = await open({ contentId: 12 }, { commands: [{ name: 'Order' }] })
  await field('Torque Nm').setValue('12-')
  await press('Order')
  // The command gets false and has to stop there; the person reads the reason from the screen.
  expect([goOn.mock.calls, said()]).toEqual([[[false]], ['Please resolve all errors before continuing.']])
})

it('says last why the record itself is not saved, whatever a block has to say', async () => {
  registerView('RefusingSpecifications', (_, emit) => {
    const save = async () => {
      // A timer ends later than promises that are ready, so the block would speak after the
      // refusal of the record if the screen didn't wait for it.
      await new Promise((resolve) => setTimeout(resolve))
      messages.showSuccessMessage('The reading has been added')
    }
    inject(detailsScreenKey)?.saveAlong({ save, hasChanges: () => false })
    return { check: () => emit('custom-save', { type: 'pre-save-failed', params: { error: 'It is closed' } }) }
  })
  const specificationsView = { name: 'RefusingSpecifications', customSave: { preSave: 'check' } }
  const { press } = await open({ contentId: 12 }, { specificationsView })
  await press('Save')
  // The refusal has to come last, although check reports it before the block is done. Otherwise
  // the good news of the block would seem to be the result of the save.
  await vi.waitFor(() => expect(said()).toEqual(['The reading has been added', 'It is closed']))
})
