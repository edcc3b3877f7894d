/*
 * Importing the module is enough to put its capturing listeners on the window, where they run
 * before the one on the body that records clicks. The test is a single sequence, as each press is
 * measured against the last one that was no second tap.
 */
import { expect, it } from 'vitest'
import './doubleTaps'

const reached: string[] = []
document.body.addEventListener('click', ({ target }) => reached.push((target as Element).textContent))

it('keeps the second tap of a double one from what stands there by then, and no other', () => {
  const [field, option] = ['Site', 'Clock In'].map((words) => {
    const button = document.body.appendChild(document.createElement('button'))
    button.textContent = words
    return button
  })
  const press = (target: Element, clientX: number, pointerType = 'touch') => {
    // For an iPhone, each tap is the first.
    const at = { clientX, detail: 1, bubbles: true, cancelable: true }
    target.dispatchEvent(Object.assign(new MouseEvent('pointerdown', at), { pointerType }))
    target.dispatchEvent(new MouseEvent('click', at))
  }

  // The tap at 10 is 10 pixels from the first and on another button, so it is dropped. The one at
  // 48 is beyond the limit of 35 and becomes a first tap itself. Its repetition is dropped because
  // the words have changed.
  press(field, 0)
  press(option, 10)
  press(option, 48)
  option.textContent = 'Clock Out'
  press(option, 48)
  expect(reached).toEqual(['Site', 'Clock In'])

  const icon = field.appendChild(document.createElement('i'))
  icon.role = 'img'
  // Icon and button count as the same thing, so the second tap, 17 pixels away, passes.
  press(icon, 100)
  press(field, 117)
  expect(reached.splice(2)).toEqual(['', 'Site'])

  // A mouse clears the remembered tap, so even two clicks in one place both arrive.
  press(field, 0, 'mouse')
  press(option, 0, 'mouse')
  expect(reached.slice(2)).toEqual(['Site', 'Clock Out'])
})
