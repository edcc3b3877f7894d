/*
 * Mounts the button with a step that is not started and presses it under fake timers, to show that
 * a press soon after the start does not count.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { begun } from './progress'
import TaskInteractiveListButton from './TaskInteractiveListButton.vue'

beforeEach(() => setActivePinia(createPinia()))

it('completes a step only for whoever has seen that it is started', async () => {
  vi.useFakeTimers()
  const item = { startDateTime: null, isCompleted: false, completedDateTime: null }
  const action = vi.fn(() => button.setProps({ item: { ...item, ...begun() } }))
  const button = mount(TaskInteractiveListButton, { props: { item, name: 'Brake Lines', action } })
  // Waits add up: the press at 900 ms leaves the count at 1, the one at 1100 ms makes it 2.
  for (const [wait, presses] of [
    [0, 1],
    [900, 1],
    [200, 2],
  ]) {
    await vi.advanceTimersByTimeAsync(wait)
    await button.trigger('click')
    await flushPromises()
    expect(action).toHaveBeenCalledTimes(presses)
  }
})
