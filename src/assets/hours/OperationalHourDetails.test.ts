/*
 * Checks that operational hours are saved as two records, the hours and their segment, in that
 * order. Service calls are stubbed and noted in one list, and a small screen object is provided
 * around the component because saving passes through it. Each test opens the component, calls save
 * and compares the list.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, type SaveRequest } from '../../core/contexts'
import type { DataRecord } from '../../core/types'
import OperationalHourDetails from './OperationalHourDetails.vue'

const schema = { name: 'asset-operational-hour', properties: {} }
const times = { dayOfTheWeek: 'Monday', startTime: '07:00', duration: '8:30' }

/** What has been sent, in order: where to, under which key, and the record. */
async function open(item: DataRecord, relatedItem?: DataRecord) {
  setActivePinia(createPinia())
  const sent: unknown[][] = []
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_, resource, record) => {
    // Noted before the failure below, so the attempt that fails is in the list as well.
    sent.push([resource, 'new', record])
    // Only the second call fails, since the list keeps growing: one interruption and then a
    // working service.
    if (sent.length === 2) throw new Error('Offline')
    return answer({ ...record, operationalHourId: 8, operationalHourSegmentId: 9 })
  })
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, resource, id, record) => {
    sent.push([resource, id, record])
    return answer(record)
  })
  const screen = {
    original: item,
    // Calls the send function that the component hands over, with the segment on screen, and
    // passes on its failure.
    processSave: async ({ send }: SaveRequest = {}) => void (await send?.(item)),
    networkActivity: false,
    loading: false,
    disableChildTemplateSchemata: [],
    showBlock() {},
  }
  const view = mount(OperationalHourDetails, {
    props: { schema, item, relatedItem },
    global: { provide: { [detailsScreenKey]: screen } },
  })
  await flushPromises()
  return { save: () => view.vm.processSave(), sent }
}

it('stores the hours of an asset in two records, and goes on after a failure where it has stopped', async () => {
  const { save, sent } = await open({ operationalHourSegmentId: 0 }, { assetId: 3 })
  await expect(save()).rejects.toThrow('Offline')
  await save()
  // The first save creates the hours with key 8 and fails at the segment. The second one changes
  // hours 8 instead of creating them twice, and then creates the segment that refers to them.
  expect(sent).toMatchObject([
    ['operationalhours', 'new', { assetId: 3 }],
    ['operationalhoursegments', 'new', { operationalHourId: 8 }],
    ['operationalhours', 8, { assetId: 3 }],
    ['operationalhoursegments', 'new', { operationalHourId: 8 }],
  ])
})

it('changes each of the two by its own key', async () => {
  const operationalHour = { operationalHourId: 4, name: 'Day Shift', assetId: 3 }
  const segment = { operationalHourSegmentId: 5, operationalHourId: 4, ...times }
  // The segment on screen has only the key of its hours; the name and asset come from this answer.
  // Both have to be sent back whole, but the hours must not travel inside the segment.
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ ...segment, operationalHour }))
  const { save, sent } = await open(segment)
  await save()
  expect(sent).toEqual([
    ['operationalhours', 4, operationalHour],
    ['operationalhoursegments', 5, segment],
  ])
})
