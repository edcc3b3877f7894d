/*
 * Sends key presses, spaced by a faked clock, through a wedge that listens on the document, and
 * compares the codes it hands over. A case gives the keys with their pauses and the page they land
 * on, since both decide what becomes of Enter.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createKeyboardWedge } from './keyboardWedge'

// Fakes the clock too, which the wedge reads through Date.now(): time passes there as press()
// moves it on.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  document.body.innerHTML = ''
})

/** Presses keys with 50 ms between them; a number is a further pause. */
function press(keys: (string | number)[], page = '') {
  const codes: string[] = []
  const handleKey = createKeyboardWedge((code) => codes.push(code))
  document.addEventListener('keydown', handleKey)
  document.body.innerHTML = page
  // The last element in document order, such as the button inside the dialog, or the body itself
  // while the page is empty.
  const target = [...document.querySelectorAll('body, body *')].at(-1)
  for (const key of keys) {
    if (typeof key === 'string') target?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    vi.advanceTimersByTime(typeof key === 'string' ? 50 : key)
  }
  document.removeEventListener('keydown', handleKey)
  return codes
}

// A pause of 1000 comes on top of the 50 ms after a key: the next key is 1050 ms behind the first,
// past the limit of 1000.
it.each<[string, (string | number)[], string | undefined, string[]]>([
  ['a code, its blank included', ['a', 'Shift', 'B', ' ', '1', 'Enter'], undefined, ['aB 1']],
  ['two codes within a second', ['a', 'Enter', 'b', 'Enter'], undefined, ['a', 'b']],
  ['a code that follows a lone key', ['x', 1000, 'a', 'Enter'], undefined, ['a']],
  ['Enter alone as a code that could not be read', ['Enter'], undefined, ['']],
  ['Enter that comes too late likewise', ['a', 1000, 'Enter'], '<main tabindex="-1"></main>', ['']],
  ['a code while a link has the focus', ['a', 'Enter'], '<a></a>', ['a']],
  ['no Enter that presses a link', [' ', 'Enter'], '<a></a>', []],
  ['nothing typed into a field', ['a', 'Enter'], '<input>', []],
  ['nothing typed into a text area', ['a', 'Enter'], '<textarea></textarea>', []],
  ['nothing while a window is open over the list', ['a', 'Enter'], '<p role="dialog"><button></button></p>', []],
])('reads %s', (_, keys, page, codes) => {
  expect(press(keys, page)).toEqual(codes)
})
