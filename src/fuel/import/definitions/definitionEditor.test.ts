/*
 * Runs the definition editor against a mocked `ApiService` and checks which writes it sends and in
 * which order. The mocks log each create, update and delete in `changes`, while `batches` sets
 * what the check for earlier imports gets back. The last cases count the destination fields that
 * each kind of import offers.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { createDefinitionEditor } from './definitionEditor'
import { fieldsFor } from './destinationFields'

const stored = { importConfigId: 7, importName: 'Cards', importEntityId: 1, firstRowHasHeader: true }
/** What the service was asked to do, in this order. */
const changes: string[] = []
/**
 * What the check for imports is answered with; the mock reads it at each call, so a case can set
 * it after the mocks are in place.
 */
let batches: unknown = []

beforeEach(() => {
  setActivePinia(createPinia())
  changes.length = 0
  batches = []
  vi.spyOn(ApiService, 'get').mockImplementation(async () => answer(batches))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async () => answer({ ...stored }))
  // Answers with two maps, or else with defaults whose key is 5. These lists stay the same after a
  // delete.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) =>
    answer(resource === 'importmaps' ? [{ importMapId: 3 }, { importMapId: 4 }] : [{ fluidUsageImportConfigId: 5 }]),
  )
  vi.spyOn(ApiService, 'deleteItem').mockImplementation(async (_area, resource, id) => {
    changes.push(`delete ${resource} ${id}`)
    return answer(null)
  })
  // Defaults created anew get the key 6, which tells them from the 5 that was opened.
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, resource, item) => {
    changes.push(`create ${resource}`)
    return answer({ ...item, importConfigId: 7, fluidUsageImportConfigId: 6 })
  })
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_area, resource, id, item) => {
    changes.push(`update ${resource} ${id}`)
    return answer(item)
  })
})

it.each([
  ['is used', [{ importBatchId: 1 }], 'Cannot delete Cards. It is associated with at least one Import.'],
  ['may be used', '', 'Error attempting to delete Cards.'],
])('deletes nothing of a definition that %s', async (_, found, refusal) => {
  batches = found
  const editor = createDefinitionEditor()
  await editor.open(7)
  await expect(editor.remove(stored)).rejects.toThrow(refusal)
  expect(changes).toEqual([])
})

it('creates the defaults anew when the definition outlives them', async () => {
  const editor = createDefinitionEditor()
  await editor.open(7)
  // These three answers replace the logging mock once each: the defaults and map 3 go, map 4
  // fails. That is why none of them shows up in `changes`.
  vi.mocked(ApiService.deleteItem)
    .mockResolvedValueOnce(answer(null))
    .mockResolvedValueOnce(answer(null))
    .mockRejectedValueOnce({ status: 500 })
  await expect(editor.remove(stored)).rejects.toEqual({ status: 500 })
  await editor.store()
  expect(changes).toEqual(['update importconfigs 7', 'create fluidusageimportconfigs'])

  // The second attempt starts over: it deletes the defaults under their new key 6, then both maps,
  // and the definition last.
  changes.length = 0
  await editor.remove(stored)
  expect(changes).toEqual([
    'delete fluidusageimportconfigs 6',
    'delete importmaps 3',
    'delete importmaps 4',
    'delete importconfigs 7',
  ])
})

it.each([
  ['Fluid Usage', 24],
  ['Meter Reading', 16],
  ['Fluid Usage with Meter Reading', 28],
  [undefined, 28],
])('offers for an import of the kind %s %i fields', (importEntityName, count) => {
  expect(fieldsFor(importEntityName ? { importEntityId: 1, importEntityName } : null)).toHaveLength(count)
})
