/*
 * Mounts the form over a mocked `ApiService.fetchItemList` and checks when the checklist type may
 * be edited: while the steps have been read and there are none. `open` waits for that first read
 * and hands back a probe of the form, which the tests call again after a change. The probe takes a
 * read-only textarea as the sign of a locked type.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import ChecklistSpecifications from './ChecklistSpecifications.vue'

const step = { interactiveListStepAssociationId: 3 }

async function open(interactiveListId = 7) {
  const type = { inputType: 'InputText', detailVisible: true }
  const props = {
    schema: { name: 'interactive-list', properties: { interactiveListTypeId: type } },
    item: { interactiveListId, interactiveListTypeId: 'Task' },
  }
  const form = mount(ChecklistSpecifications, { props })
  await flushPromises()
  expect(form.emitted('form-ready')).toHaveLength(1)
  return () => !form.find('textarea[readonly]').exists()
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Emptied in place, because the form's code holds the same array; a leftover message would
  // otherwise be `toasts[0]`.
  toasts.length = 0
})

it('lets the type be chosen until there is a step, also when that is added or removed meanwhile', async () => {
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  const isFree = await open()
  expect(isFree()).toBe(true)

  const entity = {
    entityId: 306,
    entityName: 'Vantrel.InteractiveListStepAssociation',
    friendlyName: 'Checklist Step',
    service: 'interactivelists',
    resource: 'interactiveliststepassociations',
    primaryKey: 'interactiveListStepAssociationId',
  }
  // The new answer has to be set before the action is announced, as that makes the form read
  // again: `create` with one step locks the type, `delete` with none frees it.
  for (const [action, steps] of [['create', [step]] as const, ['delete', []] as const]) {
    fetchItemList.mockResolvedValue(answer(steps))
    useEntities().updateEntityActions({ action, entity, itemId: 3 })
    await flushPromises()
    expect(isFree()).toBe(!steps.length)
  }
})

it('keeps the type, and lets all else be changed, when the steps can not be read', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockRejectedValue(new Error('Offline'))
  const isFree = await open()
  expect([isFree(), toasts[0].text]).toEqual([false, 'Offline'])
})
