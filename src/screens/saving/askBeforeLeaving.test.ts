/*
 * Mounts a component that always has unsaved changes, so that only `token` and `interrupted`
 * decide whether `beforeunload` is held up. With nobody interrupted it counts whether someone is
 * signed in; otherwise there must be no token, or one with the same username.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { useAuth } from '../../core/stores/auth'
import { askBeforeLeaving } from './askBeforeLeaving'

const tokenOf = (username: string) => `e30.${btoa(JSON.stringify({ username }))}.s`

it.each([
  ['whoever is signed in', 'token', null, true],
  ['whoever has been interrupted', null, 'jsmith', true],
  ['whoever is back, but could not go on yet', tokenOf('jsmith'), 'jsmith', true],
  ['nobody who takes the place of somebody interrupted', tokenOf('other'), 'jsmith', false],
  ['nobody who has signed out', null, null, false],
])('warns %s that the page holds unsaved changes', (_, token, interrupted, isWarned) => {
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
  // Unless it is cancelable, `preventDefault` would leave `defaultPrevented` false.
  const reload = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(reload)
  expect(reload.defaultPrevented).toBe(isWarned)
})
