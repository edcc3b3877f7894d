/*
 * Checks that a SideWindow asks each form it holds before it closes, and that one refusal is
 * enough to keep it open.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { inject, ref } from 'vue'
import { cardHostKey } from '../core/contexts'
import SideWindow from './SideWindow.vue'

it('stays open while what it holds does not agree to go, and asks nothing that is gone', async () => {
  setActivePinia(createPinia())
  const isOpen = ref(true)
  // One form for each answer: the first agrees, the second refuses.
  const answers = ref([true, false])
  const Form = {
    props: { answer: Boolean },
    setup(props: { answer: boolean }) {
      // `beforeClose` returns a function that withdraws the question; a click on the form calls
      // it.
      const removeQuestion = inject(cardHostKey)?.beforeClose?.(() => props.answer)
      return { removeQuestion }
    },
    template: '<button class="form" @click="removeQuestion">Form</button>',
  }
  mount(
    {
      components: { Form, SideWindow },
      setup: () => ({ isOpen, answers }),
      template: `<SideWindow v-model="isOpen" title="Report"><Form v-for="answer in answers" :answer /></SideWindow>`,
    },
    { attachTo: document.body },
  )
  await flushPromises()
  const press = async (button: string) => {
    const found = document.querySelectorAll<HTMLElement>(button)
    // Takes the last match, which for `.form` is the one that refuses. Once its question is
    // withdrawn, only the agreeing form is asked, and the window closes.
    found[found.length - 1].click()
    await flushPromises()
  }
  await press('[aria-label=Close]')
  expect(isOpen.value).toBe(true)
  await press('.form')
  await press('[aria-label=Close]')
  expect(isOpen.value).toBe(false)
})
