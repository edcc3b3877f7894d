/*
 * Checks what a cell highlights and says while a work request is dragged over it. The target comes
 * from the real drop rules of the work order board and reaches the mounted cell through the
 * injected board, so these rules and the drawing are tested together.
 */
import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it } from 'vitest'
import { workOrderBoard as kind } from '../workOrders/workOrderBoard'
import { boardKey } from './boardContext'
import { targetAt } from './drops'
import KanbanColumn from './KanbanColumn.vue'

it.each([
  ['its free space', undefined, ['kanban-column'], 'Drop here for new Work Estimate'],
  ['one of its tiles', { workEstimateId: 2, workEstimateIdentifier: 'WE-2' }, ['kanban-tile'], 'Add to WE-2'],
])('lights up only where the drop goes, and says so: %s', (_, record, lit, words) => {
  const [requested, evaluating] = ['requested', 'evaluating'].map((field) =>
    kind.columns.find((column) => column.field === field)!,
  )
  // The dragged tile and the place share this row, since a tile is only taken within its own row.
  const row = { assetId: 1, workEstimates: record ? [record] : [] }
  const dragged = { row, column: requested, record: { workRequestId: 5 } }
  const target = targetAt(kind, { row, column: evaluating, record }, dragged)
  const board = { kind, columns: kind.columns, dragged, target, detailsOf: () => undefined }
  const cell = mount(KanbanColumn, {
    props: { row, field: 'evaluating' },
    global: { plugins: [createPinia()], provide: { [boardKey as symbol]: board } },
  })
  // Exactly one element may be lit: a tile that takes the drop does so in place of the cell around
  // it.
  expect(cell.findAll('.target').map((element) => element.classes()[0])).toEqual(lit)
  expect(cell.get('.place').text()).toBe(words)
})
