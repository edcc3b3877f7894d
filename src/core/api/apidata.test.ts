/*
 * Replaces both reads of ApiService by spies, to see which one `fetchData` picks for an area and
 * whether it passes on the operation itself or a copy.
 */
import { expect, it, vi } from 'vitest'
import { answer } from './answer.fixture'
import { apidata } from './apidata'
import { ApiService } from './ApiService'

it('asks the analytics with a copy of the operation, and lists with the operation', async () => {
  const current = vi.spyOn(ApiService, 'fetchItemAnalyticsCurrent').mockResolvedValue(answer([]))
  const list = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  const operation = { filter: { logic: 'and', filters: [] } }

  await apidata.fetchData('analytics', 'assetcosts', operation)
  await apidata.fetchData('assets', 'assets', operation)

  expect(current).toHaveBeenCalledExactlyOnceWith('assetcosts', operation)
  // The check above compares by content, which a copy passes too; only this one tells them apart.
  expect(current.mock.calls[0][1]).not.toBe(operation)
  expect(list).toHaveBeenCalledExactlyOnceWith('assets', 'assets', operation)
})
