/*
 * Sends key events to the document and checks what the store records of them, and that it never
 * cancels them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useDevice } from './device'
import { useKeyboardEvents } from './keyboardEvents'

/**
 * Has to be cancelable, or defaultPrevented would stay false whatever a listener did.
 */
const keydown = (key: string, held: KeyboardEventInit = {}) =>
  new KeyboardEvent('keydown', { key, cancelable: true, ...held })

beforeEach(() => setActivePinia(createPinia()))

it('records each key once, however often people sign in', () => {
  const keyboard = useKeyboardEvents()
  keyboard.init()
  // A second listener would record every key twice.
  keyboard.init()
  for (const key of 'abcdef') document.dispatchEvent(keydown(key))
  document.dispatchEvent(keydown('f', { repeat: true }))
  // Newest first and at most five: 'a' has dropped out, and the repeated 'f' was not added.
  expect(keyboard.keyEvents.map(({ key }) => key)).toEqual(['f', 'e', 'd', 'c', 'b'])
})

it.each([
  ['Mac OS', 's', { metaKey: true }, true],
  ['Mac OS', 's', { ctrlKey: true }, false],
  ['Windows', 's', { ctrlKey: true }, true],
  ['Windows', 'k', { metaKey: true }, false],
])('on %s reads %s with %j as a shortcut: %s, and leaves it to the browser', (name, key, held, modifierKey) => {
  // Set before init, which reads the system's name once and decides whether Meta or Ctrl counts.
  useDevice().device = { os: { name, version: undefined } }
  useKeyboardEvents().init()
  const event = keydown(key, held)
  document.dispatchEvent(event)
  expect(useKeyboardEvents().latestKeyEvent).toMatchObject({ key, modifierKey })
  expect(event.defaultPrevented).toBe(false)
})
