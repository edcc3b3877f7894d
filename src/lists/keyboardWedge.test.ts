import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createKeyboardWedge } from './keyboardWedge'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  document.body.innerHTML = ''
})

/** Presses keys with 50 ms between them; a number is a further pause. */
function press(keys: (string | number)[], tag?: string) {
  const codes: string[] = []
  const handleKey = createKeyboardWedge((code) => codes.push(code))
  document.addEventListener('keydown', handleKey)
  const target = tag ? document.body.appendChild(document.createElement(tag)) : document.body
  for (const key of keys) {
    if (typeof key === 'string') target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    vi.advanceTimersByTime(typeof key === 'string' ? 50 : key)
  }
  document.removeEventListener('keydown', handleKey)
  return codes
}

it.each<[string, (string | number)[], string | undefined, string[]]>([
  ['a code, its blank included', ['a', 'Shift', 'B', ' ', '1', 'Enter'], undefined, ['aB 1']],
  ['two codes within a second', ['a', 'Enter', 'b', 'Enter'], undefined, ['a', 'b']],
  ['a code that follows a lone key', ['x', 1000, 'a', 'Enter'], undefined, ['a']],
  ['Enter alone as a code that could not be read', ['Enter'], undefined, ['']],
  ['Enter that comes too late likewise', ['a', 1000, 'Enter'], undefined, ['']],
  ['a code while a link has the focus', ['a', 'Enter'], 'a', ['a']],
  ['no Enter that presses a link', [' ', 'Enter'], 'a', []],
  ['nothing typed into a field', ['a', 'Enter'], 'input', []],
  ['nothing typed into a text area', ['a', 'Enter'], 'textarea', []],
])('reads %s', (_, keys, tag, codes) => {
  expect(press(keys, tag)).toEqual(codes)
})
