import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import WorkRequestPmInterval from './WorkRequestPmInterval.vue'

it('sends the interval until it is stored, and leaves closing the request to the Save of the screen', async () => {
  setActivePinia(createPinia())
  const entity = { entityId: 159, entityName: 'Vantrel.WorkRequest', friendlyName: 'Work Request' }
  const place = { service: 'maintenance', resource: 'workrequests', primaryKey: 'workRequestId' }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([{ ...entity, ...place }]))
  const pmInterval = { name: 'Oil', pmIntervalGroup: { pm: { name: 'Service' } } }
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(
    answer([{ pmIntervalId: 4, intervalDueValue: 0, pmInterval }]),
  )
  const update = vi.spyOn(ApiService, 'updateItem').mockRejectedValueOnce(new Error('Offline'))

  const screen = reactive({
    original: { dispositionId: 1, pmIntervalId: null },
    processSave: async () => {},
    catchUp: async () => {},
    isReadonly: false,
    networkActivity: false,
    loading: false,
    disableChildTemplateSchemata: [],
    showBlock() {},
  })
  const block = mount(WorkRequestPmInterval, {
    props: {
      view: { name: 'WorkRequestPmInterval' },
      item: reactive({ workRequestId: 7, assetId: 2, dispositionId: 6, description: 'Typed', pmIntervalId: 4 }),
      entityId: 159,
    },
    global: { provide: { [detailsScreenKey]: screen } },
  })
  await flushPromises()
  expect(block.text()).toMatch(/Oil, Service.*Due Value:\s*0/)

  update.mockResolvedValue(answer({}))
  // The button is gone once the request is tied.
  for (const isOffered of [true, false]) {
    await block.findAll('button').at(-1)?.trigger('click')
    await flushPromises()
    expect(block.text().includes('Save PM Interval')).toBe(isOffered)
  }
  const [, sent] = update.mock.calls.map(([, , , request]) => request)
  expect(sent).toMatchObject({ pmIntervalId: 4, description: 'Typed', dispositionId: 1 })
})
