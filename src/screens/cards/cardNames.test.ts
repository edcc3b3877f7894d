/*
 * Checks how an entity id becomes the name of a list card: from the fixed table, from the resource
 * of the entity, or not at all. The entity store is new for each test, so entities fetched in one
 * don't answer in the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { getListCardFromEntityId } from './cardNames'

beforeEach(() => setActivePinia(createPinia()))

it('answers for lists that go by names of their own without asking the service', async () => {
  const fetch = vi.spyOn(ApiService, 'fetchEntity')
  // 258 is in the table, so no entity has to be looked up.
  expect(await getListCardFromEntityId(258)).toBe('vmrs-codes')
  expect(fetch).not.toHaveBeenCalled()
})

it('names the cards of other entities after their resource', async () => {
  const entity = {
    entityId: 1,
    entityName: 'Vantrel.Asset',
    service: 'assets',
    resource: 'assets',
    friendlyName: 'Asset',
    primaryKey: 'assetId',
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([entity]))
  expect(await getListCardFromEntityId(1)).toBe('assets-list')
})

it('fails for an entity that the service does not know', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The request succeeds with an empty list, so the failure comes from finding no match.
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([]))
  await expect(getListCardFromEntityId(999)).rejects.toThrow('not known')
})
