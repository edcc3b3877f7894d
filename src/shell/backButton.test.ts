/*
 * Presses the back button through a real router with hash history, and counts how often it asks to
 * leave.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { createRouter, createWebHashHistory } from 'vue-router'
import { backButton } from './backButton'

it('asks to leave when going back led nowhere, not when the person has opened the screen again', async () => {
  const routes = [{ path: '/:screen', component: { template: '<i />' } }]
  const router = createRouter({ history: createWebHashHistory(), routes })
  const leave = vi.fn()
  const press = backButton(router, leave)
  const shows = (path: string) => vi.waitFor(() => expect(router.currentRoute.value.path).toBe(path))

  await router.push('/menu')
  // In the second round /task is also the path of the last press. Only because opening it anew
  // forgets that path does the press go back instead of leaving.
  for (let opened = 1; opened <= 2; opened++) {
    await router.push('/task')
    press()
    await shows('/menu')
  }
  expect(leave).not.toHaveBeenCalled()

  press()
  await flushPromises()
  press()
  expect(leave).toHaveBeenCalledTimes(1)
})
