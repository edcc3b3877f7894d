import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { useSettings } from '../../core/stores/settings'
import type { DataRecord, Setting } from '../../core/types'
import { createCustomerSettings } from './customerSettings'

const CUSTOMER = 4
const stored = (values: Record<string, string | null>): Setting[] =>
  Object.entries(values).map(([key, value], index) => ({ settingId: index + 1, key, value, settingTypeId: CUSTOMER }))

const properties = {
  'Vantrel.A.Switch': { title: 'Switch', inputType: 'InputBoolean' },
  'Vantrel.A.Days': { title: 'Days', inputType: 'InputNumber' },
  'Vantrel.A.Method': { title: 'Method', inputType: 'InputDropDown' },
  'Vantrel.A.New': { title: 'New', inputType: 'InputText' },
}
const create = vi.fn(async (_area: string, _resource: string, item: DataRecord) => answer({ ...item, settingId: 9 }))
const update = vi.fn(async (_area: string, _resource: string, _id: unknown, item: DataRecord) => answer(item))

beforeEach(() => {
  setActivePinia(createPinia())
  useSettings().settingTypes = [{ settingTypeId: CUSTOMER, type: 'Customer' }]
  create.mockClear()
  update.mockClear()
  vi.spyOn(ApiService, 'fetchNewItem').mockResolvedValue(answer({ settingId: 0 }))
  vi.spyOn(ApiService, 'createItem').mockImplementation(create)
  vi.spyOn(ApiService, 'updateItem').mockImplementation(update)
  vi.spyOn(ApiService, 'fetchSettings').mockResolvedValue(
    answer(stored({ 'Vantrel.A.Switch': 'TRUE', 'Vantrel.A.Days': '', 'Vantrel.A.Method': '12', 'Vantrel.B': 'x' })),
  )
})

it('shows each setting as its control takes it, and writes nothing that nobody has changed', async () => {
  const { read, save } = createCustomerSettings(properties)
  expect(await read()).toEqual({ 'Vantrel.A.Switch': true, 'Vantrel.A.Days': '', 'Vantrel.A.Method': 12 })
  expect(await save()).toEqual([])
  expect(create).not.toHaveBeenCalled()
  expect(update).not.toHaveBeenCalled()
})

it('goes on after a refused setting, which the next save tries again', async () => {
  const { read, save } = createCustomerSettings(properties)
  Object.assign(await read(), { 'Vantrel.A.Switch': false, 'Vantrel.A.Days': 5, 'Vantrel.A.New': 'b' })
  update.mockRejectedValueOnce(new Error('Not today'))

  expect((await save()).map(({ message }) => message)).toEqual(['Switch'])
  expect(update.mock.calls.map(([, , , { value }]) => value)).toEqual(['False', '5'])
  expect(create.mock.calls[0][2]).toMatchObject({ key: 'Vantrel.A.New', value: 'b', settingTypeId: CUSTOMER })

  expect(await save()).toEqual([])
  expect(update).toHaveBeenCalledTimes(3)
  expect(create).toHaveBeenCalledOnce()
})
