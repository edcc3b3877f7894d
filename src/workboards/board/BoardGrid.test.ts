/*
 * Mounts the grid on a small made-up board, where a tile can only go from planned to done, with a
 * stub in place of the sheet that offers the moves. One test hands in new rows while that sheet is
 * open and follows the tile, the waiting rows and the focus. The other counts how often details
 * are read as the pointer passes over tiles.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import type { DataRecord } from '../../core/types'
import BoardGrid from './BoardGrid.vue'
import type { BoardKind, TileKind } from './boardKind'

let answer = () => {}
/**
 * Each read stays pending until answer() is called, and answer() settles only the latest one,
 * because every call replaces it.
 */
const readDetails = vi.fn(() => new Promise<DataRecord>((resolve) => (answer = () => resolve({ tasks: 'Brakes' }))))
const tile: TileKind = {
  key: 'workOrderId',
  card: 'work-order-details',
  color: 'blue',
  title: ({ name }) => name,
  about: (_, details) => details && [{ name: 'Tasks:', value: details.tasks }],
  readDetails,
}
const request = vi.fn()
const kind: BoardKind = {
  name: 'Work',
  rowName: 'asset',
  rowKey: 'assetId',
  schema: 'asset',
  documents: [],
  columns: [
    { field: 'name', title: 'Asset' },
    { field: 'planned', title: 'Planned', tile, path: 'planned' },
    { field: 'done', title: 'Done', tile, path: 'done' },
  ],
  drops: [{ from: ['planned'], to: 'done', request }],
}
/**
 * The keys are positions in the list: WO-1 gets 0 and WO-2 gets 1. In the later row WO-3 gets 0
 * too, so the titles tell the rows apart, not the keys.
 */
const row = (...names: string[]) => ({
  assetId: 1,
  name: 'Truck',
  planned: names.map((name, workOrderId) => ({ workOrderId, name })),
  done: [],
})

async function show() {
  // The mock is shared by the tests, so calls counted in one would otherwise show up in the next.
  readDetails.mockClear()
  setActivePinia(createPinia())
  // Only elements that are attached to the document can take the focus, which the first test
  // checks.
  const grid = mount(BoardGrid, {
    props: { kind, rows: [row('WO-1', 'WO-2')], isBusy: false },
    attachTo: document.body,
    global: { stubs: { ActionSheet: true } },
  })
  await flushPromises()
  const titles = () => grid.findAll('.kanban-tile .title').map((title) => title.text())
  return { grid, titles, sheet: () => grid.getComponent({ name: 'ActionSheet' }) }
}

it('lets new rows wait for whoever chooses a place, and moves the tile that was chosen', async () => {
  const { grid, titles, sheet } = await show()
  const strip = grid.get<HTMLElement>('[aria-label="Move WO-2"]')
  strip.element.focus()
  await strip.trigger('click')
  await grid.setProps({ rows: [row('WO-3')] })
  expect(titles()).toEqual(['WO-1', 'WO-2'])

  const [{ label, run }] = sheet().props('actions')
  expect(label).toBe('Move to Done')
  run()
  // The event carries the tile and then its target. It still names WO-2, though the rows handed in
  // last no longer hold it.
  expect(grid.emitted('drop')?.[0]).toMatchObject([{ record: { name: 'WO-2' } }, { column: { field: 'done' } }])
  // Closing the sheet is what lets the waiting rows in.
  sheet().vm.$emit('update:modelValue', false)
  await flushPromises()
  expect(titles()).toEqual(['WO-3'])
  // Its strip had the focus, and is gone.
  expect(document.activeElement?.role).toBe('grid')
})

it('reads what a tile does not bring along once, when somebody looks at it', async () => {
  vi.useFakeTimers()
  const { grid } = await show()
  expect(readDetails).not.toHaveBeenCalled()
  // Five looks at two records: both titles, both strips, then the first title again. That makes
  // two reads, as a record whose details are on their way is not asked for twice.
  for (const title of [...grid.findAll('.title'), ...grid.findAll('.strip'), grid.findAll('.title')[0]]) {
    await title.trigger('pointerover')
    vi.advanceTimersByTime(300)
  }
  expect(readDetails.mock.calls).toHaveLength(2)
  answer()
  vi.useRealTimers()
})
