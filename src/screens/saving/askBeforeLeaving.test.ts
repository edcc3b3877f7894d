import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { useAuth } from '../../core/stores/auth'
import { askBeforeLeaving } from './askBeforeLeaving'

it.each([
  ['is signed in', 'token', null, true],
  ['has been interrupted', null, 'jsmith', true],
  ['takes the place of somebody interrupted', 'token', 'jsmith', false],
  ['has signed out', null, null, false],
])('warns whoever %s that the page holds unsaved changes', (_, token, interrupted, isWarned) => {
  setActivePinia(createPinia())
  Object.assign(useAuth(), { token, interrupted })
  mount(
    defineComponent(() => {
      askBeforeLeaving(
        () => true,
        () => {},
      )
      return () => null
    }),
  )
  const reload = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(reload)
  expect(reload.defaultPrevented).toBe(isWarned)
})
