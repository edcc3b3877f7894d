/*
 * Checks the range a Pager announces and the event it emits for a chosen page.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import Pager from './Pager.vue'

const show = (props: { page: number; amount: number; total: number }) => {
  setActivePinia(createPinia())
  return mount(Pager, { props: { ...props, noun: 'asset' } })
}

// Page 3 of 10 each starts at 2 × 10 + 1 = 21 and ends at 23, the total, not at 30. When
// everything fits on one page, only the total is named.
it.each([
  [{ page: 3, amount: 10, total: 23 }, '21–23 of 23 assets'],
  [{ page: 1, amount: 25, total: 23 }, '23 assets'],
  [{ page: 1, amount: 10, total: 1 }, '1 asset'],
])('says of %o what is shown', (place, range) => {
  expect(show(place).get('[role=status]').text()).toBe(range)
})

it('leads to the chosen page', async () => {
  const pager = show({ page: 1, amount: 10, total: 23 })
  await pager
    .findAll('button')
    .find((button) => button.text() === '3')
    ?.trigger('click')
  expect(pager.emitted('page-change')).toEqual([[{ page: 3, amount: 10 }]])
})
