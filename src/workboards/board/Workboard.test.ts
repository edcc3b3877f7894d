import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import type { Entity } from '../../core/types'
import { workOrderBoard } from '../workOrders/workOrderBoard'
import Workboard from './Workboard.vue'
import { workboardStore } from './workboardStore'

it('offers to begin only what the person may make', async () => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (wanted) => {
    const resource = typeof wanted === 'string' ? wanted : wanted.resource
    const createPermissionName = resource === 'workorders' ? 'CreateWorkOrders' : undefined
    return answer([{ resource, createPermissionName } as Entity])
  })
  const useStore = workboardStore('board', workOrderBoard, { read: async () => answer([]), every: 60_000 })
  const board = mount(Workboard, { props: { kind: workOrderBoard, store: useStore() } })
  await flushPromises()
  const labels = board.findAllComponents({ name: 'CommandLink' }).map((command) => command.props('label'))
  expect(labels.filter((label) => label.startsWith('New'))).toEqual(['New Work Request', 'New Work Estimate'])
  board.unmount()
})
