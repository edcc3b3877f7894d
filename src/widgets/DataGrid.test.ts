/*
 * Checks how DataGrid shares the keyboard with fields inside its cells. The grid itself holds the
 * focus and points to the marked row or cell through `aria-activedescendant`; once a field has the
 * focus, keys belong to the field until Escape or a permitted Enter. `show` mounts the grid inside
 * a paragraph that listens for `keydown`, which tells what the grid lets through and whether it
 * has prevented it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import DataGrid from './DataGrid.vue'

/**
 * The text beside the field is part of its label, so a click on it counts as one on the field.
 */
const Count = {
  props: ['row', 'value'],
  template: '<label><i>pieces</i> <input :aria-label="row.part" :value /></label>',
}
const columns = [
  { field: 'part', title: 'Part', width: 100 },
  { field: 'count', title: 'Count', width: 100, component: Count },
]
const rows = ['Brake', 'Filter', 'Tyre'].map((part, count) => ({ part, count }))

async function show(isClickable: boolean) {
  const around = vi.fn()
  const attrs = { columns, rows, isClickable }
  const page = mount(
    {
      components: { DataGrid },
      setup: () => ({ attrs, around }),
      template: '<p @keydown="around"><DataGrid v-bind="attrs" /></p>',
    },
    { attachTo: document.body },
  )
  await flushPromises()
  const grid = page.getComponent(DataGrid)
  // Reads the marked row or cell. The attribute selector takes any id, also one that `#` would
  // need escaped.
  const marked = () => page.get(`[id="${grid.attributes('aria-activedescendant')}"]`).text()
  return { grid, around, marked, field: (part: string) => page.get<HTMLInputElement>(`[aria-label=${part}]`) }
}

it('leaves a field in a cell its focus and its keys, and takes them back with Escape', async () => {
  const { grid, around, marked, field } = await show(true)
  field('Filter').element.focus()
  await field('Filter').trigger('click')
  // The label text in the row of "Filter": clicking it must neither take the focus from the field
  // nor count as a click on the row.
  await grid.findAll('i')[1].trigger('click')
  expect(document.activeElement).toBe(field('Filter').element)

  for (const key of ['ArrowDown', 'ArrowRight', 'Home', 'End', 'Enter', ' '])
    await field('Filter').trigger('keydown', { key })
  // All six keys arrive outside, and none is prevented, so the field can still move its caret or
  // type a space.
  expect(around.mock.calls.map(([{ defaultPrevented }]) => defaultPrevented)).toEqual(Array(6).fill(false))
  expect(grid.emitted('row-click')).toBeUndefined()
  expect(marked()).toContain('Filter')

  await field('Filter').trigger('keydown', { key: 'Escape' })
  expect(document.activeElement).toBe(grid.element)
  // Still six: the grid keeps Escape to itself, so that nothing around it, such as a window,
  // closes as well.
  expect(around).toHaveBeenCalledTimes(6)
  // The mark stayed on "Filter" while its field was in use, so one step down is "Tyre".
  await grid.trigger('keydown', { key: 'ArrowDown' })
  expect(marked()).toContain('Tyre')
})

it('goes through the cells of the marked row, and from one to that below it', async () => {
  const { grid, marked } = await show(true)
  const press = (key: string) => grid.trigger('keydown', { key })
  await press('ArrowRight')
  expect(marked()).toBe('Brake')
  await press('ArrowDown')
  expect(marked()).toBe('Filter')
  // There are two columns, so the second press has nowhere to go. Of the three presses to the
  // left, the first leads back to "Filter", the second marks the whole row, and the third changes
  // nothing.
  for (const key of ['ArrowRight', 'ArrowRight']) await press(key)
  expect(marked()).toBe('pieces')
  for (const key of ['ArrowLeft', 'ArrowLeft', 'ArrowLeft']) await press(key)
  expect(marked()).toBe('Filterpieces')
})

// Enter is tried only where rows are not clickable; F2 leads in either way. The first row is
// marked at the start, so one ArrowDown reaches "Filter".
it.each([
  ['F2', true],
  ['F2', false],
  ['Enter', false],
])('leads into the marked row with %s, when a click on it does something: %s', async (key, isClickable) => {
  const { grid, field } = await show(isClickable)
  await grid.trigger('keydown', { key: 'ArrowDown' })
  await grid.trigger('keydown', { key })
  expect(document.activeElement).toBe(field('Filter').element)
})

it('leads with Enter from a field to the one below, where the field says so', async () => {
  const { grid, field } = await show(false)
  // Only "Brake" gets the hint at first, so Enter moves on from there but stays in "Filter".
  field('Brake').element.setAttribute('enterkeyhint', 'next')
  field('Brake').element.focus()
  await field('Brake').trigger('keydown', { key: 'Enter' })
  expect(document.activeElement).toBe(field('Filter').element)
  await field('Filter').trigger('keydown', { key: 'Enter' })
  expect(document.activeElement).toBe(field('Filter').element)

  // No row follows the last one, so the focus returns to the grid instead of getting lost.
  field('Tyre').element.setAttribute('enterkeyhint', 'next')
  field('Tyre').element.focus()
  await field('Tyre').trigger('keydown', { key: 'Enter' })
  await nextTick()
  expect(document.activeElement).toBe(grid.element)
  expect(grid.emitted('row-click')).toBeUndefined()
})

it('knows a row by its key, wherever it stands', async () => {
  const grid = mount(DataGrid, { props: { columns, rows, rowKey: 'part' } })
  await flushPromises()
  const filter = grid.get('[aria-label=Filter]').element
  // The new row pushes "Filter" from the second place to the third. Its element has to move along,
  // or a field would lose its focus and what was typed.
  await grid.setProps({ rows: [{ part: 'Axle', count: 3 }, ...rows] })
  expect(grid.get('[aria-label=Filter]').element).toBe(filter)
})
