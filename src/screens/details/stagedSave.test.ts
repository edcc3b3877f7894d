/*
 * Drives createStagedSave with a host that writes each call into one list, so the tests compare
 * the order of steps as well as their outcome. A save starts with begin; a step that the view
 * handles itself then waits until answer is called with its event. Storing by the screen calls
 * back into postSave, which closes the circle. The last test uses plain mocks instead, to look at
 * a step that throws.
 */
import { expect, it, vi } from 'vitest'
import type { CustomSaveAnswer } from '../../core/plugs'
import type { CustomSave } from '../../core/views'
import { createStagedSave } from './stagedSave'

function prepare(customSave?: CustomSave, isValid = true) {
  const done: string[] = []
  const log = (what: string) => () => void done.push(what)
  const stagedSave = createStagedSave({
    customSave,
    isValid: () => isValid,
    // Only notes the method. The save moves on from here when a test passes in an answer.
    callStep: (method) => void done.push(method),
    // As the screen does once the record is stored.
    processSave: async () => {
      // Storing ends in a later task, so 'save' is missing from the list if whoever started it
      // doesn't wait.
      await new Promise((resolve) => setTimeout(resolve))
      done.push('save')
      await stagedSave.postSave()
    },
    setBusy: (busy) => void done.push(busy ? 'busy' : 'idle'),
    refuse: log('refused'),
    showError: (failure) => void done.push(`error: ${failure}`),
  })
  return { stagedSave, done }
}

const all = { preSave: 'check', processSave: 'store', postSave: 'finish' }

// Each row has its title, the view's setting, the answers in order and the expected calls. With
// all methods, the completed check leads to 'busy' and 'store', the completed store to 'idle' and
// 'finish', and the last answer to 'idle'. A second answer from the check must not store again:
// 'store' or 'save' still appears once.
it.each<[string, CustomSave | undefined, CustomSaveAnswer[], string[]]>([
  ['no part of the view', undefined, [], ['save', 'idle']],
  ['a view that saves by itself', true, [], ['customSave']],
  ['no methods', {}, [], ['busy', 'busy', 'save', 'idle']],
  ['only a store method', { processSave: 'store' }, [], ['busy', 'busy', 'store']],
  ['a cancelled check', all, [{ type: 'pre-save-cancelled' }], ['busy', 'check', 'idle']],
  [
    'a failed check',
    all,
    [{ type: 'pre-save-failed', params: { error: 'No' } }],
    ['busy', 'check', 'error: No', 'idle'],
  ],
  [
    'all methods, each answering',
    all,
    [{ type: 'pre-save-completed' }, { type: 'process-save-completed' }, { type: 'post-save-completed' }],
    ['busy', 'check', 'busy', 'store', 'idle', 'finish', 'idle'],
  ],
  [
    'a check that answers twice',
    all,
    [{ type: 'pre-save-completed' }, { type: 'pre-save-completed' }],
    ['busy', 'check', 'busy', 'store'],
  ],
  [
    'a check only, which answers late once more',
    { preSave: 'check' },
    [{ type: 'pre-save-completed' }, { type: 'pre-save-completed' }],
    ['busy', 'check', 'busy', 'save', 'idle'],
  ],
])('saves with %s', async (_, customSave, answers, expected) => {
  const { stagedSave, done } = prepare(customSave)
  await stagedSave.begin()
  for (const answer of answers) await stagedSave.answer(answer)
  expect(done).toEqual(expected)
})

it('is over only once the record is stored, though the check before answers with an event', async () => {
  const { stagedSave, done } = prepare({ preSave: 'check' })
  const saving = stagedSave.begin()
  // Not awaited, so that the promise from begin alone has to cover the storing which this answer
  // sets off.
  void stagedSave.answer({ type: 'pre-save-completed' })
  await saving
  expect(done).toContain('save')
})

it('sends nothing while the form has errors', async () => {
  const { stagedSave, done } = prepare(all, false)
  await stagedSave.begin()
  // Neither 'busy' nor 'check' is in the list: the form is judged before the view's first step is
  // called.
  expect(done).toEqual(['idle', 'refused'])
})

it('ends with the failure when the view lacks a step that its definition names', async () => {
  const showError = vi.fn()
  const setBusy = vi.fn()
  const save = vi.fn()
  // Throws at once, before any answer could come, so begin itself has to end the save.
  const callStep = () => {
    throw new Error('no step')
  }
  const host = {
    isValid: () => true,
    callStep,
    processSave: save,
    setBusy,
    refuse: vi.fn(),
    showError,
  }
  await createStagedSave({ ...host, customSave: all }).begin()
  expect(showError).toHaveBeenCalledWith(new Error('no step'))
  // The last call counts: a screen left busy would give the person no way on after the error.
  expect(setBusy).toHaveBeenLastCalledWith(false)
  expect(save).not.toHaveBeenCalled()
})
