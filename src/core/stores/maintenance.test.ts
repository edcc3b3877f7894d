import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useMaintenance } from './maintenance'

beforeEach(() => setActivePinia(createPinia()))

it('remembers the open counts of the ten work orders looked at last', () => {
  const maintenance = useMaintenance()
  for (let workOrderId = 1; workOrderId <= 10; workOrderId++)
    maintenance.updateWorkOrderOpenTasks({ workOrderId, openTasks: workOrderId })
  maintenance.updateWorkOrderOpenTasks({ workOrderId: 1, openTasks: 0 })
  maintenance.updateWorkOrderOpenTasks({ workOrderId: 11, openTasks: 3 })

  expect(maintenance.openTasksForWorkOrder(1)).toBe(0)
  expect(maintenance.openTasksForWorkOrder(2)).toBeUndefined()
  expect(maintenance.workOrderOpenTasks.map(({ workOrderId }) => workOrderId).slice(0, 3)).toEqual([11, 1, 10])
  expect(maintenance.workOrderOpenTasks).toHaveLength(10)
})

it('offers no complaints after a failed read', async () => {
  const request = vi.spyOn(ApiService, 'fetchItemList')
  request.mockResolvedValueOnce(answer([{ complaintId: 1 }]))
  await useMaintenance().fetchComplaints()
  expect(useMaintenance()).toMatchObject({ complaints: [{ complaintId: 1 }], status: 'success' })

  request.mockRejectedValueOnce(new Error('away'))
  await expect(useMaintenance().fetchComplaints()).rejects.toThrow('away')
  expect(useMaintenance()).toMatchObject({ complaints: [], status: 'error' })
})
