/*
 * Follows one float through the overlay host, on mobile and elsewhere. The boards, with one float
 * already stored, are fetched before the host is mounted, and nothing may show at first. A float
 * added afterwards must show, and go when the component inside it closes its host. The stored
 * settings are then compared with the first ones, so opening a float must not save it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { defineComponent, h, inject } from 'vue'
import { cardHostKey } from '../core/contexts'
import { registerComponents } from '../core/registry'
import { useCards } from '../core/stores/cards'
import { useDashboards } from '../core/stores/dashboards'
import { useDevice } from '../core/stores/device'
import { signInWithSettings, storedValues } from '../core/userSetting.fixture'
import OverlayHost from './OverlayHost.vue'

/**
 * A click calls the close function of the injected host. The contentId in the text tells the
 * stored float, 1, from the added one, 2.
 */
const Question = defineComponent({
  props: { parameters: { type: Object, required: true } },
  setup(props) {
    const host = inject(cardHostKey)
    return () => h('button', { id: 'answer', onClick: host?.close }, `Question ${props.parameters.contentId}`)
  },
})

it.each([true, false])(
  'shows what was opened now until it closes, and leaves the boards as they are',
  async (isMobile) => {
    vi.useFakeTimers()
    setActivePinia(createPinia())
    useDevice().isMobile = isMobile
    registerComponents({ Question: async () => ({ default: Question }) })
    const container = { rows: [{ columns: [{ view: { name: 'Question' } }] }] }
    vi.spyOn(useCards(), 'fetchCard').mockImplementation(async (name) => ({ name, title: name, container }))
    const boards = [
      { name: 'Default', cards: [{ name: 'costs' }], floats: [{ name: 'kept', parameters: { contentId: 1 } }] },
    ]
    signInWithSettings({ dashboards: boards })
    const dashboards = useDashboards()
    await dashboards.fetchDashboards(isMobile)
    mount(OverlayHost, { attachTo: document.body })
    await flushPromises()
    expect(document.querySelector('#answer')).toBeNull()

    await dashboards.addFloatToCurrentDashboard({ name: 'asked', parameters: { contentId: 2 } })
    // The fake clock does not move by itself, so it runs before and after the wait for imports: a
    // component that arrives late can set new timers.
    await vi.runAllTimersAsync()
    await vi.dynamicImportSettled()
    await vi.runAllTimersAsync()
    const shown = document.querySelectorAll<HTMLElement>('#answer')
    expect([...shown].map(({ textContent }) => textContent)).toEqual(['Question 2'])

    shown[0].click()
    await vi.runAllTimersAsync()
    expect(document.querySelector('#answer')).toBeNull()
    expect(storedValues().dashboards).toMatchObject(boards)
    expect(storedValues().dashboards[0].floats).toHaveLength(1)
  },
)
