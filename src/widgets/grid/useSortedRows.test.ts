/*
 * Presses headings one after another on the same sorting, so each expectation builds on the
 * presses before it. Rows are named by their original index.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import type { ColumnSort } from './gridColumn'
import { useSortedRows } from './useSortedRows'

it('sorts by one column after the other, empty ones last, and turns the order round', () => {
  const rows = [
    { bay: 'Bay 10', due: new Date(3) },
    { bay: null, due: new Date(1) },
    { bay: 'Bay 9', due: new Date(2) },
    { bay: 'Bay 10', due: new Date(1) },
  ]
  const { sortedRows, sortBy } = useSortedRows({ columns: [], rows }, ref<ColumnSort[]>([]))
  const press = (field: string, shiftKey = false) => {
    sortBy(field, new MouseEvent('click', { shiftKey }))
    return sortedRows.value.map((row) => rows.findIndex((one) => one === row))
  }
  // Both rows of Bay 10 are equal here and keep their given order, 0 before 3.
  expect(press('bay')).toEqual([2, 0, 3, 1])
  expect(press('due', true)).toEqual([2, 3, 0, 1])
  // Bay is turned round but still decides first, and the empty row stays last.
  expect(press('bay', true)).toEqual([3, 0, 2, 1])
  expect(press('due')).toEqual([0, 2, 1, 3])
})
