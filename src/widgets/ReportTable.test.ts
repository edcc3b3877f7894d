/*
 * Checks that ReportTable merges the cells of neighbouring rows with the same `sharedBy` value.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import ReportTable from './ReportTable.vue'

it('lets the rows of a group share a cell, but not those of groups apart from each other', () => {
  // "Horn" has request 1 again, but "Lights" stands between, so it gets a cell of its own. "Tires"
  // has just one cell, as the "1" above spans both rows.
  const rows = [
    { task: 'Brakes', request: 1 },
    { task: 'Tires', request: 1 },
    { task: 'Lights', request: 2 },
    { task: 'Horn', request: 1 },
  ]
  const columns = [
    {
      title: 'Request',
      text: (row: (typeof rows)[0]) => row.request,
      sharedBy: (row: (typeof rows)[0]) => row.request,
    },
    { title: 'Task', text: (row: (typeof rows)[0]) => row.task },
  ]
  const table = mount(ReportTable<(typeof rows)[0]>, { props: { title: 'Work Performed', columns, rows } })
  const cells = table.findAll('tbody tr').map((row) => row.findAll('td').map((cell) => cell.text()))
  expect(cells).toEqual([['1', 'Brakes'], ['Tires'], ['2', 'Lights'], ['1', 'Horn']])
  expect(table.findAll('[rowspan="2"]').map((cell) => cell.text())).toEqual(['1'])
})
