/*
 * Sends clicks with chosen counts to a button after `dropSecondClick` has put its listeners on the
 * window.
 */
import { expect, it } from 'vitest'
import { dropSecondClick } from './dropSecondClick'

it('keeps the second click of a double click from what stands there by then, and no other', () => {
  const reached: string[] = []
  const below = document.body.appendChild(document.createElement('button'))
  below.addEventListener('click', ({ detail }) => reached.push(`click ${detail}`))
  const click = (detail: number) => below.dispatchEvent(new MouseEvent('click', { detail, bubbles: true }))

  dropSecondClick()
  // 2 and 3 are dropped. 1 begins a new click and removes the listeners, so the 2 after it
  // arrives.
  for (const detail of [2, 3, 1, 2]) click(detail)
  expect(reached).toEqual(['click 1', 'click 2'])
})
