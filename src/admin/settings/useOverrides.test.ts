/*
 * Follows the overrides of site 7 through loading, a refused removal, a choice changed during its
 * own writing, and changes by somebody else. Each step assigns to the item as a control would,
 * waits for the watchers and requests, and then compares the item with the stored list.
 */
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { toasts } from '../../core/messages'
import { useSettings } from '../../core/stores/settings'
import { keepSettings } from './keptSettings.fixture'
import { siteOverrides } from './overrides'
import { useOverrides } from './useOverrides'

const failureCode = 'Vantrel.Maintenance.TaskFailureCodeRequired'
const accomplished = 'Vantrel.Maintenance.WorkAccomplishedCode'
const clocking = 'Vantrel.Personnel.AllowManualLaborCreation'
const [CUSTOMER, SITE] = [4, 3]

it('shows what holds, stores each choice by itself, and takes a refused one back', async () => {
  setActivePinia(createPinia())
  useSettings().settingTypes = [
    { settingTypeId: CUSTOMER, type: 'Customer' },
    { settingTypeId: SITE, type: 'Site' },
  ]
  // Site 7 has no clocking setting of its own, so the company's "Enabled" shows as true. The
  // "false" belongs to site 8 and must not count.
  const kept = [
    { settingId: 1, key: clocking, value: 'Enabled', settingTypeId: CUSTOMER },
    { settingId: 2, key: failureCode, value: 'TRUE', settingTypeId: SITE, referencedEntityId: 7 },
    { settingId: 3, key: clocking, value: 'false', settingTypeId: SITE, referencedEntityId: 8 },
  ]
  const { create, remove } = keepSettings(kept)
  remove.mockRejectedValueOnce(new Error('Not today'))

  // The scope owns the watchers, as a component would.
  const { answer: shown } = effectScope().run(() => useOverrides('Site', 7, siteOverrides))!
  await flushPromises()
  const item = shown.value!
  expect(item).toMatchObject({ [failureCode]: 'true', [clocking]: true })

  // Inheriting means removing the site's setting, and the first removal is refused.
  item[failureCode] = 'inherit'
  await flushPromises()
  expect(item[failureCode]).toBe('true')
  expect(toasts.at(-1)?.text).toBe('Failure Code Required?')

  item[failureCode] = 'inherit'
  item[clocking] = false
  // Lets the watcher start writing false. Without this pause it would see only true again, and
  // nothing would be written.
  await nextTick()
  // Chosen again while the first choice is on its way.
  item[clocking] = true
  await flushPromises()
  expect(item).toMatchObject({ [failureCode]: 'inherit', [clocking]: true })
  // The first pass creates the setting with "false"; the second finds it and updates it to
  // "Enabled".
  expect(create).toHaveBeenCalledOnce()
  expect(useSettings().sitesetting({ key: failureCode, siteId: 7 })).toBeUndefined()
  expect(useSettings().sitesetting({ key: clocking, siteId: 7 })?.value).toBe('Enabled')

  // Somebody else has settled it meanwhile.
  kept.push({ settingId: 9, key: accomplished, value: 'false', settingTypeId: SITE, referencedEntityId: 7 })
  // This key is not chosen again: it is brought up to date by the fetch that precedes writing the
  // other one.
  kept.push({ settingId: 10, key: failureCode, value: 'false', settingTypeId: SITE, referencedEntityId: 7 })
  item[accomplished] = 'true'
  await flushPromises()
  // That same fetch reveals setting 9, which is updated in place of making a second.
  expect(kept.filter(({ key }) => key === accomplished)).toMatchObject([{ settingId: 9, value: 'true' }])
  expect(item).toMatchObject({ [accomplished]: 'true', [failureCode]: 'false' })
})
