/*
 * Mounts ContentSubDetails against stubbed ApiService methods and follows a record from its blank
 * or stored form to what is sent, emitted and shown. open waits until the editor has read its
 * record, type fills its one input, and save presses the button and waits for the answer. The
 * stubs return what they are sent, so a created record comes back with key 31 and later saves can
 * update it. toasts and questions are shared by the whole module, and every test begins with no
 * toasts and a new store.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { answerQuestion, questions, toasts } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import type { DataRecord } from '../../core/types'
import { mayLeaveAll } from '../saving/askBeforeLeaving'
import ContentSubDetails from './ContentSubDetails.vue'

const schema = {
  name: 'campaign-part',
  title: 'Campaign Part',
  service: 'maintenance',
  resource: 'campaignparts',
  entityId: 'campaignPartId',
  properties: { notes: { title: 'Notes', inputType: 'InputText', type: 'string', detailVisible: true } },
}
const fieldType = {
  dataTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' },
}
/**
 * Required, so a blank whose notes are null can't be saved until something is typed.
 */
const entry = { fieldName: 'Notes', visible: true, required: true, fieldType }
/**
 * Its keys differ from those in the blank (siteId 1) and in the stored record (assetId 8, siteId
 * 1), so each result tells whose value won.
 */
const owner = {
  relatedItem: { assetId: 7, siteId: 2 },
  relationshipEntityId: 7,
  relationshipEntityIdName: 'assetId',
  inherits: ['siteId'],
}

/**
 * An element takes the focus only while it is part of the document, hence attachTo. The flush lets
 * the first read settle before a test looks at the form.
 */
async function open(props: DataRecord = {}) {
  const editor = mount(ContentSubDetails, { props: { schema, ...props }, attachTo: document.body })
  await flushPromises()
  return editor
}
type Editor = Awaited<ReturnType<typeof open>>
const saveButton = (editor: Editor) => editor.findAll('button').filter((button) => button.text() === 'Save')[0]

/** The field still has the focus when Save is pressed, as on a phone. */
async function type(editor: Editor, notes: string) {
  editor.get('input').element.focus()
  await editor.get('input').setValue(notes)
}

/**
 * The trigger waits for one rendering only; the stubbed requests need the flush to finish.
 */
async function save(editor: Editor) {
  await saveButton(editor).trigger('click')
  await flushPromises()
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Emptied in place, because the importing modules all hold this same array.
  toasts.length = 0
  const blank = { campaignPartId: 0, notes: null, siteId: 1, editMetadata: [entry] }
  // Each read gets its own copy, so typing in one editor can't change the next blank.
  vi.spyOn(ApiService, 'fetchNewItem').mockImplementation(async () => answer({ ...blank }))
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, _resource, item) =>
    answer({ ...item, campaignPartId: 31 }),
  )
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_area, _resource, _id, item) => answer(item))
})

it('creates the record once, however often Save is pressed, and updates it from then on', async () => {
  const editor = await open(owner)
  expect(editor.get('h2').text()).toBe('Add new Campaign Part')
  await type(editor, 'Left')
  // Not awaited, so the second press comes before the first has been waited for.
  void saveButton(editor).trigger('click')
  await save(editor)
  // siteId 2 replaces the blank's 1. The blank has no assetId to copy into; it gets 7 as the
  // foreign key, and the parent itself goes under the same name without "Id".
  const created = { campaignPartId: 0, notes: 'Left', assetId: 7, siteId: 2, asset: owner.relatedItem }
  expect(vi.mocked(ApiService.createItem).mock.calls).toEqual([['maintenance', 'campaignparts', created]])

  // Stubbed only after the creation. The update has to combine siteId 3 from this read with the
  // notes typed afterwards.
  vi.spyOn(ApiService, 'fetchEditItem').mockResolvedValue(answer({ ...created, campaignPartId: 31, siteId: 3 }))
  await type(editor, 'Right')
  await save(editor)
  expect(editor.get('h2').text()).toBe('Update Campaign Part')
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  // A colleague has changed the site meanwhile.
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.slice(2)).toMatchObject([31, { notes: 'Right', siteId: 3 }])
  expect(editor.emitted('okay-click')).toMatchObject([
    [{ entityAction: 'create', campaignPartId: 31, notes: 'Left' }],
    [{ entityAction: 'update', campaignPartId: 31, notes: 'Right' }],
  ])
})

it('leaves to a stored record what it has', async () => {
  // Belongs to asset 8, not to the owner's 7, so neither the keys nor an asset object may be taken
  // from the owner.
  const stored = { campaignPartId: 31, notes: 'Left', assetId: 8, siteId: 1 }
  vi.spyOn(ApiService, 'fetchEditItem').mockResolvedValue(answer({ ...stored, editMetadata: [entry] }))
  const editor = await open({ ...owner, contentId: 31 })
  await save(editor)
  expect(vi.mocked(ApiService.updateItem).mock.lastCall?.slice(2)).toEqual([31, stored])
})

it('complains when its own Save is refused, and sends nothing', async () => {
  const editor = await open()
  // An untouched form shows no complaint, although its required field is already empty.
  expect(editor.find('.error-message').exists()).toBe(false)
  await save(editor)
  expect(editor.get('.error-message').text()).toBe('Required')
  expect(toasts.map(({ text }) => text)).toEqual(['Please resolve all errors before continuing.'])
  expect(ApiService.createItem).not.toHaveBeenCalled()
})

it('hands a record that it was given back to a host that saves it, and waits for that', async () => {
  const dataItem = { notes: 'Left' }
  // Only the first call fails; the second returns undefined, which has to count as success.
  const customSave = vi.fn().mockRejectedValueOnce(new Error('Offline'))
  const editor = await open({ dataItem, customEditMetadata: [entry], customSave })
  await type(editor, 'Right')
  await save(editor)
  expect([toasts[0].text, editor.emitted('okay-click')]).toEqual(['Offline', undefined])
  await save(editor)
  expect(customSave).toHaveBeenLastCalledWith({ notes: 'Right' })
  expect(editor.emitted('okay-click')).toEqual([[{ entityAction: 'create', notes: 'Right' }]])
  // The editor works on a copy, so the host's own record keeps its old value until the host
  // changes it.
  expect(dataItem.notes).toBe('Left')
  expect([ApiService.fetchNewItem, ApiService.createItem].map((call) => vi.mocked(call).mock.calls)).toEqual([[], []])
})

it('keeps what was typed when it could not be saved, and lets the person try again', async () => {
  // This one rejection goes before the stub of beforeEach, which answers the second attempt.
  vi.mocked(ApiService.createItem).mockRejectedValueOnce(new Error('Offline'))
  const editor = await open()
  await type(editor, 'Left')
  await save(editor)
  expect([toasts[0].text, editor.emitted('okay-click')]).toEqual(['Offline', undefined])
  await save(editor)
  expect(editor.emitted('okay-click')).toHaveLength(1)
})

it('offers no Save where nothing can be changed', async () => {
  const editor = await open({ customEditMetadata: [{ ...entry, readonly: true }] })
  expect(saveButton(editor).attributes()).toHaveProperty('disabled')
})

it('asks whoever leaves with something typed, until it is saved', async () => {
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const editor = await open()
  await type(editor, 'Left')
  // Awaiting this here would block the test, since the promise settles only once the question
  // below is answered.
  const mayLeave = mayLeaveAll()
  await flushPromises()
  expect(questions).toHaveLength(1)
  answerQuestion(false)
  expect(await mayLeave).toBe(false)
  await save(editor)
  // Resolves without an answer, so nothing was asked after the save.
  expect(await mayLeaveAll()).toBe(true)
})
