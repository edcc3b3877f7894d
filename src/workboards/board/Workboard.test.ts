/*
 * Mounts the whole work order board for a person with a single right on work orders, and checks
 * which new documents it offers and which drops it leaves to the grid. The permissions and
 * entities are mocked, while the board's kind and the filtering by rights are real. The store
 * reads no rows, so the results depend on rights alone.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useSecurity } from '../../core/stores/security'
import type { Entity } from '../../core/types'
import { workOrderBoard } from '../workOrders/workOrderBoard'
import BoardGrid from './BoardGrid.vue'
import Workboard from './Workboard.vue'
import { workboardStore } from './workboardStore'

/** The board for somebody who may only do that with work orders, and everything with the rest. */
async function showTo(right: 'Create' | 'Update') {
  // Comes before the spies, so that they sit on the same security store that the mounted board
  // uses.
  setActivePinia(createPinia())
  vi.spyOn(useSecurity(), 'hasPermission').mockImplementation((name) => name === right)
  vi.spyOn(useSecurity(), 'permissionsMatch').mockReturnValue(true)
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (wanted) => {
    const resource = typeof wanted === 'string' ? wanted : wanted.resource
    const rights = { createPermissionName: 'Create', updatePermissionName: 'Update' }
    // Only work orders name permissions for creating and updating, so the mocked right makes a
    // difference for them alone.
    return answer([{ resource, entityName: resource, ...(resource === 'workorders' && rights) } as Entity])
  })
  const useStore = workboardStore('board', workOrderBoard, { read: async () => answer([]), every: 60_000 })
  const board = mount(Workboard, { props: { kind: workOrderBoard, store: useStore() } })
  await flushPromises()
  return board
}

it('offers to begin only what the person may make', async () => {
  const board = await showTo('Update')
  const labels = board.findAllComponents({ name: 'CommandLink' }).map((command) => command.props('label'))
  expect(labels.filter((label) => label.startsWith('New'))).toEqual(['New Work Request', 'New Work Estimate'])
  board.unmount()
})

it.each([
  ['Create', ['requested', 'evaluating'], ['evaluating', 'approved', 'scheduled', 'inprogress']],
  [
    'Update',
    ['requested', 'approved', 'scheduled', 'inprogress', 'review'],
    ['evaluating', 'scheduled', 'inprogress', 'review', 'completed'],
  ],
] as const)('moves only what the person may change, and makes only what they may make: %s', async (right, from, to) => {
  const board = await showTo(right)
  // The grid gets the board with its drops already filtered by rights, not the full kind that was
  // passed in.
  const { drops } = board.getComponent(BoardGrid).props('kind')
  // Drops onto a tile are left out: they make no new record, so the right to create plays no part
  // in them.
  const ontoSpace = drops.filter(({ isOntoTile }) => !isOntoTile)
  // A set keeps the order of first appearance, so the expected lists follow the order of the
  // board's drops. With Update alone, evaluating is missing here, because its drops onto free
  // space make work orders.
  expect([...new Set(ontoSpace.flatMap((drop) => drop.from))]).toEqual(from)
  expect([...new Set(ontoSpace.map((drop) => drop.to))]).toEqual(to)
  board.unmount()
})
