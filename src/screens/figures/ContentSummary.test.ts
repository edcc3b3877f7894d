/*
 * Mounts the summary of a chosen row and checks its fields, its photo and the figures read for it.
 * Requests for figures stay open until a test resolves them through `answers`, which makes late
 * and reordered answers possible. The figures are drawn by a small registered component that
 * prints the data it is given, so the tests can read them as text.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { equals } from '../../core/api/query'
import { toasts } from '../../core/messages'
import { registerComponents } from '../../core/registry'
import type { DataRecord } from '../../core/types'
import ContentSummary from './ContentSummary.vue'

/**
 * Vue prints arrays and objects as indented JSON, hence the space in the expected `"cost": 7`.
 */
const Costs = defineComponent({ props: { parameters: Object }, template: '<i>{{ parameters?.data }}</i>' })
registerComponents({ Costs: async () => ({ default: Costs }) })

/**
 * Of these fields only Asset and Cost are expected to show: Note is not visible in lists, and Code
 * is left out as a barcode although it is.
 */
const schema = {
  name: 'costs',
  entityId: 'asset.assetId',
  properties: {
    'asset.name': { title: 'Asset', type: 'string', listVisible: true },
    cost: { title: 'Cost', type: 'number', format: 'n1', listVisible: true },
    code: { title: 'Code', inputType: 'InputBarcode', listVisible: true },
    note: { title: 'Note', listVisible: false },
  },
}
/**
 * The filter on asset 1 is to give way to the chosen row: for the crane, `year` stays and
 * `assetId` 4 is added behind it.
 */
const operation = { filter: { logic: 'and', filters: [equals('assetId', 1), equals('year', 2026)] } }
const source = { service: 'analytics', resource: 'costs', operation, foreignKeyId: 'assetId' }
const crane = { asset: { assetId: 4, name: 'Crane' }, cost: 1234.56, code: 'x', photoDocumentId: 8 }
/**
 * A photo id of 0 means that there is no photo.
 */
const truck = { asset: { assetId: 5, name: 'Truck' }, cost: 1, photoDocumentId: 0 }

/** The answers on their way, to arrive in any order. */
let answers: ((rows: DataRecord[]) => void)[]

const show = (item: DataRecord, data = source) => {
  const container = { rows: [{ columns: [{ view: { name: 'Costs' } }] }] }
  return mount(ContentSummary, { props: { view: { summary: { datasource: { data }, container } }, schema, item } })
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  answers = []
  vi.spyOn(ApiService, 'fetchDocument').mockResolvedValue(answer({ file: 'data:image/png;base64,AA==' }))
  // Resolvers line up in the order of the requests, so `answers[0]` belongs to the first one that
  // got here.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(
    () => new Promise((resolve) => answers.push((rows) => resolve(answer(rows)))),
  )
})

it('shows the fields, the photo and the figures of the chosen row', async () => {
  const summary = show(crane)
  answers[0]([{ cost: 7 }])
  await flushPromises()
  expect(summary.findAll('dl').map((field) => field.text())).toEqual(['AssetCrane', 'Cost1,234.6'])
  expect(summary.get('img').attributes('src')).toBe('data:image/png;base64,AA==')
  expect(summary.get('i').text()).toContain('"cost": 7')
  expect(vi.mocked(ApiService.fetchItemList).mock.lastCall?.[2]).toEqual({
    filter: { logic: 'and', filters: [equals('year', 2026), equals('assetId', 4)] },
  })
})

it('asks other sources than the analytics as they are defined', () => {
  // No flush is needed, since the request goes out while mounting.
  show(crane, { ...source, service: 'assets' })
  expect(vi.mocked(ApiService.fetchItemList).mock.lastCall?.[2]).toEqual(operation)
})

it('drops what arrives late for a row that was chosen before', async () => {
  const summary = show(crane)
  await summary.setProps({ item: truck })
  // The truck's answer comes first and the crane's after it. The older one must not replace cost
  // 2, nor may the crane's photo appear.
  answers[1]([{ cost: 2 }])
  answers[0]([{ cost: 1 }])
  await flushPromises()
  expect(summary.get('i').text()).toContain('"cost": 2')
  expect(summary.find('img').exists()).toBe(false)
})

it('still shows the fields when the figures could not be read, and reads them on request', async () => {
  // This rejection bypasses the queue, so the request made by the button is the first in
  // `answers`.
  vi.mocked(ApiService.fetchItemList).mockRejectedValueOnce(new Error('Network Error'))
  const summary = show(truck)
  await flushPromises()
  expect(summary.text()).toContain('The figures could not be loaded.')
  expect(summary.text()).toContain('Truck')
  expect(toasts.map(({ text }) => text)).toEqual(['Network Error'])

  await summary.get('button').trigger('click')
  answers[0]([])
  await flushPromises()
  expect(summary.get('i').text()).toBe('[]')
})
