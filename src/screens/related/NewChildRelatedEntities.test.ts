/*
 * Checks the editor that puts new child records into a list owned by the screen around it. The
 * array is passed in as a prop and changed in place, so the tests look at items itself for
 * additions and removals, and at set-valid for whether the records are complete. What an ancestor
 * provides through storedKey and formHostKey changes which values are kept and whether anything
 * can be edited.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { formHostKey, storedKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import type { TemplateChildItem } from './useTemplateChildren'
import NewChildRelatedEntities from './NewChildRelatedEntities.vue'

const schema = {
  name: 'driver-assignment',
  title: 'Driver Assignment',
  service: 'assets',
  resource: 'personsassets',
  entityId: 'personsAssetId',
  properties: { notes: { title: 'Notes', inputType: 'InputText', type: 'string', detailVisible: true } },
}
const fieldType = {
  dataTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' },
}
/**
 * AssetId is required as well and stays unfilled, yet with parentKeyName "assetId" the list still
 * becomes valid.
 */
const blank = {
  personsAssetId: 0,
  notes: null,
  editMetadata: ['Notes', 'AssetId'].map((fieldName) => ({ fieldName, visible: true, required: true, fieldType })),
}

it('adds any number of new records to the list of the screen, and says whether all are valid', async () => {
  setActivePinia(createPinia())
  const read = vi.spyOn(ApiService, 'fetchNewItem').mockRejectedValueOnce(new Error('Offline'))
  read.mockResolvedValue(answer(blank))
  // Belongs to another schema in the same list, so it must survive and must not be shown here.
  const other: TemplateChildItem = { schemaName: 'meter', uuid: 'a', item: {} }
  const items = reactive([other])
  const editor = mount(NewChildRelatedEntities, { props: { schema, items, parentKeyName: 'assetId' } })
  const press = async (name: string) => {
    await editor.get(`[aria-label="${name}"]`).trigger('click')
    await flushPromises()
  }
  expect(editor.text()).toContain('Add new Driver Assignment to get started.')

  await press('Add Driver Assignment')
  expect(toasts.at(-1)?.text).toBe('Offline')
  await press('Add Driver Assignment')
  await press('Add Driver Assignment')
  // Three presses, two reads: one failed and one succeeded. The third press uses the blank that
  // was already read.
  expect(read).toHaveBeenCalledTimes(2)

  const [first, second] = editor.findAll('input')
  await first.setValue('Days')
  // Setting a value doesn't leave the field, so that event is sent separately.
  await first.trigger('focusout')
  expect(items.map(({ schemaName, item }) => [schemaName, item.notes])).toEqual([
    ['meter', undefined],
    ['persons-asset', 'Days'],
    ['persons-asset', null],
  ])
  // Both records come from one blank, so a shared object would show "Days" here too.
  expect(second.element.value).toBe('')
  // The second record still lacks its required notes, and one such record makes the whole list
  // invalid.
  expect(editor.emitted('set-valid')?.at(-1)).toEqual([false])

  // Index 1 is the second new record, as the meter has no button of its own here.
  await editor.findAll('[aria-label=Remove]')[1].trigger('click')
  expect(items).toHaveLength(2)
  expect(editor.emitted('set-valid')?.at(-1)).toEqual([true])
})

it('leaves out what holds only today where the records are laid down for later ones', async () => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ ...blank, startTime: new Date(), dispositionId: 3 }))
  const items: TemplateChildItem[] = reactive([])
  const editor = mount(NewChildRelatedEntities, {
    props: { schema, items },
    global: { provide: { [storedKey]: true } },
  })
  await editor.get('[aria-label="Add Driver Assignment"]').trigger('click')
  await flushPromises()
  // The dispositionId is kept while startTime is dropped entirely, not set to null.
  expect(items).toMatchObject([{ item: { personsAssetId: 0, notes: null, dispositionId: 3 } }])
  expect(items[0].item).not.toHaveProperty('startTime')
})

it('only shows what there is to those who may not change it', () => {
  setActivePinia(createPinia())
  // Nothing is stubbed or awaited, since the read-only view is complete at its first rendering.
  const editor = mount(NewChildRelatedEntities, {
    props: { schema, items: [] },
    global: { provide: { [formHostKey]: { refusedSaves: 0, isReadonly: true } } },
  })
  expect(editor.text()).toBe('Driver AssignmentsNo items to display.')
  expect(editor.find('button').exists()).toBe(false)
})
