/*
 * Checks the text KeyValue makes of a value by its type: "Date" works like "date", an unreadable
 * date stays as it is, and an undefined boolean doesn't become "No".
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import KeyValue from './KeyValue.vue'

it.each([
  ['12.5', undefined, 12.5],
  ['3/5/2024', 'Date', '2024-03-05'],
  ['unknown', 'date', 'unknown'],
  ['', 'date', null],
  ['Diesel, Petrol', 'array', ['Diesel', 'Petrol']],
  ['No', 'boolean', false],
  ['', 'boolean', undefined],
  ['0', 'number', 0],
])('shows "%s" for a value of type %s', (text, type, value) => {
  expect(mount(KeyValue, { props: { title: 'Fuel', type, value } }).text()).toBe(`Fuel${text}`)
})
