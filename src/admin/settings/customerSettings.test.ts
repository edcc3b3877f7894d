/*
 * Takes a customer's settings through reading, editing and saving, against a list that stands for
 * the service. What was saved is judged by that list and by the spies on creating and updating.
 * The cases cover a save without real changes, one refused setting among several, and changes that
 * somebody else makes between reading and saving.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useSettings } from '../../core/stores/settings'
import type { Setting } from '../../core/types'
import { createCustomerSettings } from './customerSettings'
import { keepSettings } from './keptSettings.fixture'

const CUSTOMER = 4
const setting = (settingId: number, key: string, value: string): Setting => ({
  settingId,
  key,
  value,
  settingTypeId: CUSTOMER,
})

/**
 * The last of these has no stored setting at first, so saving it has to create one. The stored
 * "Vantrel.B" is not among them and never becomes a field.
 */
const properties = {
  'Vantrel.A.Switch': { title: 'Switch', inputType: 'InputBoolean' },
  'Vantrel.A.Days': { title: 'Days', inputType: 'InputNumber' },
  'Vantrel.A.Method': { title: 'Method', inputType: 'InputDropDown' },
  'Vantrel.A.New': { title: 'New', inputType: 'InputText' },
}
let kept: Setting[]

beforeEach(() => {
  setActivePinia(createPinia())
  useSettings().settingTypes = [{ settingTypeId: CUSTOMER, type: 'Customer' }]
  kept = [
    setting(1, 'Vantrel.A.Switch', 'TRUE'),
    setting(2, 'Vantrel.A.Days', ''),
    setting(3, 'Vantrel.A.Method', '12'),
    setting(4, 'Vantrel.B', 'x'),
  ]
})

it('shows each setting as its control takes it, and writes nothing that nobody has changed', async () => {
  const { create, update } = keepSettings(kept)
  const { item, read, save } = createCustomerSettings(properties)
  await read()
  // The empty number stays an empty text, because Number('') would make it 0.
  expect(item.value).toEqual({ 'Vantrel.A.Switch': true, 'Vantrel.A.Days': '', 'Vantrel.A.Method': 12 })
  // An emptied control may hold either.
  Object.assign(item.value!, { 'Vantrel.A.Days': null })
  // Null and '' both become an empty text, so the comparison before storing passes over this
  // field.
  expect(await save()).toEqual([])
  expect(create).not.toHaveBeenCalled()
  expect(update).not.toHaveBeenCalled()
})

it('goes on after a refused setting, which the next save tries again', async () => {
  const { update } = keepSettings(kept)
  const { item, read, save } = createCustomerSettings(properties)
  await read()
  Object.assign(item.value!, { 'Vantrel.A.Switch': false, 'Vantrel.A.Days': 5, 'Vantrel.A.New': 'b' })
  // Only the first update is refused, which is that of the switch; the days after it are still
  // stored.
  update.mockRejectedValueOnce(new Error('Not today'))

  expect((await save()).map(({ message }) => message)).toEqual(['Switch'])
  expect(kept).toMatchObject([{ value: 'TRUE' }, { value: '5' }, { value: '12' }, { value: 'x' }, { value: 'b' }])
  // The refused choice stays in the form, and so still differs from the stored value when the next
  // save compares them.
  expect(item.value).toMatchObject({ 'Vantrel.A.Switch': false })

  expect(await save()).toEqual([])
  expect(kept).toMatchObject([{ value: 'False' }, { value: '5' }, { value: '12' }, { value: 'x' }, { value: 'b' }])
})

it('makes no second setting beside that of another administrator, and says what they have changed', async () => {
  const { create } = keepSettings(kept)
  const { item, read, save } = createCustomerSettings(properties)
  await read()
  // This changes the list but not what was read, so only the reading at the start of a save can
  // discover it.
  kept.push(setting(5, 'Vantrel.A.New', 'theirs'))
  kept[2] = setting(3, 'Vantrel.A.Method', '13')
  Object.assign(item.value!, { 'Vantrel.A.New': 'mine' })

  // The conflict ends the save before anything is written. The next save goes through, and updates
  // setting 5 instead of creating another.
  await expect(save()).rejects.toThrow('New (now “theirs”)')
  expect(await save()).toEqual([])
  expect(create).not.toHaveBeenCalled()
  expect(kept.at(-1)?.value).toBe('mine')
  // Nobody has edited the method here, so the other administrator's 13 is taken over without a
  // conflict.
  expect(item.value).toMatchObject({ 'Vantrel.A.Method': 13 })
})
