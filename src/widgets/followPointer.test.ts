/*
 * Presses a button before each test and sends pointer events to the window, where the followed
 * press listens. The mocks count how often a drag is lifted, followed and ended.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { followPointer } from './followPointer'

const held = document.createElement('button')
held.setPointerCapture = vi.fn()
// Keeps keydown from bubbling to the window, so Escape is heard only because followPointer listens
// in the capture phase.
held.addEventListener('keydown', (event) => event.stopPropagation())
const drag = { lift: vi.fn(), follow: vi.fn(), end: vi.fn() }
const pointer = (type: string, clientX: number, pointerId = 1) =>
  window.dispatchEvent(new PointerEvent(type, { clientX, pointerId }))

beforeEach(() => {
  vi.resetAllMocks()
  document.body.append(held)
  followPointer(new PointerEvent('pointerdown', { clientX: 100, pointerId: 1, isPrimary: true }), held, drag)
})
// Ends a press that a test may have left open, or its listeners would stay on the window for the
// next one.
afterEach(() => void pointer('pointercancel', 0))

it('takes a hand that is not quite still for a press', () => {
  pointer('pointermove', 105)
  // Far enough for a drag, but from pointer 2, whereas the press belongs to pointer 1.
  pointer('pointermove', 300, 2)
  pointer('pointerup', 105)
  expect([drag.lift, drag.follow, drag.end].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 0])
})

it.each<[string, boolean, () => unknown]>([
  ['is let go of', true, () => pointer('pointerup', 180)],
  [
    'is given up with Escape',
    false,
    () => held.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })),
  ],
  ['is taken away by the browser', false, () => pointer('pointercancel', 180)],
  ['goes with its screen', false, () => held.remove()],
])('ends once, when what is dragged %s', async (_, isDropped, end) => {
  // 80 pixels from the press exceed the limit of 6, so lift and the first follow run within this
  // event.
  pointer('pointermove', 180)
  expect(drag.lift).toHaveBeenCalledTimes(1)
  expect(drag.follow.mock.lastCall?.[0].clientX).toBe(180)
  end()
  // Removal fires no event: the next animation frame finds the button disconnected, hence the
  // wait.
  await vi.waitFor(() => expect(drag.end).toHaveBeenCalledExactlyOnceWith(isDropped))
  pointer('pointermove', 300)
  pointer('pointerup', 300)
  expect(drag.lift).toHaveBeenCalledTimes(1)
  expect(drag.end).toHaveBeenCalledTimes(1)
})
