/*
 * Checks how the block for the maintenance interval of a work request saves a choice and how it
 * gives way to a colleague's. The details screen is replaced by a reactive object handed in
 * through provide, with the stored record in original and the edited one in the item prop. The
 * first test presses the block's own button and compares the request sent with both records. The
 * second swaps original under the block and then runs the last steps before a save, which the
 * block can refuse.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { createUnfinishedWork } from '../../screens/saving/unfinishedWork'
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
  // Queued for the first call alone. The mockResolvedValue set further down becomes the default
  // behind it and does not remove it, so the first press fails and the second succeeds.
  const update = vi.spyOn(ApiService, 'updateItem').mockRejectedValueOnce(new Error('Offline'))

  // The stored disposition is 1 while the item below says 6, and the typed description exists only
  // in the item. The difference shows which record each value of the request was taken from.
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
  // A due value of 0 has to be printed like any other number; a check for truthiness would drop
  // it.
  expect(block.text()).toMatch(/Oil, Service.*Due Value:\s*0/)

  update.mockResolvedValue(answer({}))
  // The button is gone once the request is tied.
  for (const isOffered of [true, false]) {
    // The first round meets the refusal, so the button must still be offered. The second round
    // stores the interval and the button goes.
    await block.findAll('button').at(-1)?.trigger('click')
    await flushPromises()
    expect(block.text().includes('Save PM Interval')).toBe(isOffered)
  }
  // Skips the refused call and takes the second. It carries the typed description but disposition
  // 1 from the stored record, so saving the interval does not close the request along the way.
  const [, sent] = update.mock.calls.map(([, , , request]) => request)
  expect(sent).toMatchObject({ pmIntervalId: 4, description: 'Typed', dispositionId: 1 })
})

it.each([
  ['by the next save', false, 1],
  ['unless a command has said so', true, 0],
])('tells whoever has chosen an interval that a colleague was faster, %s', async (_case, isTold, refusals) => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  const item = reactive({ workRequestId: 7, assetId: 2, pmIntervalId: 4 })
  // Writes into the same reactive item that the block is given, so values filled in by way of the
  // screen can be read from item.
  const fillIn = (values: object) => Object.assign(item, values)
  const screen = reactive({ original: {}, fillIn, hasTold: () => isTold })
  const { beforeSending, takeLastSteps } = createUnfinishedWork()
  const provide = { [detailsScreenKey]: screen, [formHostKey]: { beforeSending } }
  mount(WorkRequestPmInterval, { props: { item }, global: { provide } })

  // Stands for a refreshed record in which a colleague has chosen 5 instead of 4. The next line
  // looks without waiting for a tick, so the item has to follow at once.
  screen.original = { pmIntervalId: 5 }
  expect(item.pmIntervalId).toBe(5)
  const refuse = vi.fn()
  // Saves twice in a row. Unless a command has told already, the first is refused and the second
  // passes, which makes one refusal; otherwise both pass.
  for (const save of [takeLastSteps, takeLastSteps]) await save().catch(refuse)
  expect(refuse).toHaveBeenCalledTimes(refusals)
})
