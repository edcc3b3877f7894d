import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { toasts } from '../core/messages'
import { useDevice } from '../core/stores/device'
import type { CardParameters, DataRecord, Entity } from '../core/types'
import type { ViewDefinition } from '../core/views'
import AnalyticsList from './AnalyticsList.vue'
import ListView from './ListView.vue'
import DataTable from './table/DataTable.vue'

const asset = { entityId: 1, entityName: 'Vantrel.Asset', friendlyName: 'Asset' } as Entity
const schema = {
  name: 'costs',
  entity: 'Asset',
  service: 'analytics',
  resource: 'costs',
  properties: {
    'asset.name': { title: 'Asset', listVisible: true },
    cost: { title: 'Cost', type: 'number', listVisible: true },
  },
}
const customFieldContent = [{ customField: { customFieldName: 'Fuel Card' }, value: 'A 1' }]
const text = { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' }

let records: Record<string, DataRecord[]>

async function open(changes: Partial<ViewDefinition> = {}, parameters?: CardParameters) {
  const view = { schema, data: { service: 'analytics', resource: 'costs', operation: {} }, queryable: true, ...changes }
  const list = mount(AnalyticsList, { props: { view, parameters }, attachTo: document.body })
  await flushPromises()
  return list
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  toasts.length = 0
  useDevice().isMobile = false
  records = {
    costs: [{ cost: 7, asset: { name: 'Crane', customFieldContent } }],
    customfields: [{ customFieldName: 'Fuel Card', fieldType: { dataType: text } }],
  }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([asset]))
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    const data = records[resource] ?? []
    return { data, status: 200, headers: { 'vantrel-total-count': String(data.length) } }
  })
})
