/*
 * Checks how the workflow store gathers disposition mappings page by page and looks them up by
 * entity name. The paging cases replace the service with a function that cuts pages from a list
 * and may tell the total in a header.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useWorkflows } from './workflows'

const open = { statusId: 1, name: 'Open' }
const mapping = (entityName: string, dispositionName: string) => ({
  entity: { entityName },
  disposition: { dispositionId: 1, dispositionName, statusId: 1, status: open },
})

beforeEach(() => setActivePinia(createPinia()))

// After the title come the rows that exist, the total told and the requests expected. 2500 rows in
// pages of 1000 take three: 1000, 1000 and 500. A total of 1200 over 1000 rows leads to a second,
// empty page, which ends the reading.
it.each([
  ['stops at the total', 2500, 2500, 3],
  ['stops at the total of a full page', 1000, 1000, 1],
  ['stops at the first empty page when the total promises more', 1000, 1200, 2],
  ['takes one page when no total is given', 1000, undefined, 1],
])('%s', async (_, rows, total, requests) => {
  const all = Array.from({ length: rows }, () => mapping('Vantrel.Asset', 'Active'))
  const request = vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, _resource, query) => {
    // Pages count from 1: page 2 of 1000 is `slice(1000, 2000)`.
    const { page = 0, amount = 0 } = { page: 0, amount: 0, ...query }
    const headers: Record<string, string> = total ? { 'vantrel-total-count': String(total) } : {}
    return { data: all.slice((page - 1) * amount, page * amount), status: 200, headers }
  })
  await useWorkflows().fetchAllStates()
  expect(useWorkflows().dispositions('Asset')).toHaveLength(rows)
  expect(request).toHaveBeenCalledTimes(requests)
})

it("gives an entity's own dispositions, and each status once", async () => {
  const rows = [
    mapping('Vantrel.WorkOrder', 'Requested'),
    mapping('Vantrel.WorkOrderTemplate', 'Draft'),
    mapping('Vantrel.WorkOrder', 'Approved'),
  ]
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(rows))
  await useWorkflows().fetchAllStates()
  // Names are compared whole, so 'WorkOrderTemplate' does not slip in under 'WorkOrder'.
  expect(
    useWorkflows()
      .dispositions('WorkOrder')
      .map(({ dispositionName }) => dispositionName),
  ).toEqual(['Requested', 'Approved'])
  expect(useWorkflows().statuses('WorkOrder')).toEqual([open])
})
