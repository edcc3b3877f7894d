import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { toasts } from '../../core/messages'
import type { QueryFilter, QueryOperation } from '../../core/types'
import { jj } from '../../core/values'
import AdvancedFilter from './AdvancedFilter.vue'

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
})

const schema = {
  name: 'asset',
  entity: 'Asset',
  properties: {
    assetNumber: { title: 'Asset Number', type: 'string', inputType: 'InputText' },
    year: { title: 'Year', type: 'number', inputType: 'InputYear' },
    Service_Area: { title: 'Service Area', type: 'string', inputType: 'InputText', customField: {} },
    siteId: { title: 'Site', type: 'number', inputType: 'InputDropDown', resource: { data: [] } },
    'site.name': { title: 'Site', type: 'string' },
  },
}

const open = (operation: QueryOperation, props = {}) =>
  mount(AdvancedFilter, { props: { schema, operation, ...props }, attachTo: document.body })
type Editor = ReturnType<typeof open>

async function press(editor: Editor, name: string) {
  const button = editor.findAll('button').find((one) => one.text() === name || one.attributes('aria-label') === name)
  await button?.trigger('click')
  await flushPromises()
}

async function apply(editor: Editor) {
  await press(editor, 'Apply')
  return editor.emitted<[QueryOperation]>('set-operation')?.at(-1)?.[0]
}

const is = (field: string, value: unknown, operator = 'eq') => ({ field, operator, value })

it.each<[string, QueryFilter['filters']]>([['plain conditions', [is('year', 0), is('assetNumber', null, 'isnull')]]])(
  'sends %s as they were stored',
  async (_, filters) => {
    const operation = {
      page: 1,
      amount: 10,
      filter: { logic: 'and', filters },
      orderBy: [],
      groupBy: [],
      aggregates: [],
    }
    const before = jj(operation)
    expect(await apply(open(operation))).toEqual(before)
    expect(operation).toEqual(before)
  },
)
