import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useDevice } from './device'
import { useKeyboardEvents } from './keyboardEvents'

const keydown = (key: string, held: KeyboardEventInit = {}) =>
  new KeyboardEvent('keydown', { key, cancelable: true, ...held })

beforeEach(() => setActivePinia(createPinia()))

it('records each key once, however often people sign in', () => {
  const keyboard = useKeyboardEvents()
  keyboard.init()
  keyboard.init()
  for (const key of 'abcdef') document.dispatchEvent(keydown(key))
  document.dispatchEvent(keydown('f', { repeat: true }))
  expect(keyboard.keyEvents.map(({ key }) => key)).toEqual(['f', 'e', 'd', 'c', 'b'])
})

it.each([
  ['Mac OS', 's', { metaKey: true }, true],
  ['Mac OS', 's', { ctrlKey: true }, false],
  ['Windows', 's', { ctrlKey: true }, true],
  ['Windows', 'K', { ctrlKey: true, shiftKey: true }, false],
  ['Windows', 'a', { ctrlKey: true }, false],
])('on %s takes %s with %j from the browser: %s', (name, key, held, taken) => {
  useDevice().device = { os: { name, version: undefined } }
  useKeyboardEvents().init()
  const event = keydown(key, held)
  useKeyboardEvents().pushKeyEvent(event)
  expect(event.defaultPrevented).toBe(taken)
})
