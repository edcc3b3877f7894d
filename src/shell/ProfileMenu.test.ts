/*
 * Signs out through the profile menu while the revocation is still under way, lets somebody else
 * sign in, and only then has the revocation fail. The late failure must neither move the new
 * person off their page nor show them a message.
 */
import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createRouter, createWebHashHistory } from 'vue-router'
import { toasts } from '../core/messages'
import { useAuth } from '../core/stores/auth'
import { useTimeClock } from '../core/stores/timeClock'
import ProfileMenu from './ProfileMenu.vue'

it('keeps the authorization server’s answer to a sign-out from whoever has signed in since', async () => {
  setActivePinia(createPinia())
  useTimeClock().isKnown = true
  const auth = useAuth()
  vi.spyOn(auth, 'leave').mockResolvedValue()
  let refuse = () => {}
  // The executor runs at once, so refuse already holds the rejection when the menu asks for this
  // promise, which stays pending until the test calls it.
  vi.spyOn(auth, 'whenRevoked').mockReturnValue(new Promise((_, reject) => (refuse = () => reject(new Error('away')))))
  const page = { template: '' }
  const routes = ['/', '/login', '/mobile'].map((path) => ({ path, component: page }))
  const router = createRouter({ history: createWebHashHistory(), routes })
  document.body.innerHTML = '<button data-button-type="profile" />'
  const props = { modelValue: true, buttonType: 'profile' }
  mount(ProfileMenu, { props, global: { plugins: [router] }, attachTo: document.body })
  await flushPromises()

  const [signOut] = new DOMWrapper(document.body).findAll('.q-item').filter((item) => item.text() === 'Sign out')
  await signOut.trigger('click')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/login'))
  // The new token and page must be in place before the refusal, or the test would only cover a
  // failure that still concerns the person who left.
  auth.token = 'of the next'
  await router.push('/mobile')
  refuse()
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/mobile')
  expect(toasts).toEqual([])
})
