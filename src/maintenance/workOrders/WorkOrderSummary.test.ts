/*
 * Mounts the summary of work order 7 and checks its counts of open work, its costs and its note on
 * meter readings, at first and after a change elsewhere. The item passed in has only an id; the
 * status comes from the mocked fetchItem, which store sets up. The list mock looks at open and
 * failing at the time of the call, so a test changes them first and then announces a change or
 * presses the button to make the summary read again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import WorkOrderSummary from './WorkOrderSummary.vue'

/** The order as it is stored. */
const store = (status: string) => {
  const order = { workOrderType: { name: 'Internal' }, disposition: { status: { name: status } } }
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer(order))
}

/** What is still open, by resource. */
let open: Record<string, number>
let failing: string[]

beforeEach(() => {
  setActivePinia(createPinia())
  open = { workrequests: 2, tasks: 3 }
  failing = []
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) => {
    if (failing.includes(resource)) throw new Error('Offline')
    // The tax line is served whatever the status of the order is. An open order that shows no
    // costs does so by its status, not for lack of data.
    const data = resource === 'financialtransactiondetails' ? [{ detailName: 'Tax', transactionCurrencyValue: 5 }] : []
    return { ...answer(data), headers: { 'vantrel-total-count': String(open[resource]) } }
  })
  // True stands for a required reading that is missing; the meter test turns it to false.
  vi.spyOn(ApiService, 'fetchItemAction').mockResolvedValue(answer(true))
})

async function show(status = 'Open') {
  store(status)
  const props = { view: { name: 'WorkOrderSummary' }, item: { workOrderId: 7 }, entityId: 123, referencedEntityId: 7 }
  const summary = mount(WorkOrderSummary, { props })
  await flushPromises()
  return summary
}

async function announce(entityName: string, itemId: number, entityId = 1) {
  const entity = { entityId, entityName, service: '', resource: '', friendlyName: '', primaryKey: '' }
  // Goes through the entities store, where the summary learns of changes without any new props.
  useEntities().updateEntityActions({ action: 'update', itemId, entity })
  await flushPromises()
}

// Task 99 brings a new count although nothing here ties it to this order. Of the work orders only
// its own id 7 does: after a change of 8, the old 3 stays.
it.each([
  ['Vantrel.Task', 99, 1, 0],
  ['Vantrel.WorkOrder', 7, 123, 0],
  ['Vantrel.WorkOrder', 8, 123, 3],
])('counts what is open, and again after a change of %s %i', async (entityName, itemId, entityId, openTasks) => {
  const summary = await show()
  expect(summary.text()).toMatch(/Open Work Requests:\s*2\s*Open Tasks:\s*3/)

  open.tasks = 0
  await announce(entityName, itemId, entityId)
  expect(summary.text()).toMatch(new RegExp(`Open Tasks:\\s*${openTasks}`))
})

it('looks into the books once the order is stored as closed', async () => {
  const summary = await show()
  expect(summary.text()).toContain('No costs to display')
  store('Closed')
  await announce('Vantrel.WorkOrder', 7, 123)
  expect(summary.text()).toMatch(/Total Cost: \$5/)
})

it('misses a meter reading until one was taken', async () => {
  const summary = await show()
  expect(summary.text()).toContain('Missing required meter readings')
  vi.mocked(ApiService.fetchItemAction).mockResolvedValue(answer(false))
  await announce('Vantrel.MeterReading', 1)
  expect(summary.text()).not.toContain('Missing')
})

it('shows the counts without the costs, and never says that there are none when they could not be read', async () => {
  failing = ['financialtransactiondetails']
  const summary = await show('Closed')
  expect(summary.text()).toContain('Open Tasks')
  expect(summary.text()).not.toContain('No costs')
  failing = []
  // The button reads again, and the costs appear without mounting anew.
  await summary.get('button').trigger('click')
  await flushPromises()
  expect(summary.text()).toMatch(/Total Cost: \$5/)
})
