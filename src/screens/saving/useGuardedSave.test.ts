/*
 * Mounts small forms around useGuardedSave and checks when leaving raises a question and how that
 * question ends. An event inside the guarded form takes a copy of the record, and mayLeaveAll
 * later compares the record with that copy. The list of questions is shared by the tests, so each
 * one answers or outlasts what it raises.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { answerQuestion, questions } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import InputNumber from '../../inputs/InputNumber.vue'
import { mayLeaveAll } from './askBeforeLeaving'
import { useGuardedSave } from './useGuardedSave'

// The flag says whether leaving asks. A save that resolves to undefined drops the copy, while
// exactly false or a rejection keeps it, so the notes still count as changed.
it.each([
  ['has gone through', false, async () => {}],
  ['the person has thought better of', true, async () => false],
  ['has failed', true, () => Promise.reject(new Error('The books are closed'))],
])('after a save that %s, whoever leaves is asked: %s', async (_, isAsked, save) => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const item = reactive({ siteId: 0, notes: '' })
  let press = async () => {}
  const Editor = defineComponent(() => {
    const own = useGuardedSave({ name: () => 'Note', item: () => item, isValid: () => true, save })
    press = own.processSave
    return () => h('form', own.guarded)
  })
  const editor = mount(Editor)
  // A control fills it in by itself.
  item.siteId = 5
  // The copy is taken here, with siteId already 5, so that value counts as found and not as typed.
  await editor.trigger('keydown')
  expect(await mayLeaveAll()).toBe(true)

  item.notes = 'Squeaks'
  await press().catch(() => {})
  // Not awaited yet: where a question comes up, this settles only after the answer below.
  const mayLeave = mayLeaveAll()
  await flushPromises()
  expect(questions).toHaveLength(Number(isAsked))
  if (isAsked) answerQuestion(true)
  expect(await mayLeave).toBe(true)
})

it('refuses a faulty entry by itself, also of a field outside forms, and to the Save around', async () => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const item = reactive({ reading: null as number | string | null | undefined })
  const save = vi.fn()
  let press = async () => {}
  const Editor = defineComponent(() => {
    const own = useGuardedSave({ name: () => 'Reading', item: () => item, isValid: () => true, save })
    press = own.processSave
    const write = (value?: number | string | null) => (item.reading = value)
    const field = () => h(InputNumber, { format: 'n', modelValue: item.reading, 'onUpdate:modelValue': write })
    return () => h('form', own.guarded, field())
  })
  const saveAround = vi.fn()
  let pressAround = async () => {}
  const Around = defineComponent(() => {
    const own = useGuardedSave({ name: () => 'Usage', item: () => ({}), isValid: () => true, save: saveAround })
    pressAround = own.processSave
    return () => h(Editor)
  })
  const field = mount(Around).get('input')
  await field.setValue('1-2')
  await field.trigger('focusout')
  // The form itself answers that it is valid, so the refusal comes from the set of faulty fields.
  // The Save around saves the inner form first and fails with its name in front, so neither save
  // function runs.
  await expect(press()).rejects.toThrow('Please resolve all errors')
  await expect(pressAround()).rejects.toThrow('Reading:')
  expect([field.element.value, save.mock.calls, saveAround.mock.calls]).toEqual(['1-2', [], []])
  const mayLeave = mayLeaveAll()
  await flushPromises()
  answerQuestion(false)
  expect(await mayLeave).toBe(false)

  await field.setValue('12,5')
  // Only the outer Save is pressed, yet both functions run once, because the inner form still has
  // a change from null to 12.5.
  await pressAround()
  expect([item.reading, save.mock.calls.length, saveAround.mock.calls.length]).toEqual([12.5, 1, 1])
})

it.each([
  ['goes on once it is done', true, async () => {}],
  ['stays with what they have typed if it fails', false, () => Promise.reject(new Error('The books are closed'))],
])('whoever is asked while a save is on its way %s', async (_, leaves, answer) => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const item = reactive({ notes: '' })
  let end = () => {}
  // The answer is made only when end runs, so the rejection doesn't exist before the save is
  // waiting for it.
  const save = () => new Promise<void>((resolve) => (end = () => resolve(answer())))
  let press = async () => {}
  const Editor = defineComponent(() => {
    const own = useGuardedSave({ name: () => 'Note', item: () => item, isValid: () => true, save })
    press = own.processSave
    return () => h('form', own.guarded)
  })
  await mount(Editor).trigger('keydown')
  item.notes = 'Squeaks'
  const saved = press().catch(() => {})
  // Save is reached only after the unfinished work and a tick. Without this wait, end would still
  // be the empty placeholder.
  await flushPromises()
  const mayLeave = mayLeaveAll()
  await flushPromises()
  expect(questions).toHaveLength(1)
  end()
  await saved
  expect(await mayLeave).toBe(leaves)
  // Nobody has answered: the end of the save itself has settled the question and taken it away.
  expect(questions).toEqual([])
})
