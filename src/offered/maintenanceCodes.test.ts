/*
 * Checks that a maintenance code's label comes from a single request for the deepest id given,
 * with the parent levels expanded in the same answer. The sample records nest the way an expanded
 * answer does: the component holds its assembly, and the assembly its system.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { fetchMaintenanceCode } from './maintenanceCodes'

const systemCode = { code: '013', description: 'Brakes' }
const assemblyCode = { code: '001', description: 'Front brakes', systemCode }
const records = {
  systemcodes: systemCode,
  assemblycodes: assemblyCode,
  componentcodes: { code: '002', description: 'Brake drum', assemblyCode },
}

beforeEach(() => {
  // Answers by resource name alone and ignores the id and the operation, which is why the calls
  // are compared separately below.
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) =>
    answer(Object.entries(records).find(([name]) => name === resource)?.[1]),
  )
})

it.each([
  [[1, 2, 3], 'componentcodes', 3, 'AssemblyCode.SystemCode', '013-001-002 Brake drum'],
  [3, 'componentcodes', 3, 'AssemblyCode.SystemCode', '013-001-002 Brake drum'],
  [[1, 2, null], 'assemblycodes', 2, 'SystemCode', '013-001 Front brakes'],
  [[1, null, null], 'systemcodes', 1, undefined, '013 Brakes'],
] as const)('reads %j from %s with one request', async (ids, resource, id, parents, label) => {
  // The table is read-only because of `as const`, so a list of ids is copied into one that the
  // parameter accepts.
  expect(await fetchMaintenanceCode(typeof ids === 'number' ? ids : [...ids])).toBe(label)
  const operation = parents && { expands: [{ name: parents }] }
  expect(vi.mocked(ApiService.fetchItem).mock.calls).toEqual([['maintenance', resource, id, operation]])
})

it('asks for nothing without an id', async () => {
  expect(await fetchMaintenanceCode([null, null, null])).toBe('')
  expect(ApiService.fetchItem).not.toHaveBeenCalled()
})
