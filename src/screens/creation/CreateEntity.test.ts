/*
 * Mounts CreateEntity with a prefilled item, presses Save and checks the one event that it emits.
 * Schema, new item and creation are answered by spies, so the outcome depends on the callback
 * alone.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import type { CreateRequest } from '../../core/newItemLogic'
import { useEntities } from '../../core/stores/entities'
import CreateEntity from './CreateEntity.vue'

const request = {
  entityId: 159,
  entityName: 'Vantrel.WorkRequest',
  service: 'maintenance',
  resource: 'workrequests',
  friendlyName: 'Work Request',
  primaryKey: 'workRequestId',
}

// Without a callback the answer carries the action and the key, though the service returns more.
// With one, the action is the callback's name, and its function turns the description "Leaks oil"
// into notes; taskId 70 is added because the schema "task" names that field as its key.
it.each<[string, CreateRequest['callback'], unknown]>([
  ['its key alone', undefined, { action: 'create', item: { workRequestId: 7 } }],
  [
    'what follows from the whole of it',
    { name: 'open', schema: 'task', function: async ({ description }) => ({ notes: description }) },
    { action: 'open', item: { notes: 'Leaks oil', taskId: 70 } },
  ],
])('answers, once a record is created, with %s', async (_, callback, expected) => {
  setActivePinia(createPinia())
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue(request)
  // In a schema, entityId is the name of the key field, not a number.
  vi.spyOn(ApiService, 'fetchSchema').mockImplementation(async (name) =>
    answer({ name, entityId: name === 'task' ? 'taskId' : 'workRequestId', resource: 'workrequests', properties: {} }),
  )
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ workRequestId: 0, editMetadata: [] }))
  // Returns both keys, so the test shows which of them is picked.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, item) =>
    answer({ ...item, workRequestId: 7, taskId: 70 }),
  )
  const item = { description: 'Leaks oil' }
  const overlay = mount(CreateEntity, { props: { action: 'create', schema: 'work-request', item, callback } })
  await flushPromises()
  const save = overlay.findAll('button').find((button) => button.text().includes('Save'))
  // If no Save button is found, nothing is clicked and the expectation below fails for want of an
  // event.
  await save?.trigger('click')
  await flushPromises()
  expect(overlay.emitted('overlay-action')).toEqual([[expected]])
})
