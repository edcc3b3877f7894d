/*
 * Mounts OverlayHost with its real stores and plays a person who opens, moves, closes and prints
 * things in it. Floats go in through the dashboards store, the host draws them from there, and the
 * tests read the result from the document and from the store's `floats`. Cards come from a mocked
 * `fetchCard` and hold the `Question` component, whose consent to closing hangs on the shared
 * `mayClose`. Time is faked, so each step needs `settle` or an explicit advance of the clock
 * before anything is checked.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, type FunctionalComponent, h, inject } from 'vue'
import { cardHostKey } from '../../core/contexts'
import { openWindow } from '../../core/phone/windows'
import { registerComponents } from '../../core/registry'
import { toasts } from '../../core/messages'
import { useApp } from '../../core/stores/app'
import { useCards } from '../../core/stores/cards'
import { useDashboards } from '../../core/stores/dashboards'
import { useDevice } from '../../core/stores/device'
import OverlayHost from './OverlayHost.vue'

vi.mock('../../core/phone/windows')

/**
 * The answer of each `Question`, read when it is asked and not when it is mounted, so a test can
 * change it while a window is open. `beforeEach` does not reset it: a test that sets it to false
 * has to end with true.
 */
let mayClose = true

/**
 * Stands for the content of a card. It registers its question with the host that holds it, and a
 * click on it asks that host to close. Its text carries the `contentId`, by which `shown` tells
 * the cards apart.
 */
const Question = defineComponent({
  props: { parameters: { type: Object, default: null } },
  setup(props) {
    const host = inject(cardHostKey)
    host?.beforeClose?.(() => mayClose)
    return () => h('button', { class: 'answer', onClick: host?.close }, `Question ${props.parameters?.contentId}`)
  },
})

/**
 * The `x` lies far outside the page on purpose. With a page 1024 wide and a window of 500, the
 * place nearest to it is 524.
 */
const kept = { name: 'kept', title: 'Kept', x: 5000, y: 40, w: 500, h: 450, parameters: { contentId: 1 } }
/**
 * Its card names the view `Unknown`, for which no component is registered, so this window holds
 * nothing that could object to closing.
 */
const gone = { name: 'gone', title: 'Gone', x: 0, y: 0 }

/**
 * Timers may start an import, and what has been imported may start timers again: hence the second
 * run.
 */
const settle = async () => {
  await vi.runAllTimersAsync()
  await vi.dynamicImportSettled()
  await vi.runAllTimersAsync()
}
/**
 * The name goes into the selector without quotes, so it has to be a single word.
 */
const windowNamed = (name: string) => document.querySelector<HTMLElement>(`[role=dialog][aria-label=${name}]`)
const shown = () => [...document.querySelectorAll('.answer')].map(({ textContent }) => textContent)
/**
 * A missing window or button is passed over silently; the checks after the press have to show that
 * it worked.
 */
const press = (name: string, button: string) =>
  windowNamed(name)?.querySelector<HTMLElement>(`[title=${button}]`)?.click()

/**
 * Sets the device before mounting, so that the host starts in the right layout. A phone starts
 * without floats, a desktop with `kept` and then `gone`, added one after the other to keep that
 * order.
 */
async function open(isMobile: boolean, props = {}) {
  Object.assign(useDevice(), { isMobile, isDesktop: !isMobile })
  const dashboards = useDashboards()
  const host = mount(OverlayHost, { attachTo: document.body, props })
  for (const float of isMobile ? [] : [kept, gone]) await dashboards.addFloatToCurrentDashboard(float)
  await settle()
  return { host, dashboards }
}

beforeEach(() => {
  // `settle` relies on the fake timers. The new Pinia has to be active before `useCards` is
  // called, or the spy would sit on the store of an earlier test.
  vi.useFakeTimers()
  setActivePinia(createPinia())
  registerComponents({ Question: async () => ({ default: Question }) })
  vi.spyOn(useCards(), 'fetchCard').mockImplementation(async (name) => {
    const view = { name: name === 'gone' ? 'Unknown' : 'Question' }
    return { name, title: name, container: { rows: [{ columns: [{ view }] }] } }
  })
})

it('fills a phone with what was opened last', async () => {
  const { dashboards } = await open(true)
  await dashboards.addFloatToCurrentDashboard({ name: 'first', parameters: { contentId: 2 } })
  await dashboards.addFloatToCurrentDashboard({ name: 'second', parameters: { contentId: 3 } })
  await settle()
  expect(shown()).toEqual(['Question 3'])

  // Closing the second card uncovers the first, and closing that leaves nothing: "Question 3",
  // "Question 2", none.
  for (const remaining of [['Question 2'], []]) {
    document.querySelector<HTMLElement>('.answer')?.click()
    await settle()
    expect(shown()).toEqual(remaining)
  }
})

it('shows each float of a desktop in a window inside the page, the one used last in front', async () => {
  const { dashboards } = await open(false)
  expect(shown()).toEqual(['Question 1'])
  expect(windowNamed('Gone')?.textContent).toContain('not available any more')
  const frame = windowNamed('Kept')?.querySelector<HTMLElement>('.window')
  expect(frame?.style.left).toBe(`${innerWidth - 500}px`)

  const layer = (name: string) => Number(windowNamed(name)?.style.zIndex)
  for (const [used, other] of [
    ['Kept', 'Gone'],
    ['Gone', 'Kept'],
  ]) {
    // Focus alone has to bring a window to the front. Doing it for both in turn shows that the
    // order follows the use, not the order of opening.
    windowNamed(used)?.querySelector<HTMLElement>('button')?.focus()
    await flushPromises()
    expect(layer(used)).toBeGreaterThan(layer(other))
  }

  press('Gone', 'Close')
  await settle()
  expect(dashboards.floats).toMatchObject([{ name: 'kept' }])
})

it('stays open until what it holds agrees to go', async () => {
  const { dashboards } = await open(false)
  const names = () => dashboards.floats.map(({ name }) => name)
  // The mock is shared by the whole module, so calls from earlier tests would count here.
  vi.mocked(openWindow).mockClear()
  mayClose = false
  // Moving a float to a browser window closes it here as well, so "Popup" has to ask too, before
  // anything opens.
  for (const button of ['Close', 'Popup']) press('Kept', button)
  await settle()
  expect(openWindow).not.toHaveBeenCalled()
  expect(names()).toContain('kept')

  mayClose = true
  press('Kept', 'Close')
  await settle()
  expect(names()).not.toContain('kept')
})

it.each([
  ['phone', true],
  ['desktop', false],
])('closes only the window in front with Escape, and asks it first, on a %s', async (_device, isMobile) => {
  const { dashboards } = await open(isMobile)
  // Gives the phone the same two floats that `open` gives a desktop, so that both count down from
  // 2.
  if (isMobile) for (const name of ['kept', 'gone']) await dashboards.addFloatToCurrentDashboard({ name })
  await settle()
  const pressEscape = () => {
    const key = { key: 'Escape', keyCode: 27, bubbles: true }
    // Looked up anew at each press, as the window used before may be gone. Both `keydown` and
    // `keyup` are sent, like a real key press.
    const place = [...document.querySelectorAll('.window')].at(-1)
    for (const type of ['keydown', 'keyup']) place?.dispatchEvent(new KeyboardEvent(type, key))
    return settle()
  }
  // The first Escape closes `gone`, which asks nothing; `kept` then refuses once and agrees the
  // next time. Had one press closed both, or the wrong one, the count would not stay at 1 in the
  // second step.
  for (const [agrees, remaining] of [
    [true, 1],
    [false, 1],
    [true, 0],
  ] as const) {
    mayClose = agrees
    await pressEscape()
    expect(dashboards.floats).toHaveLength(remaining)
  }
})

it('keeps the keyboard out of the windows while the menu covers them', async () => {
  const { host } = await open(false, { inert: true })
  expect(windowNamed('Kept')?.inert).toBe(true)

  await host.setProps({ inert: false })
  expect(windowNamed('Kept')?.inert).toBe(false)
})

it('keeps where a window was moved to, unless it is pinned', async () => {
  const { dashboards } = await open(false)
  const title = windowNamed('Kept')?.querySelector('h2')
  const moveLeft = async () => {
    title?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft', bubbles: true }))
    await settle()
    return dashboards.floats[0].x
  }
  const moved = await moveLeft()
  // The move has to start from where the window is shown, not from the wanted 5000, which would
  // still leave it beyond the edge.
  expect(moved).toBeLessThan(innerWidth - 500)

  press('Kept', 'Pin')
  await flushPromises()
  expect(await moveLeft()).toBe(moved)
})

it('moves a float to a browser window of its own, unless that is blocked', async () => {
  const { dashboards } = await open(false)
  // `null` is what a blocked window gives. The float must then stay, or its content would be lost
  // from both places.
  vi.mocked(openWindow).mockReturnValueOnce(null)
  press('Kept', 'Popup')
  await settle()
  expect(dashboards.floats).toHaveLength(2)

  // A window that opens but reports nothing: the float leaves the page as soon as there is a
  // window.
  vi.mocked(openWindow).mockReturnValueOnce({ close() {}, onLoadStart() {}, onLoadError() {}, onExit() {} })
  press('Kept', 'Popup')
  await settle()
  expect(openWindow).toHaveBeenLastCalledWith(
    '#/mobile/cards/kept/eyJjb250ZW50SWQiOjF9',
    expect.any(String),
    expect.any(String),
  )
  expect(dashboards.floats).toMatchObject([{ name: 'gone' }])
})

// Each row names a component to print, whether it reports `printed`, and the reasons the person
// gets to read. Only success stays silent.
it.each([
  ['draws until it is printed', 'Printout', true, []],
  ['gives up when it never ends', 'Printout', false, ['The service does not answer.']],
  ['says when it can not be loaded', 'Broken', false, [expect.stringContaining('reload the page')]],
  ['says when it never comes', 'Lost', false, [expect.stringContaining('reload the page')]],
  ['says when nobody knows how', 'Unknown', false, ['This can not be printed.']],
])('%s', async (_, name, isPrinted, reasons) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Emptied in place, as the array is shared with the code that adds to it.
  toasts.length = 0
  const Printout: FunctionalComponent<{ text: string }, { printed: [] }> = ({ text }, { emit }) =>
    h('button', { class: 'printout', onClick: () => emit('printed') }, text)
  // A functional component declares these on the function itself. Without `emits`, Vue would put
  // the listener for `printed` on the button as an attribute.
  Printout.props = ['text']
  Printout.emits = ['printed']
  // The two ways in which loading fails: `broken` rejects at once, while `lost` never settles, so
  // only a time limit can end it.
  const broken = () => Promise.reject(new Error('No connection'))
  const lost = () => new Promise<never>(() => {})
  registerComponents({ Printout: async () => ({ default: Printout }), Broken: broken, Lost: lost })
  mount(OverlayHost, { attachTo: document.body })

  useApp().print(name, { text: 'Label' })
  // Lets the component load and draw before it is clicked. The other cases get another 60 seconds,
  // by which time the host must have given up.
  await vi.advanceTimersByTimeAsync(1_000)
  if (isPrinted) document.querySelector<HTMLElement>('.printout')?.click()
  else await vi.advanceTimersByTimeAsync(60_000)
  // However printing ends, the request has to be cleared.
  expect(useApp().printEvent).toBeNull()
  expect(toasts.flatMap((toast) => toast.reasons)).toEqual(reasons)
})
