/*
 * Checks that a failed read of the complaints empties the list which an earlier read had filled,
 * while the caller still gets the error.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useMaintenance } from './maintenance'

beforeEach(() => setActivePinia(createPinia()))

it('offers no complaints after a failed read', async () => {
  const request = vi.spyOn(ApiService, 'fetchItemList')
  request.mockResolvedValueOnce(answer([{ complaintId: 1 }]))
  await useMaintenance().fetchComplaints()
  expect(useMaintenance()).toMatchObject({ complaints: [{ complaintId: 1 }], status: 'success' })

  // Without the successful read before it, the empty list below would prove nothing.
  request.mockRejectedValueOnce(new Error('away'))
  await expect(useMaintenance().fetchComplaints()).rejects.toThrow('away')
  expect(useMaintenance()).toMatchObject({ complaints: [], status: 'error' })
})
