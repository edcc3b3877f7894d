/*
 * Loads and changes settings through the API and finds them by key, scope and owner. The actions
 * run inside `busy`, which keeps the shared `status` and passes failures on to the caller. What
 * the service answers goes into `items`, and the lookups work on copies of it. Lookups by scope
 * also need `settingTypes`, which turns the name of a scope into the id that settings carry, so
 * fetch both before relying on them.
 */
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { ApiService } from '../api/ApiService'
import type { FetchStatus } from '../referenceList'
import type { NewSetting, Setting, SettingType } from '../types'
import { deepCopy } from '../values'

const scopes = ['Vantrel', 'User', 'Site', 'Customer', 'Organizational Unit'] as const
type Scope = (typeof scopes)[number]

/** The service's settings for the customer, its sites and people. Where this client is installed: `core/deployment.ts`. */
export const useSettings = defineStore('settings', () => {
  const status = ref<FetchStatus>('loading')
  const items = ref<Setting[]>([])
  const settingTypes = ref<SettingType[]>([])

  // One copy is shared by its readers until `items` changes, so editing an object from these lists
  // doesn't reach `items`.
  const settings = computed<Setting[]>(() => deepCopy(items.value))
  const vantrelSettings = computed(() => settingsOf('Vantrel'))
  const customerSettings = computed(() => settingsOf('Customer'))
  // The owner is compared strictly, so leaving out the id does not mean the settings of all
  // owners.
  const organizationalUnitSettings = (id?: number) => settingsOf('Organizational Unit', id)
  const siteSettings = (id?: number) => settingsOf('Site', id)
  const userSettings = (id?: number) => settingsOf('User', id)

  // Looks across scopes and takes the first with the key, so the order of `items` decides when
  // several scopes have it.
  const setting = (key: string) => copyOf(key, settings.value)
  /** For one that says "True" or "False". */
  const isOn = (key: string) => setting(key)?.value?.toLowerCase() === 'true'
  const vantrelsetting = ({ key }: { key: string }) => copyOf(key, vantrelSettings.value)
  const customersetting = ({ key }: { key: string }) => copyOf(key, customerSettings.value)
  const organizationalUnitsetting = (of: { key: string; organizationalUnitId?: number }) =>
    copyOf(of.key, organizationalUnitSettings(of.organizationalUnitId))
  const sitesetting = (of: { key: string; siteId?: number }) => copyOf(of.key, siteSettings(of.siteId))
  const usersetting = (of: { key: string; personId?: number }) => copyOf(of.key, userSettings(of.personId))

  // A name from `Scope` can't give an Error, which is why `settingsOf` need not check for one.
  // Undefined remains possible while the types are not loaded.
  function settingType(scope: Scope): SettingType | undefined
  function settingType(scope: string): SettingType | Error | undefined
  function settingType(scope: string) {
    if (!scopes.some((known) => known === scope)) return new Error(`Setting Type invalid: ${scope}`)
    return settingTypes.value.find(({ type }) => type === scope)
  }

  function settingsOf(scope: Scope, owner?: number) {
    const type = settingType(scope)
    // These two scopes are matched by type alone. With type 4 for “Customer”, a setting of type 4
    // is found whatever its `referencedEntityId`, while a “Site” setting must also have the right
    // owner.
    const ownerless = scope === 'Vantrel' || scope === 'Customer'
    return settings.value.filter(
      ({ settingTypeId, referencedEntityId }) =>
        type && settingTypeId === type.settingTypeId && (ownerless || referencedEntityId === owner),
    )
  }

  // Counts the writes that the service has confirmed, so that a read can tell whether one came in
  // between.
  let writes = 0

  /** After a failure the former settings stay: without them, the next change would make a second one of the same name. */
  async function fetchSettings() {
    await busy(async () => {
      let before
      let read
      // What was read while a setting was stored may not tell of it.
      do {
        // If a write raises the counter from 0 to 1 during the read, the two differ and it reads
        // again, this time starting from 1. The loop ends with the first read that no write has
        // overtaken.
        before = writes
        read = (await ApiService.fetchSettings()).data
      } while (writes !== before)
      items.value = read
    })
    return items.value
  }

  const fetchSettingTypes = () =>
    busy(async () => {
      settingTypes.value = (await ApiService.fetchSettingTypes()).data
    })

  const createSetting = (setting: NewSetting) =>
    busy(async () => {
      const { data } = await ApiService.createItem<Setting>('settings', 'settings', setting)
      // Raised only after the answer, so a failed write causes no second read. Nothing is awaited
      // between this and the change of `items`, so a read can't finish in between.
      writes++
      items.value = [...items.value, data]
    })

  const updateSetting = (setting: Setting) =>
    busy(async () => {
      // A shallow copy, so that removing `settingType` leaves the caller's object whole.
      const sent = { ...setting }
      delete sent.settingType
      const { data } = await ApiService.updateItem<Setting>('settings', 'settings', setting.settingId, sent)
      writes++
      // Goes by the id in the answer; if no held setting has it, the list stays as it is.
      items.value = items.value.map((held) => (held.settingId === data.settingId ? data : held))
    })

  const deleteSetting = (setting: Setting) =>
    busy(async () => {
      await ApiService.deleteItem('settings', 'settings', setting.settingId)
      writes++
      // Reached only when the service has deleted the setting; a failure leaves it in the list.
      items.value = items.value.filter((held) => held.settingId !== setting.settingId)
    })

  async function busy(work: () => Promise<void>) {
    status.value = 'loading'
    try {
      await work()
      status.value = 'success'
    } catch (failure) {
      status.value = 'error'
      throw failure
    }
  }

  return {
    status,
    items,
    settingTypes,
    settings,
    vantrelSettings,
    customerSettings,
    organizationalUnitSettings,
    siteSettings,
    userSettings,
    settingType,
    setting,
    isOn,
    customersetting,
    sitesetting,
    usersetting,
    fetchSettings,
    fetchSettingTypes,
    createSetting,
    updateSetting,
    deleteSetting,
    // For others, as all of `offered/`.
    vantrelsetting,
    organizationalUnitsetting,
  }
})

/**
 * Copied once more, because `settings` is shared: a form can edit what it gets without changing
 * what the next caller finds.
 */
function copyOf(key: string, settings: Setting[]): Setting | undefined {
  const found = settings.find((setting) => setting.key === key)
  return found && deepCopy(found)
}
