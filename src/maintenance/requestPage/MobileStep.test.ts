/*
 * Mounts one checklist step for task 7 against a service that is played by a single array, and
 * follows what is sent when notes and button presses overlap, fail or meet a colleague's record.
 * Each test opens the step, types through note and presses the button, then reads the mocked
 * calls, the toasts and the array. The array is shared by the reads and the writes, so whatever a
 * save puts there is what the next read finds.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { untouchedStep } from '../checklists/checklistSteps'
import MobileStep from './MobileStep.vue'

const association = {
  interactiveListStepAssociationId: 3,
  interactiveListId: 2,
  stepId: 1,
  step: { stepName: 'Horn', description: 'Is heard' },
}

/** What the service holds. */
let records: DataRecord[]

/**
 * Handed in as a prop, so that a test can count how often the step reports that the work may go
 * on.
 */
const carryOn = vi.fn()
const open = () =>
  mount(MobileStep, {
    props: { interactiveListStepAssociation: association, stored: untouchedStep(7, association), carryOn },
    attachTo: document.body,
  })
const button = (step: VueWrapper) => step.get('button')

/**
 * Setting the value only fires an input event. Leaving the field is what sets off the save, as the
 * test with the failing service shows without any press of the button.
 */
async function note(step: VueWrapper, words: string) {
  const notes = step.get('textarea')
  await notes.setValue(words)
  await notes.trigger('focusout')
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  records = []
  // Creating and updating both end here: the array is replaced by one record under key 12, and
  // that same record is the answer. A step sent without a key therefore has 12 from then on.
  const store = async (_area: string, _resource: string, item: DataRecord) => {
    records = [{ ...item, taskInteractiveListStepId: 12 }]
    return answer(records[0])
  }
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async () => answer(records))
  vi.spyOn(ApiService, 'createItem').mockImplementation(store)
  vi.spyOn(ApiService, 'updateItem').mockImplementation((area, resource, _id, item) => store(area, resource, item))
})

it('makes one record of a step that is started while its notes are still on their way', async () => {
  const step = open()
  await note(step, 'Faint')
  // Pressed before the promises are flushed, so the start has to wait for the key that the notes
  // are about to get. Sent on its own it would be a second createItem instead of the update of 12.
  await button(step).trigger('click')
  await flushPromises()
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
  expect(vi.mocked(ApiService.updateItem).mock.calls).toEqual([
    [
      'maintenance',
      'taskinteractiveliststeps',
      12,
      expect.objectContaining({ taskId: 7, notes: 'Faint', startDateTime: expect.any(Date), completedDateTime: null }),
      expect.anything(),
    ],
  ])
  expect(button(step).attributes('aria-label')).toBe('Complete Horn')
  // For the step, not for its notes.
  expect(carryOn).toHaveBeenCalledTimes(1)
})

it('keeps what could not be saved, says so, and sends it again', async () => {
  // Refuses one call only. The next createItem falls back to the store function of beforeEach, so
  // the second attempt goes through.
  vi.mocked(ApiService.createItem).mockRejectedValueOnce(new Error('Offline'))
  const step = open()
  await note(step, 'Faint')
  await flushPromises()
  expect(toasts[0].text).toContain('The step "Horn" could not be saved:')
  expect(step.get('textarea').element.value).toBe('Faint')

  // Looked up by its text, because button() takes the first button of the step, which is the one
  // that starts or completes it.
  const save = step.findAll('button').find((one) => one.text() === 'Save')
  await save?.trigger('click')
  await flushPromises()
  expect(vi.mocked(ApiService.createItem).mock.lastCall?.[2]).toMatchObject({ notes: 'Faint', startDateTime: null })
  expect(step.text()).not.toContain('Save')
})

it('asks before it takes the place of what a colleague has noted, whatever was pressed meanwhile', async () => {
  const step = open()
  // Put there after mounting, so the step still believes that nothing is stored while the service
  // already holds a colleague's notes.
  records = [{ taskInteractiveListStepId: 12, taskId: 7, notes: 'Broken', isCompleted: false }]
  await note(step, 'Faint')
  // This press comes before the question has been shown, so it must not count as consent: no
  // update may follow from it.
  await button(step).trigger('click')
  await flushPromises()
  expect(toasts.at(-1)?.reasons.join()).toContain('Notes (now “Broken”)')
  expect(ApiService.updateItem).not.toHaveBeenCalled()

  // It takes people a moment to read that.
  await vi.waitFor(() => expect(button(step).attributes('aria-disabled')).not.toBe('true'))
  // Pressed with the warning on the screen, this one is the consent. It stores the notes and the
  // start together, in place of “Broken”.
  await button(step).trigger('click')
  await flushPromises()
  expect(records).toMatchObject([{ notes: 'Faint', startDateTime: expect.any(Date) }])
})
