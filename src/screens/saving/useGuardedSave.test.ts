import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { answerQuestion, questions } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import InputNumber from '../../inputs/InputNumber.vue'
import { mayLeaveAll } from './askBeforeLeaving'
import { useGuardedSave } from './useGuardedSave'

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
  await editor.trigger('keydown')
  expect(await mayLeaveAll()).toBe(true)

  item.notes = 'Squeaks'
  await press().catch(() => {})
  const mayLeave = mayLeaveAll()
  await flushPromises()
  expect(questions).toHaveLength(Number(isAsked))
  if (isAsked) answerQuestion(true)
  expect(await mayLeave).toBe(true)
})

it('refuses a faulty entry by itself, also of a field outside forms', async () => {
  setActivePinia(createPinia())
  const item = reactive({ reading: null as number | string | null | undefined })
  const save = vi.fn()
  let press = async () => {}
  const Editor = defineComponent(() => {
    press = useGuardedSave({ name: () => 'Reading', item: () => item, isValid: () => true, save }).processSave
    const write = (value?: number | string | null) => (item.reading = value)
    return () => h(InputNumber, { format: 'n', modelValue: item.reading, 'onUpdate:modelValue': write })
  })
  const field = mount(Editor).get('input')
  await field.setValue('1-2')
  await field.trigger('focusout')
  await expect(press()).rejects.toThrow('Please resolve all errors')
  expect([field.element.value, save.mock.calls]).toEqual(['1-2', []])

  await field.setValue('12,5')
  await press()
  expect([item.reading, save.mock.calls.length]).toEqual([12.5, 1])
})

it.each([
  ['goes on once it is done', true, async () => {}],
  ['stays with what they have typed if it fails', false, () => Promise.reject(new Error('The books are closed'))],
])('whoever is asked while a save is on its way %s', async (_, leaves, answer) => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const item = reactive({ notes: '' })
  let end = () => {}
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
  await flushPromises()
  const mayLeave = mayLeaveAll()
  await flushPromises()
  expect(questions).toHaveLength(1)
  end()
  await saved
  expect(await mayLeave).toBe(leaves)
  expect(questions).toEqual([])
})
