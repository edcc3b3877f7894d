/*
 * Presses the delete control twice, answers the question that appears, and checks that a yes gives
 * one `delete` event without arguments and a no gives none.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { answerQuestion, questions } from '../core/messages'
import DeleteEntity from './DeleteEntity.vue'

it.each([true, false])('asks once, and reports only a confirmed deletion (%s)', async (isConfirmed) => {
  setActivePinia(createPinia())
  const entity = {
    entityId: 6,
    entityName: 'Vantrel.Task',
    service: 'maintenance',
    resource: 'tasks',
    friendlyName: 'Task',
    primaryKey: 'taskId',
    displayValue: '["name"]',
  }
  // Tying `isDropdownItem` to the answer draws the control in both of its forms, one in each run.
  const button = mount(DeleteEntity, {
    props: { item: { taskId: 1, name: 'Wash' }, entity, isDropdownItem: isConfirmed },
  })
  // Both clicks go out before either is awaited, so the second arrives while the first is still
  // being dealt with.
  await Promise.all([button.trigger('click'), button.trigger('click')])
  expect(questions.map(({ message }) => message)).toEqual(['Task: Wash'])

  answerQuestion(isConfirmed)
  await flushPromises()
  expect(button.emitted('delete')).toEqual(isConfirmed ? [[]] : undefined)
})
