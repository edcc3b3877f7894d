/*
 * Mounts the layout with an in-memory router and lets its menu emit choices, then reads the route
 * and the toasts. Cards come from the mocked store, so the tests decide whether and when each one
 * arrives.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { toasts } from '../core/messages'
import { connectRouter, navigate } from '../core/navigation'
import { useCards } from '../core/stores/cards'
import type { CardDefinition } from '../core/views'
import MainLayout from './MainLayout.vue'
import Navigation from './menu/Navigation.vue'

const card = (name: string): CardDefinition => ({ name, title: name, container: { rows: [] } })

async function open() {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:path(.*)*', component: { template: '<i />' } }],
  })
  connectRouter(router)
  await router.push('/mobile/help')
  const menu = mount(MainLayout, { attachTo: document.body, global: { plugins: [router] } }).getComponent(Navigation)
  const choose = (name: string) => menu.vm.$emit('navigate', { name, title: name })
  return { choose, router, path: () => router.currentRoute.value.path }
}

beforeEach(() => setActivePinia(createPinia()))

it('opens the card of the chosen entry, and stays with a message when it may not be opened', async () => {
  const { choose, path } = await open()
  choose('users')
  await flushPromises()
  expect(toasts.pop()?.text).toBe('users not allowed')
  expect(path()).toBe('/mobile/help')

  vi.spyOn(useCards(), 'fetchCard').mockResolvedValue(card('assets-list'))
  choose('assets-list')
  await flushPromises()
  expect(path()).toBe('/mobile/cards/assets-list')

  const anew = vi.spyOn(navigate, 'anew')
  // The path is already that of this card, so the route can't show a second choice; the call to
  // anew does.
  choose('assets-list')
  await flushPromises()
  expect(anew).toHaveBeenCalledWith('assets-list')
})

it('drops a card that arrives after another choice or another way taken', async () => {
  const { choose, router, path } = await open()
  // Holds the resolver of each requested card by name, which lets the test answer requests out of
  // order.
  const arrive = new Map<string, () => void>()
  vi.spyOn(useCards(), 'fetchCard').mockImplementation(
    (name) => new Promise((resolve) => arrive.set(name, () => resolve(card(name)))),
  )
  choose('slow')
  choose('fast')
  arrive.get('fast')?.()
  await flushPromises()
  // The older request is answered last. If arrival decided, the path would end at slow, though
  // fast was chosen after it.
  arrive.get('slow')?.()
  await flushPromises()
  expect(path()).toBe('/mobile/cards/fast')

  choose('late')
  // Here no second card is chosen: a route change alone must make the pending one obsolete.
  await router.push('/mobile/settings')
  arrive.get('late')?.()
  await flushPromises()
  expect(path()).toBe('/mobile/settings')
})
