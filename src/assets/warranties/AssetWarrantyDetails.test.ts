import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { formHostKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import AssetWarrantyDetails from './AssetWarrantyDetails.vue'

const lasts = (metric: number, measureName: string, measureTypeName: string) => ({
  metric,
  measure: { measureName, measureType: { measureTypeName } },
})
const warranties: Record<number, unknown[]> = {
  1: [lasts(2, 'Years', 'Time')],
  2: [lasts(100_000, 'Miles', 'Distance'), lasts(1, 'Years', 'Time')],
  3: [],
}
const stored = {
  assetWarrantyId: 5,
  warrantyId: 1,
  activationDate: new Date('2024-03-05T10:00'),
  expirationDate: new Date('2030-01-01T10:00'),
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, _resource, id) =>
    answer({ warrantyMetrics: warranties[Number(id)] }),
  )
})

async function open(record: DataRecord = stored) {
  const item = reactive({ ...record })
  const waitFor = vi.fn((work: Promise<unknown>) => void work.catch(() => {}))
  const view = mount(AssetWarrantyDetails, {
    props: { schema: { name: 'asset-warranty', properties: {} }, item },
    global: { provide: { [formHostKey]: { refusedSaves: 0, waitFor } } },
  })
  await flushPromises()
  const change = async (values: DataRecord) => {
    Object.assign(item, values)
    await flushPromises()
  }
  return { item, view, change, waitFor }
}

it('begins a new warranty now, and ends it as long after that as the chosen one holds', async () => {
  const { item, change } = await open({ assetWarrantyId: 0, warrantyId: 0, activationDate: null, expirationDate: null })
  expect(item.activationDate).toBeInstanceOf(Date)
  await change({ activationDate: new Date('2026-03-05T10:00') })
  await change({ warrantyId: 1 })
  expect(item.expirationDate).toEqual(new Date('2028-03-05T10:00'))
})

it('leaves a stored date alone until the person changes what it follows from', async () => {
  const { item, view, change } = await open()
  await change({ activationDate: null })
  await view.setProps({ item: reactive({ ...stored, activationDate: new Date('2024-04-05T10:00') }) })
  expect(item.expirationDate).toEqual(stored.expirationDate)
  await change({ warrantyId: 2, activationDate: new Date('2025-03-05T10:00') })
  expect(view.props('item').expirationDate).toEqual(stored.expirationDate)
})

it.each([
  ['counts no time', 2, 0],
  ['does not say how long it holds', 3, 1],
])('works out no date for a warranty that %s', async (_, warrantyId, faults) => {
  const { item, change, waitFor } = await open()
  await change({ warrantyId })
  await change({ activationDate: new Date('2025-03-05T10:00') })
  expect(item.expirationDate).toEqual(stored.expirationDate)
  const outcomes = await Promise.allSettled(waitFor.mock.calls.map(([work]) => work))
  expect(outcomes.filter(({ status }) => status === 'rejected')).toHaveLength(faults * 2)
  expect(toasts.length > 0).toBe(faults > 0)
})
