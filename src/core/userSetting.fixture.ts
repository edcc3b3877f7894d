/*
 * Fills the user and settings stores and replaces the service's reads and writes of settings with
 * mocks that answer from memory. A Pinia must be active before signing in, since the stores are
 * filled directly. Tests count or override writes through the two returned spies, and read the
 * outcome back from the settings store.
 */
import { vi } from 'vitest'
import { ApiService } from './api/ApiService'
import { answer } from './api/answer.fixture'
import { useSettings } from './stores/settings'
import { useUser } from './stores/user'
import type { DataRecord } from './types'

/** Signs a person in and stores their settings as the service would. */
export function signInWithSettings(values: Record<string, unknown> = {}, personId = 7) {
  useUser().data = { personId }
  useSettings().settingTypes = [{ settingTypeId: 2, type: 'User' }]
  useSettings().items = Object.entries(values).map(([key, value], index) => ({
    settingId: index + 1,
    key,
    value: JSON.stringify(value),
    settingTypeId: 2,
    referencedEntityId: personId,
  }))

  vi.spyOn(ApiService, 'fetchSettings').mockImplementation(async () => answer(useSettings().items))
  // Raised before use, so the first created setting gets 101, clear of the ids counted from 1
  // above.
  let lastId = 100
  const create = vi
    .spyOn(ApiService, 'createItem')
    .mockImplementation(async (_area, _resource, item) => answer({ ...item, settingId: ++lastId }))
  const update = vi
    .spyOn(ApiService, 'updateItem')
    .mockImplementation(async (_area, _resource, _id, item: DataRecord) => answer(item))
  return { create, update }
}

/** What the service now holds of the person, by key. */
export const storedValues = () =>
  Object.fromEntries(useSettings().items.map(({ key, value }) => [key, JSON.parse(value ?? 'null')]))
