/*
 * Opens the menu of saved queries on a mocked answer of the service, then chooses among its
 * entries by click or walks them by key. The entries are looked up in the whole document, so that
 * what earlier tests left there has to go first.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import type { QueryName } from '../../core/savedQueries'
import FilterPopover from './FilterPopover.vue'

const operation = { filter: { logic: 'and', filters: [] } }
const entries = () => [...document.querySelectorAll<HTMLElement>('.q-item')]

async function open(chosen?: QueryName) {
  // The slot gives the popover a button that calls its toggle(). A rejection is swallowed there,
  // so that a failed reading does not end the test as an unhandled one.
  const popover = mount(FilterPopover, {
    props: { entityName: 'Task', chosen },
    slots: { default: '<template #default="{ toggle }"><button @click="toggle().catch(() => {})" /></template>' },
    attachTo: document.body,
  })
  await popover.find('button').trigger('click')
  await flushPromises()
  return popover
}

beforeEach(() => {
  document.body.innerHTML = ''
  setActivePinia(createPinia())
  // The list of toasts is shared by the module, so that messages would add up from test to test.
  toasts.length = 0
})

it('hands over the query that is chosen, and null for none', async () => {
  // The second query holds broken JSON. It is listed all the same, and fails when it is chosen.
  const fetch = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(
    answer([
      { queryId: 1, name: 'Open', value: JSON.stringify({ operation }) },
      { queryId: 2, name: 'Damaged', value: '{' },
    ]),
  )
  vi.spyOn(console, 'error').mockReturnValue()
  const popover = await open({ queryId: 2, name: 'Damaged' })
  expect(fetch.mock.lastCall?.[2]).toEqual({
    filter: { logic: 'and', filters: [{ field: 'entity.entityName', operator: 'eq', value: 'Vantrel.Task' }] },
  })
  expect(entries().map((entry) => entry.textContent)).toEqual(['Open', 'Damaged', 'Clear'])
  expect(document.querySelector('[aria-current=true]')?.textContent).toBe('Damaged')
  // Goes through the three entries in turn: Open hands over its operation and itself, Damaged
  // brings just a message, Clear hands over null.
  for (const entry of entries()) entry.click()
  expect(popover.emitted('filter')).toEqual([
    [operation, { queryId: 1, name: 'Open', value: JSON.stringify({ operation }) }],
    [null],
  ])
  expect(toasts.map(({ text }) => text)).toEqual(['"Damaged" is damaged and can not be used.'])
})

it('still offers to clear when the saved queries could not be read', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockRejectedValue(new Error('Network Error'))
  await open()
  expect(entries().map((entry) => entry.textContent)).toEqual(['Clear'])
})

it('is walked with the arrow keys', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(
    answer([{ queryId: 1, name: 'Open', value: JSON.stringify({ operation }) }]),
  )
  await open()
  document.querySelector<HTMLElement>('.q-menu')?.focus()
  // The third ArrowDown stays at the last entry instead of going round to the first.
  const visited = ['ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp'].map((key) => {
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    return document.activeElement?.textContent
  })
  expect(visited).toEqual(['Open', 'Clear', 'Clear', 'Open'])
})
