/*
 * Finds, stores and removes settings of one scope in the settings store. Storing and removing both
 * look in the store first, so they decide by what was fetched last: callers fetch beforehand if
 * others may have made changes.
 */
import { ApiService } from '../../core/api/ApiService'
import { inTime } from '../../core/inTime'
import { useSettings } from '../../core/stores/settings'
import type { NewSetting } from '../../core/types'

/** What is set for the customer, or for one site or organizational unit. */
export function scopedSettings(scope: 'Customer' | 'Site' | 'Organizational Unit', owner?: number) {
  const settings = useSettings()

  function find(key: string) {
    const typeId = settings.settingType(scope)?.settingTypeId
    // Among duplicates the last one counts. Without an owner, the key and the type alone decide.
    return settings.settings.findLast(
      (setting) =>
        setting.key === key &&
        setting.settingTypeId === typeId &&
        (owner === undefined || setting.referencedEntityId === owner),
    )
  }

  return {
    find,
    async store(key: string, value: string) {
      const stored = find(key)
      if (stored) {
        // An equal text sends no request.
        if (stored.value !== value) await settings.updateSetting({ ...stored, value })
        return
      }
      const type = settings.settingType(scope)
      if (!type) throw new Error(`The service knows no settings of the kind "${scope}".`)
      const { data: blank } = await inTime(ApiService.fetchNewItem<NewSetting>('settings', 'settings'))
      // Spreading false adds nothing, so a customer's setting gets no owner.
      const place = { settingTypeId: type.settingTypeId, ...(owner !== undefined && { referencedEntityId: owner }) }
      // The order matters: the place, key and value replace whatever the blank setting holds for
      // them.
      await settings.createSetting({ ...blank, ...place, key, value })
    },
    /** From then on, what is set for a wider scope holds. */
    async remove(key: string) {
      const stored = find(key)
      if (stored) await settings.deleteSetting(stored)
    },
  }
}
