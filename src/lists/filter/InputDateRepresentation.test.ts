/*
 * Mounts the component without conditions and then with two, comparing its list items with the
 * expected words.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import InputDateRepresentation from './InputDateRepresentation.vue'

it('says each condition in words', async () => {
  setActivePinia(createPinia())
  const input = mount(InputDateRepresentation, { props: { title: 'Dates' } })
  const lines = () => input.findAll('li').map((line) => line.text())
  expect(lines()).toEqual(['No Value'])

  // Awaiting this lets the list render again first; otherwise the next check would still read "No
  // Value".
  await input.setProps({
    item: [
      { field: 'date', operator: 'asofdate', value: '2026-03-05' },
      { field: 'date', operator: 'ytd', value: null },
    ],
  })
  expect(lines()).toEqual(['As of Date 2026-03-05', 'Year to Date'])
})
