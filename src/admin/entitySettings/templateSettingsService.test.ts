/*
 * Checks which schema name an entity name leads to and which request, if any, saving a default
 * value makes. Spies stand in for the methods of ApiService, so the service functions themselves
 * run up to that border. Those for creating and updating answer with the item they get, which lets
 * the result show the value as sent.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { fetchSchemaFromEntityName, saveTemplateValue } from './templateSettingsService'

beforeEach(() => vi.restoreAllMocks())

it.each([
  ['Vantrel.PM', 'preventative-maintenance'],
  ['Vantrel.WorkRequest', 'work-request'],
  ['Part', 'part'],
])('finds the schema of %s', async (entityName, schema) => {
  const fetchSchema = vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer({ name: schema, properties: {} }))
  await fetchSchemaFromEntityName(entityName)
  expect(fetchSchema).toHaveBeenCalledWith(schema)
})

// Without its prefix, "asset" has no capital letter to begin a word, so the name is refused before
// anything is fetched.
it('knows no schema for a name without words', async () => {
  const reading = fetchSchemaFromEntityName('Vantrel.asset')
  await expect(reading).rejects.toThrow('Cannot fetch schema for unknown Entity Vantrel.asset')
})

it.each([
  ['creates', 0, [3, 7], 'createItem', { value: '[3,7]' }],
  ['updates', 9, 'Truck', 'updateItem', { value: 'Truck' }],
  ['deletes', 9, [], 'deleteItem', undefined],
  ['has nothing to do for', 0, false, undefined, undefined],
])('%s a default value: %s %s', async (_, templateValueId, value, call, stored) => {
  const calls = {
    createItem: vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, __, item) => answer(item)),
    updateItem: vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, ___, item) => answer(item)),
    deleteItem: vi.spyOn(ApiService, 'deleteItem').mockResolvedValue(answer({})),
  }
  const saved = await saveTemplateValue({ templateValueId, templateValueName: 'Name', templateId: 3, value })
  // One name per call: a repeated request fails as surely as a wrong one.
  expect(Object.entries(calls).flatMap(([name, { mock }]) => mock.calls.map(() => name))).toEqual(call ? [call] : [])
  if (stored) expect(saved).toMatchObject(stored)
  else expect(saved).toBeUndefined()
})
