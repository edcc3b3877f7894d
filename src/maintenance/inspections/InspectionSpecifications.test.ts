/*
 * Mounts the specifications of an inspection with mocked answers and compares the fields on the
 * screen, by their labels, with what is expected. The cases differ in whether the inspection is
 * completed, how many defects it has, and whether somebody has described the repair. A last test
 * looks at the same form when it is read-only.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import InspectionSpecifications from './InspectionSpecifications.vue'

/**
 * What is passed as "more" comes last, so it can add to the two common settings or replace them.
 */
const text = (title: string, more = {}) => ({ title, inputType: 'InputText', ...more })
const schema = {
  name: 'inspection',
  entityId: 'inspectionId',
  properties: {
    fleetManagerName: text('Fleet Manager'),
    durationMinutes: text('Minutes'),
    defectCount: text('Defects'),
    defectRepairStatement: text('Repair Statement', { detailVisible: false }),
  },
}
const assetSchema = { name: 'asset', properties: { type: text('Type'), site: text('Site') } }

/**
 * Without a defectCount the list is empty, as if nothing had been counted; with 2 it holds a
 * single row that says 2. Both mocks are set before mounting, so that they are there for the first
 * request.
 */
async function open(more: DataRecord, defectCount?: number, isReadonly = false) {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(assetSchema))
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(defectCount === undefined ? [] : [{ defectCount }]))
  // The item is reactive and fillIn writes into it, so a value that is filled in shows in the
  // mounted form without a parent that passes it down.
  const item = reactive<DataRecord>({ inspectionId: 5, durationMinutes: 40, defectRepairStatement: null, ...more })
  const fillIn = (values: DataRecord) => void Object.assign(item, values)
  const view = mount(InspectionSpecifications, {
    props: {
      schema,
      item,
      editMetadata: [{ fieldName: 'Site', required: true, fieldType: { dataTypeId: 1 } }],
    },
    global: { provide: { [detailsScreenKey]: { fillIn, isReadonly } } },
  })
  await flushPromises()
  // A label names its input by id, and from these pairs comes an object such as { Minutes: '40' }.
  // A field that isn't shown has no label and so no entry.
  const fields = view.findAll('.label').map((label) => {
    const field = view.find<HTMLInputElement>(`[id="${label.attributes('for')}"]`)
    return [label.text(), field.element.value]
  })
  return { view, fields: Object.fromEntries(fields) }
}

const completedOn = new Date('2026-05-01T12:00:00Z')
/**
 * Only the beginning and the end of the statement are compared, so the words between them may
 * change.
 */
const REPAIRED = expect.stringMatching(/^I consider .* roadworthy condition$/)
// The minutes stay blank until the inspection is completed, although the item holds 40, and a
// missing count reads as 0. The statement is suggested only where there are defects, and what
// somebody has written is kept.
it.each<[string, DataRecord, number | undefined, object]>([
  ['one that is under way', {}, undefined, { Minutes: '', Defects: '0' }],
  ['one without defects', { completedOn }, 0, { Minutes: '40', Defects: '0' }],
  ['one with defects', { completedOn }, 2, { Minutes: '40', Defects: '2', 'Repair Statement': REPAIRED }],
  [
    'one whose repair somebody has described',
    { completedOn, defectRepairStatement: 'New tires' },
    1,
    { Minutes: '40', Defects: '1', 'Repair Statement': 'New tires' },
  ],
])('completes %s', async (_, inspection, defectCount, expected) => {
  const fleetManager = { lastName: 'Okafor', firstName: 'Maya' }
  const asset = { assetType: { type: 'Bus' } }
  const { view, fields } = await open({ fleetManagerId: 3, fleetManager, asset, ...inspection }, defectCount)
  // The comparison is exact, so a repair statement that is shown in the first two cases would fail
  // it.
  expect(fields).toEqual({ 'Fleet Manager': 'Okafor,Maya', ...expected, Type: 'Bus', Site: '' })
  // The asset, which has no site, is none of the inspection's business.
  expect(view.emitted('set-valid')?.at(-1)).toEqual([true])
})

it('shows nobody else a statement that has not been made', async () => {
  // The third argument makes the screen read-only. The statement is then shown blank, as it is
  // stored, instead of with a suggestion.
  const { fields } = await open({ completedOn }, 2, true)
  expect(fields).toMatchObject({ Defects: '2', 'Repair Statement': '' })
})
