/*
 * Puts a guarded note form into a card, inside a component that uses usePassingContent, and calls
 * the mayLeave of that component. The question travels up through the provided card host, so no
 * page or router is needed.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { answerQuestion, questions } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import CardView from '../cards/CardView.vue'
import { registerComponents } from '../../core/registry'
import { useGuardedSave } from './useGuardedSave'
import { usePassingContent } from './usePassingContent'

it('asks whoever has typed in a cell beside a list before the next record takes its place', async () => {
  setActivePinia(createPinia())
  vi.spyOn(useAuth(), 'isAuthenticated', 'get').mockReturnValue(true)
  const item = reactive({ notes: '' })
  const Note = defineComponent(() => {
    const { guarded } = useGuardedSave({ name: () => 'Note', item: () => item, isValid: () => true, save: () => {} })
    return () => h('form', guarded)
  })
  registerComponents({ Note: async () => ({ default: Note }) })
  // A placeholder until setup hands out the real one, which asks only what has registered below
  // this place, unlike mayLeaveAll.
  let mayLeave = async () => true
  const Place = defineComponent(() => {
    mayLeave = usePassingContent().mayLeave
    return () => h(CardView, { view: { name: 'Note' } })
  })
  // The registered component is loaded by an async function, so the form can't be found before the
  // promises are flushed.
  const host = mount(Place)
  await flushPromises()

  await host.get('form').trigger('focusin')
  expect(await mayLeave()).toBe(true)
  item.notes = 'Squeaks'
  const leaving = mayLeave()
  await flushPromises()
  expect(questions).toHaveLength(1)
  answerQuestion(false)
  expect(await leaving).toBe(false)
})
