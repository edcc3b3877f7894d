/*
 * Checks that settings are found by scope and owner, that they change only as the service answers,
 * and that failed or overtaken reads lose nothing. The setup loads types and settings through the
 * store's own actions, with the API spied on. The settings share one key, so that only scope and
 * owner can tell them apart.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import type { Setting } from '../types'
import { useSettings } from './settings'

/**
 * The value carries the id, which shows later whose value was found.
 */
const setting = (settingId: number, settingTypeId: number, referencedEntityId: number | null = null): Setting => ({
  settingId,
  key: 'colour',
  value: `value ${settingId}`,
  settingTypeId,
  referencedEntityId,
})

beforeEach(async () => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchSettingTypes').mockResolvedValue(
    answer([
      { settingTypeId: 1, type: 'Vantrel' },
      { settingTypeId: 2, type: 'User' },
      { settingTypeId: 3, type: 'Site' },
      { settingTypeId: 4, type: 'Customer' },
      { settingTypeId: 9, type: 'Organizational Unit' },
    ]),
  )
  // Owner 5 is a site, a person and an organizational unit here. A lookup that compared the owner
  // without the type could return the wrong one.
  vi.spyOn(ApiService, 'fetchSettings').mockResolvedValue(
    answer([
      setting(10, 3, 5),
      setting(11, 2, 5),
      setting(12, 9, 5),
      setting(13, 1),
      setting(14, 4),
      setting(15, 2, 6),
    ]),
  )
  // Lookups by scope need both lists: while the type of a scope is unknown, they find nothing.
  await useSettings().fetchSettingTypes()
  await useSettings().fetchSettings()
})

it('finds a setting at its own scope and owner', () => {
  const settings = useSettings()
  const key = 'colour'
  const found = [
    settings.setting(key),
    settings.usersetting({ key, personId: 5 }),
    settings.usersetting({ key, personId: 6 }),
    settings.usersetting({ key, personId: 7 }),
    settings.sitesetting({ key, siteId: 5 }),
    settings.organizationalUnitsetting({ key, organizationalUnitId: 5 }),
    settings.vantrelsetting({ key }),
    settings.customersetting({ key }),
    settings.customersetting({ key: 'Colour' }),
  ]
  // 10 comes twice: as the first setting with the key, whatever its scope, and as that of site 5.
  // Person 7 has none, and “Colour” is another key than “colour”.
  expect(found.map((setting) => setting?.settingId)).toEqual([10, 11, 15, undefined, 10, 12, 13, 14, undefined])
  // An unknown scope gives an Error as the result; nothing is thrown. “user” is unknown because
  // case counts.
  expect(settings.settingType('user')).toEqual(new Error('Setting Type invalid: user'))
})

it('changes only through its actions, and as the service answers', async () => {
  const settings = useSettings()
  const copy = settings.customersetting({ key: 'colour' })!
  copy.value = 'green'
  expect(settings.customersetting({ key: 'colour' })?.value).toBe('value 14')

  // The answer differs from what is sent, “GREEN” from “green”, which shows that the store keeps
  // the answer.
  const update = vi.spyOn(ApiService, 'updateItem').mockResolvedValue(answer({ ...copy, value: 'GREEN' }))
  await settings.updateSetting({ ...copy, settingType: { settingTypeId: 4, type: 'Customer' } })
  // `settingType` was passed in but is not sent, so the body equals the plain copy.
  expect(update).toHaveBeenCalledWith('settings', 'settings', 14, copy)
  expect(settings.customersetting({ key: 'colour' })?.value).toBe('GREEN')

  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer(setting(16, 2, 7)))
  await settings.createSetting({ id: 0, key: 'colour', value: '', settingTypeId: 2, referencedEntityId: 7 })
  expect(settings.userSettings(7)).toHaveLength(1)

  // The first attempt fails and the second succeeds. In between the setting is still there, since
  // it is removed only after the service has answered.
  vi.spyOn(ApiService, 'deleteItem').mockRejectedValueOnce(new Error('away')).mockResolvedValue(answer(null))
  await expect(settings.deleteSetting(copy)).rejects.toThrow('away')
  expect(settings.customerSettings).toHaveLength(1)
  await settings.deleteSetting(copy)
  expect(settings.customerSettings).toEqual([])
})

it('keeps what it had when a later read fails', async () => {
  vi.spyOn(ApiService, 'fetchSettings').mockRejectedValue(new Error('away'))
  await expect(useSettings().fetchSettings()).rejects.toThrow('away')
  expect(useSettings().status).toBe('error')
  expect(useSettings().usersetting({ key: 'colour', personId: 5 })?.settingId).toBe(11)
})

it('reads anew when one was stored meanwhile, which the answer may not know', async () => {
  const settings = useSettings()
  const created = setting(16, 4)
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer(created))
  // The setting is created while the first read is under way, so its empty answer is out of date.
  // The store drops it and reads again, which brings setting 16.
  vi.mocked(ApiService.fetchSettings)
    .mockImplementationOnce(async () => {
      await settings.createSetting({ id: 0, key: 'colour', value: '', settingTypeId: 4 })
      return answer([])
    })
    .mockResolvedValueOnce(answer([created]))
  expect(await settings.fetchSettings()).toEqual([created])
})
