/*
 * Checks which commands a FootBar shows, which it puts behind "More", and in which order. Nothing
 * is laid out in the test DOM, so `mountBar` fakes the width of the elements and calls the resize
 * callback by hand. `isAllowed` lets the Estimate command appear after mounting, which the bar has
 * to notice without another resize.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import CommandLink from './CommandLink.vue'
import FootBar from './FootBar.vue'

const estimate = vi.fn()
const isAllowed = ref(false)
/** Shows nothing until it has read whether it may. */
const Estimate = {
  components: { CommandLink },
  setup: () => ({ estimate, isAllowed }),
  template: `<CommandLink v-if="isAllowed" label="Estimate" :action="estimate" />`,
}
/**
 * Covers what a bar may hold: plain commands, one from a `v-for` that may draw nothing yet, and
 * one that a `v-if` leaves out.
 */
const Commands = {
  components: { CommandLink, Estimate, FootBar },
  setup: () => ({ run: () => {} }),
  template: `
    <FootBar label="Commands">
      <CommandLink destructive label="Delete" :action="run" />
      <CommandLink label="Order" :action="run" />
      <component :is="command" v-for="command in ['Estimate']" :key="command" />
      <CommandLink v-if="false" label="Copy" :action="run" />
      <CommandLink main label="Save" :action="run" />
    </FootBar>`,
}

beforeEach(() => {
  setActivePinia(createPinia())
  isAllowed.value = false
})

async function mountBar(width: number) {
  // Each element reports this same width, whatever it holds.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(width)
  let resize = () => {}
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe = vi.fn()
      disconnect = vi.fn()
      /**
       * Keeps the callback, as the stub never calls it. The stub has to be in place before
       * mounting, when the bar creates its observer.
       */
      constructor(onResize: typeof resize) {
        resize = onResize
      }
    },
  )
  const bar = mount(Commands, { attachTo: document.body })
  resize()
  await nextTick()
  // Skips places that are hidden or empty, such as that of Estimate before it is allowed.
  const places = () =>
    bar
      .findAll('.bar-place')
      .filter((place) => place.isVisible() && place.text())
      .map((place) => place.text())
  return { bar, places }
}

it('leaves no hole for a command that shows later', async () => {
  const { places } = await mountBar(1200)
  expect(places()).toEqual(['Delete', 'Order', 'Save'])
  isAllowed.value = true
  await nextTick()
  expect(places()).toEqual(['Delete', 'Order', 'Estimate', 'Save'])
})

it('offers behind "More" what does not fit, and never a single command', async () => {
  const { bar, places } = await mountBar(390)
  expect(places()).toEqual(['Delete', 'Order', 'Save'])
  isAllowed.value = true
  await nextTick()
  // Three commands fit into 390, four don't. "More" needs a place itself, so two have to go:
  // Estimate and Delete. Save, the main command, stays last.
  expect(places()).toEqual(['Order', 'More', 'Save'])

  await bar.get('[aria-haspopup=menu]').trigger('click')
  await flushPromises()
  const entries = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')]
  // The destructive command comes last in the menu, though it is first in the bar.
  expect(entries.map(({ textContent }) => textContent)).toEqual(['Estimate', 'Delete'])
  entries[0].click()
  expect(estimate).toHaveBeenCalledOnce()
})
