/*
 * Checks the text of a LineItem, where a value of 0 leaves just the name, unlike in InfoLines.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import LineItem from './LineItem.vue'

it.each([
  [{ name: 'Odometer', value: 1200 }, 'Odometer: 1200'],
  [{ name: 'Odometer', value: 0 }, 'Odometer'],
  [{ value: 'Out of service' }, 'Out of service'],
])('shows %j as "%s"', (props, text) => {
  expect(mount(LineItem, { props }).text()).toBe(text)
})
