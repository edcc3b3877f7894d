/*
 * Draws the page header for a tablet and for other devices, and reads its buttons by their labels
 * in the order of the document. It then changes the toolbar and time clock stores while the page
 * is mounted, and expects the same buttons to follow without a new mount.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { QLayout } from 'quasar'
import { beforeEach, expect, it } from 'vitest'
import { h, nextTick } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useDevice } from '../core/stores/device'
import { useTimeClock } from '../core/stores/timeClock'
import { useToolbar } from '../core/stores/toolbar'
import PageView from './PageView.vue'

beforeEach(() => setActivePinia(createPinia()))

it.each([
  [true, ['Timeclock', 'Notifications', 'Profile']],
  [false, ['Timeclock', 'Profile']],
])('has a bell of its own only on a tablet, and says who is clocked in: %s', async (isTablet, names) => {
  useDevice().isTablet = isTablet
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: { template: '<i />' } }],
  })
  // Quasar's page and header components need a QLayout around them, so PageView is drawn in the
  // slot of one.
  const page = mount(QLayout, {
    slots: { default: () => h(PageView) },
    global: { plugins: [router] },
    attachTo: document.body,
  })
  await nextTick()
  const buttons = () => page.findAll('[data-button-type]').map((button) => button.attributes('aria-label'))
  expect(buttons()).toEqual(names)
  expect(page.find('.q-badge').exists()).toBe(false)

  const clickHandler = () => {}
  await useToolbar().addActionButton({ button: { name: 'Filter', icon: '', clickHandler, dataButtonType: 'filter' } })
  useTimeClock().currentTimeSegment = { startTime: new Date(), endTime: null, timeManagerId: 1 }
  await nextTick()
  // The added button comes first, and slice(1) drops the plain Timeclock label: on a tablet that
  // gives Filter, the clocked-in label, Notifications, Profile.
  expect(buttons()).toEqual(['Filter', 'Timeclock, clocked in', ...names.slice(1)])
})
