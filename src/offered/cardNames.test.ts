/*
 * Looks up one entity by name and checks both card names: the list keeps the plural resource, the
 * details take its singular. Just the request is replaced, so the lookup runs through the real
 * entities store.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { getDetailCardFromEntityName, getListCardFromEntityName } from './cardNames'

it('names the cards of an entity after its resource', async () => {
  setActivePinia(createPinia())
  const entity = {
    entityId: 1,
    entityName: 'Vantrel.Asset',
    service: 'assets',
    resource: 'assets',
    friendlyName: 'Asset',
    primaryKey: 'assetId',
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([entity]))
  expect(await getListCardFromEntityName('Vantrel.Asset')).toBe('assets-list')
  expect(await getDetailCardFromEntityName('Vantrel.Asset')).toBe('asset-details')
})
