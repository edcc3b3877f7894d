import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import TaskInteractiveListStepCustomFields from './TaskInteractiveListStepCustomFields.vue'

/**
 * One number serves as the key of the field, its type and its data type, so that fields with
 * different ids never share a type.
 */
const field = (customFieldId: number, customFieldName: string, dataTypeName: string) => ({
  customFieldId,
  customFieldName,
  fieldTypeId: customFieldId,
  fieldType: { fieldTypeId: customFieldId, dataTypeId: customFieldId, dataType: { dataTypeName, typeDescription: '' } },
})
const holds = field(1, 'Holds', 'System.Boolean')
const clicks = field(2, 'Clicks', 'System.Double')
const color = field(3, 'Color', 'System.Object')
/** Another one of that name. */
const further = field(4, 'Clicks', 'System.Double')

const post = () => vi.mocked(ApiService.post)
const read = () => vi.mocked(ApiService.fetchItemList)

/** The values that the service holds. */
let stored: object[]

/**
 * Without an id the item has no task step at all, while 0 means a task step that is not stored
 * yet.
 */
async function open(taskInteractiveListStepId?: number, fields = [holds, clicks, color]) {
  read().mockImplementation(async (_area, resource) => answer(resource === 'customfields' ? fields : stored))
  const taskInteractiveListStep = taskInteractiveListStepId === undefined ? undefined : { taskInteractiveListStepId }
  const props = { stepId: 4, item: { taskInteractiveListStep } }
  const panel = mount(TaskInteractiveListStepCustomFields, { props, attachTo: document.body })
  await flushPromises()
  return panel
}
const saveButton = (panel: VueWrapper) => panel.findAll('button').find((button) => button.text() === 'Save')

beforeEach(() => {
  setActivePinia(createPinia())
  stored = []
  vi.spyOn(ApiService, 'fetchItemList')
  vi.spyOn(ApiService, 'post').mockImplementation(async (_path, body) => {
    const values = Array.isArray(body) ? body : []
    // Gives keys as a service would: a value that comes with 5 keeps it, one that comes with 0 for
    // field 2 gets 92.
    stored = values.map(({ entityCustomFieldValueId: id, ...value }) => ({
      ...value,
      entityCustomFieldValueId: id || 90 + value.customFieldId,
    }))
    return answer(stored)
  })
})

it('shows stored texts as what they mean, and saves each value under the key that it got', async () => {
  stored = [{ entityCustomFieldValueId: 5, customFieldId: 1, value: 'false' }]
  const panel = await open(7)
  expect(panel.get('[role=switch]').attributes('aria-checked')).toBe('false')
  // Three fields but two components: the one of type `System.Object` gets none, though it is still
  // sent, with null.
  expect(panel.findAll('.component')).toHaveLength(2)

  await panel.get('input[inputmode=decimal]').setValue('6')
  await saveButton(panel)?.trigger('click')
  await flushPromises()
  await saveButton(panel)?.trigger('click')
  await flushPromises()
  // What follows the equals sign in the path is the key of the task step, here '7'.
  const sent = post().mock.calls.map(([path, body]) => [path.split('=')[1], body])
  const values = (...ids: number[]) => [
    '7',
    ids.map((entityCustomFieldValueId, index) =>
      expect.objectContaining({ entityCustomFieldValueId, referencedEntityId: 7, value: ['false', '6', null][index] }),
    ),
  ]
  // The first save sends 0 for the two values without a key, the second the 92 and 93 it was
  // answered with. Sending 0 again would create them twice.
  expect(sent).toEqual([values(5, 0, 0), values(5, 92, 93)])
})

it('keeps two fields of one name apart', async () => {
  const panel = await open(7, [clicks, further])
  const [first, second] = panel.findAll('input[inputmode=decimal]')
  await first.setValue('6')
  await second.setValue('7')
  await saveButton(panel)?.trigger('click')
  await flushPromises()
  // Values that were matched by field name would both end up as '6' or both as '7'.
  expect(stored).toMatchObject([
    { customFieldId: 2, value: '6' },
    { customFieldId: 4, value: '7' },
  ])
})

it('keeps what a colleague has entered meanwhile', async () => {
  const panel = await open(7)
  await panel.get('input[inputmode=decimal]').setValue('6')
  // Changed behind the open panel, which has read no values so far. As the post replaces
  // everything, the 'true' survives only if the panel reads again before it sends.
  stored = [{ entityCustomFieldValueId: 5, customFieldId: 1, value: 'true' }]
  await saveButton(panel)?.trigger('click')
  await flushPromises()
  expect(stored).toMatchObject([{ entityCustomFieldValueId: 5, value: 'true' }, { value: '6' }, { value: null }])
})

it.each([
  ['a step that is not started', 0],
  ['a step that is worked on elsewhere', undefined],
])('offers no save and reads no values for %s', async (_case, id) => {
  const panel = await open(id)
  expect(panel.find('textarea[readonly]').exists()).toBe(true)
  expect(saveButton(panel)).toBeUndefined()
  // That single read is for the field definitions; without a stored task step there is no key to
  // ask for values with.
  expect(read()).toHaveBeenCalledTimes(1)
})

it('offers to read again what could not be read', async () => {
  read().mockRejectedValueOnce(new Error('Offline'))
  const panel = mount(TaskInteractiveListStepCustomFields, { props: { stepId: 4, item: {} } })
  await flushPromises()
  // From here on reads succeed with an empty list, so that the one button shown, pressed next,
  // leads to the text for no fields.
  read().mockResolvedValue(answer([]))
  await panel.get('button').trigger('click')
  await flushPromises()
  expect(panel.text()).toBe('This step has no custom fields.')
})
