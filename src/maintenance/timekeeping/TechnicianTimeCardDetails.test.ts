/*
 * Checks which labels of a time segment are visible, depending on whether it has a taskId. With
 * task 7 the task and its work order show; with null the activity does, although its schema has
 * detailVisible false. The description shows for both.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import TechnicianTimeCardDetails from './TechnicianTimeCardDetails.vue'

beforeEach(() => setActivePinia(createPinia()))

const label = (title: string, detailVisible = true) => ({ title, inputType: 'InputLabel', detailVisible })
const schema = {
  name: 'task-time-segment',
  properties: {
    'task.name': label('Task'),
    'task.workRequest.workOrder.workOrderIdentifier': label('Work Order'),
    'laborActivity.name': label('Activity', false),
    workDescription: label('Description'),
  },
}

it.each([
  ['a task', { taskId: 7 }, ['Task', 'Work Order', 'Description']],
  ['indirect labor', { taskId: null }, ['Activity', 'Description']],
])('shows what belongs to %s', async (_, item, titles) => {
  const view = mount(TechnicianTimeCardDetails, { props: { schema, item }, attachTo: document.body })
  await flushPromises()
  // Hidden fields may still be in the DOM, so they are filtered out here. For isVisible to work,
  // the view has to be attached to the document.
  const shown = view.findAll('.component').filter((field) => field.isVisible())
  expect(shown.map((field) => field.get('.label').text())).toEqual(titles)
})
