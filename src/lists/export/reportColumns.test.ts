import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import type { Schema } from '../../core/schema'
import { fetchRequestedSchema, reportColumns } from './reportColumns'

const fieldType = { dataType: { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' } }
const customField = { customFieldId: 1, customFieldName: 'Fuel/Oil Type', fieldType }
const schema: Schema = {
  name: 'asset-cost',
  properties: {
    'asset.name': { title: 'Asset Name', listVisible: true },
    cost: { title: 'Cost', listVisible: true },
    notes: { title: 'Notes' },
    Fuel_Oil_Type: { title: 'Fuel/Oil Type', customField, listVisible: true },
    Hours___Pump_Reading: { title: 'Current Hours - Pump Reading', listVisible: true },
  },
}

it.each([
  ['asset_name', 'Asset Name', 'asset.name', 'Asset Name'],
  ['site_name', 'Place', 'site.name', 'site.name'],
  ['Old_Tag', 'Old Tag', 'Old Tag', 'Old Tag'],
  ['Fuel_Oil_Type', 'Fuel/Oil Type', 'Fuel/Oil Type', 'Fuel/Oil Type'],
  ['Hours___Pump_Reading', 'Current Hours - Pump Reading', 'Hours - Pump.Reading', 'Hours - Pump Reading'],
  ['Odometer_Last_Updated', 'Read', 'Odometer.Last.Updated', 'Odometer Last Updated'],
])('names the column %s, shown as "%s", as the service knows it', (field, shownAs, value, title) => {
  const hidden = { field: 'cost', title: 'Cost', hidden: true }
  expect(reportColumns(schema, [{ field, title: shownAs }, hidden])).toEqual([{ value, title }])
})

it('takes what the schema shows in lists where there are no columns', () => {
  expect(reportColumns(schema).map(({ value }) => value)).toEqual([
    'asset.name',
    'cost',
    'Fuel/Oil Type',
    'Hours - Pump.Reading',
  ])
})

it('finds the schema by the address of the records', async () => {
  setActivePinia(createPinia())
  const workOrder = {
    entityId: 123,
    entityName: 'Vantrel.WorkOrder',
    service: 'maintenance',
    resource: 'workorders',
    friendlyName: 'Work Order',
    primaryKey: 'workOrderId',
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([workOrder]))
  const fetch = vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  await fetchRequestedSchema('https://fleet.example/api/maintenance/workorders?operation=e30=')
  expect(fetch).toHaveBeenCalledWith('work-order')
})
