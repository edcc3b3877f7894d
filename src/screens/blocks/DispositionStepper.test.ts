/*
 * Checks which steps the stepper shows for a work order or a work request, and which of them is
 * the current one. The workflow and settings stores are filled by hand, and the schema's answer
 * tells the block which entity it stands for.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { useSettings } from '../../core/stores/settings'
import { useWorkflows } from '../../core/stores/workflows'
import DispositionStepper from './DispositionStepper.vue'

const names = ['Requested', 'Approved', 'Scheduled', 'Done']
/**
 * 'Unknown' is offered by the view but missing from the workflows below, so no expected list
 * contains it.
 */
const view = {
  name: 'DispositionStepper',
  schema: 'work',
  dispositions: [...names, 'Unknown'].map((dispositionName) => ({ dispositionName })),
}

beforeEach(() => {
  setActivePinia(createPinia())
  const status = { statusId: 1, name: 'Open' }
  // Both entities get the same four dispositions, with ids 1 to 4 in the order of `names`;
  // differences between their steps thus come from the stepper.
  useWorkflows().items = ['WorkOrder', 'WorkRequest'].flatMap((name) =>
    names.map((dispositionName, index) => ({
      entity: { entityName: `Vantrel.${name}` },
      disposition: { dispositionId: index + 1, dispositionName, statusId: 1, status },
    })),
  )
  const key = constants.Maintenance.SCHEDULE_PROCESS_ENABLED
  useSettings().items = [{ settingId: 1, key, value: 'TRUE', settingTypeId: 4 }]
})

async function open(entity: string, dispositionId: number) {
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: 'work', entity, properties: {} }))
  const stepper = mount(DispositionStepper, { props: { view, entityId: 1, item: { dispositionId } } })
  await flushPromises()
  return stepper
}

// A work order that is past approval leaves that step out, while one that stands at it shows it.
// Work requests keep all four, and the unknown id 99 falls back to the first step.
it.each([
  ['WorkOrder', 4, ['Requested', 'Scheduled', 'Done'], 'Done'],
  ['WorkOrder', 2, ['Requested', 'Approved', 'Scheduled', 'Done'], 'Approved'],
  ['WorkRequest', 3, names, 'Scheduled'],
  ['WorkRequest', 99, names, 'Requested'],
])('shows where a %s with the disposition %i stands', async (entity, dispositionId, steps, active) => {
  const stepper = await open(entity, dispositionId)
  // Each item's text begins with its number, which is cut off before comparing.
  expect(stepper.findAll('li').map((step) => step.text().replace(/^\d+ */, ''))).toEqual(steps)
  expect(stepper.get('[aria-current=step]').text()).toContain(active)
})

it('follows the record', async () => {
  const stepper = await open('WorkOrder', 1)
  await stepper.setProps({ item: { dispositionId: 4 } })
  expect(stepper.get('[aria-current=step]').text()).toContain('Done')
  // With Approved left out, just Requested and Scheduled come before the current step.
  expect(stepper.findAll('.done')).toHaveLength(2)
})
