/*
 * Marks the text of one element, then clicks it and another, as only a click on the marked one
 * counts as marking.
 */
import { expect, it } from 'vitest'
import { marksText } from './marksText'

it('takes a press for one, unless it marks text right there', () => {
  document.body.innerHTML = '<p>AF-1057</p><a>Open</a>'
  const [number, link] = document.body.children
  getSelection()?.selectAllChildren(number)
  const pressed = (element: Element) => {
    let marks: boolean | undefined
    element.addEventListener('click', (event) => (marks = marksText(event)), { once: true })
    // With a `detail` of 0, as for clicks made by a key, the answer would be false everywhere.
    element.dispatchEvent(new MouseEvent('click', { detail: 1 }))
    return marks
  }
  expect(pressed(number)).toBe(true)
  expect(pressed(link)).toBe(false)
})
