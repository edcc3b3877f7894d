/*
 * Checks that a late component gives way to the failure notice and still takes its place on
 * arrival.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { type Component, h } from 'vue'
import { expect, it, vi } from 'vitest'
import { lateComponent } from './lateComponent'
import { LOADING_PATIENCE } from './loadInTime'

it('says after a while that a component has not come, and shows it if it comes at last', async () => {
  // Fake timers have to be in place before mounting, which starts the delay.
  vi.useFakeTimers()
  // The loader, called on mounting, puts the real resolve here.
  let arrive: (file: { default: Component }) => void = () => {}
  const board = lateComponent<Component>(() => new Promise((resolve) => (arrive = resolve)))
  const screen = mount({ render: () => h(board) })
  await vi.advanceTimersByTimeAsync(LOADING_PATIENCE)
  vi.useRealTimers()
  expect(screen.get('button').text()).toBe('Reload')

  arrive({ default: () => h('p', 'The board') })
  await flushPromises()
  expect(screen.text()).toBe('The board')
})
