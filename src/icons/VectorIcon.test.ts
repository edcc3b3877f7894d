/*
 * Checks that known names draw paths, and that unknown ones draw nothing and warn a single time.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import VectorIcon from './VectorIcon.vue'

const draw = (name?: string) => mount(VectorIcon, { props: { name, width: 28, height: 28 } })

it.each(['404', 'shoppingCard', 'work_order_workboard'])('draws "%s"', (name) => {
  expect(draw(name).findAll('path').length).toBeGreaterThan(0)
})

// Plain objects inherit `constructor`, so looking it up without checking for own keys would find
// something that is no picture.
it.each([
  [undefined, []],
  ['no_such_icon', [['There is no icon named "no_such_icon".']]],
  ['constructor', [['There is no icon named "constructor".']]],
])('draws nothing for %s, and says once that it is unknown', (name, warnings) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(draw(name).find('svg').exists()).toBe(false)
  draw(name)
  expect(warn.mock.calls).toEqual(warnings)
})
