/*
 * Replaces the calls of ApiService for settings with spies that read and change one array, so that
 * a test can compare the array with what the code under test believes. The spies for writing are
 * returned, for counting calls or refusing one.
 */
import { vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import type { DataRecord, DataValue, Setting } from '../../core/types'

/** A service with these settings. Others change them in the list itself. */
export function keepSettings(kept: Setting[]) {
  // A copy keeps later changes to the list from reaching readers before they fetch again.
  vi.spyOn(ApiService, 'fetchSettings').mockImplementation(async () => answer([...kept]))
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ settingId: 0 }))

  function keep(settingId: DataValue, { key, value, settingTypeId, referencedEntityId }: DataRecord) {
    const place = kept.findIndex((one) => one.settingId === settingId)
    const setting = { settingId, key, value, settingTypeId, referencedEntityId }
    // An unknown id gives place -1, and the setting is then appended: at the end of the list there
    // is nothing to replace.
    kept.splice(place < 0 ? kept.length : place, 1, setting)
    return answer(setting)
  }
  const create = vi.spyOn(ApiService, 'createItem')
  // With four settings kept, a new one gets id 104, away from the small ids that tests write
  // themselves.
  create.mockImplementation(async (_area, _resource, item) => keep(100 + kept.length, item))
  const update = vi.spyOn(ApiService, 'updateItem')
  update.mockImplementation(async (_area, _resource, id, item) => keep(id, item))
  const remove = vi.spyOn(ApiService, 'deleteItem')
  remove.mockImplementation(async (_area, _resource, id) => {
    const place = kept.findIndex(({ settingId }) => settingId === id)
    return answer(kept.splice(place, 1))
  })
  return { create, update, remove }
}
