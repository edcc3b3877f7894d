/*
 * Runs the work history of an asset, order or task against a service that is played by one stub.
 * The stub tells requests apart by their resource and by the text of their query, and records them
 * in order. Tests change the shared variables to alter its answers, open the block, and then
 * compare the listed orders, the switch that narrows to certain systems, and the recorded
 * requests.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import AssetWorkHistory from './AssetWorkHistory.vue'
import AssetWorkHistoryDetails from './AssetWorkHistoryDetails.vue'

/**
 * Task and order share their number, so WO-5 on the page stands for task 5.
 */
const finished = (taskId: number) => ({
  taskId,
  workRequest: { workOrder: { workOrderId: taskId, workOrderIdentifier: `WO-${taskId}`, dateTimeCompleted: null } },
})

let requests: DataRecord[]
/** Finished tasks on the system that the record is about. */
let ofSystem: DataRecord[]
/**
 * Read on each request, so a test can let the service fail first and recover later.
 */
let isOffline: boolean
/** Conditions by resource, in the order of the requests. */
let asked: [resource: string, filter: string][]

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  requests = [{ workRequestId: 3, assetId: 7 }]
  ofSystem = [finished(5)]
  isOffline = false
  asked = []
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    if (isOffline) throw new Error('Offline')
    // The query is kept as text, so conditions are found by searching for their exact JSON,
    // including the order of their properties.
    const filter = JSON.stringify(query)
    asked.push([resource, filter])
    if (resource === 'workrequests') return answer(requests)
    if (resource === 'systemcodes') return answer([{ systemCodeId: 2 }])
    if (resource === 'assets') return answer([{ assetId: 7 }])
    if (resource === 'inventorytransactiondetails') return answer([])
    // Without Closed this is the search for the systems of an order's tasks. The answer has a
    // repeated and an empty key, both of which must drop out.
    if (!filter.includes('"Closed"')) return answer([{ systemCodeId: 2 }, { systemCodeId: null }, { systemCodeId: 2 }])
    // A closed search that names systemCodeId is the narrowed one. The expanded names in the other
    // search spell SystemCode with a capital and do not match.
    return answer(filter.includes('systemCodeId') ? ofSystem : [5, 6, 8].map(finished))
  })
})

async function open(item: DataRecord) {
  const view = { name: 'AssetWorkHistoryDetails' }
  const block = mount(AssetWorkHistoryDetails, { props: { item, view, entityId: 1 } })
  await flushPromises()
  // The pattern takes a single digit, so the orders in these tests have to stay below 10.
  const orders = () => block.text().match(/WO-\d/g) ?? []
  const press = async (name: string) => {
    // When no button has that name nothing is pressed, and the expectation that follows has to
    // notice it.
    await block
      .findAll('button, [role=button]')
      .find((one) => one.text().includes(name))
      ?.trigger('click')
    await flushPromises()
  }
  // The switch is looked up anew each time, because it may come or go with a render.
  return { block, orders, press, narrowing: () => block.find('[role=switch]') }
}

/**
 * It carries neither the key of its asset nor that of its system, so both have to be looked up by
 * code and identifier.
 */
const task = { taskId: 1, systemCode: { code: '020' }, workRequest: { asset: { primaryAssetIdentifier: '1102' } } }

// The last column is the state of the switch, or undefined where there is none. An asset shows two
// of its three tasks until more are asked for. A purchase order is narrowed like a work order, but
// without a switch.
it.each([
  ['an asset', { assetId: 7 }, ['WO-5', 'WO-6'], undefined],
  ['a work order', { workOrderId: 4, assetId: 7 }, ['WO-5'], 'true'],
  ['a purchase order', { purchaseOrderId: 4 }, ['WO-5'], undefined],
  ['a task', task, ['WO-5'], 'true'],
])('shows what was done last, of the systems that %s is about', async (_, item, shown, isNarrowed) => {
  const { orders, narrowing } = await open(item)
  expect(orders()).toEqual(shown)
  expect(narrowing().exists() ? narrowing().attributes('aria-checked') : undefined).toBe(isNarrowed)
  // Asset 7 is reached in different ways: from the record, from the first request of the order, or
  // by the identifier of the task.
  expect(asked.at(-1)?.[1]).toContain('{"field":"workRequest.assetId","operator":"eq","value":7}')
})

it('shows everything when nothing was done on those systems, and more on request', async () => {
  ofSystem = []
  const { block, orders, press, narrowing } = await open(task)
  expect(narrowing().attributes('aria-checked')).toBe('false')
  await press('more')
  expect(orders()).toEqual(['WO-5', 'WO-6', 'WO-8'])
  // Turning the switch on by hand holds even though it leads to an empty list.
  await narrowing().trigger('click')
  expect(block.text()).toContain('No history to display')
})

it('keeps the parts open that belong to a task, also when that comes to stand elsewhere', async () => {
  ofSystem = [finished(6)]
  const { block, press, narrowing } = await open(task)
  await press('Parts')
  expect(block.text()).toContain('No parts specified.')
  await narrowing().trigger('click')
  // Narrowed, task 6 stands first; among all tasks it comes second after 5. The open state has to
  // follow the task and not the position.
  expect(block.findAll('[aria-expanded]').map((row) => row.attributes('aria-expanded'))).toEqual([
    'false',
    'true',
    'false',
  ])
})

it('keeps each value in its place, whichever a task lacks', async () => {
  const workReason = { code: '03', name: 'Recall' }
  const systemCode = { code: '020', description: 'Engine' }
  ofSystem = [
    { ...finished(5), workReason, componentCode: { assemblyCode: { systemCode } } },
    { ...finished(6), workReason },
  ]
  const { block } = await open(task)
  const values = block.findAll('.cells').map((row) => row.findAll('span').map((value) => value.text()))
  // The first cell is left out of the comparison. Task 6 has no component, so an empty text must
  // hold that place, or its reason would move under the wrong heading.
  expect(values.map(([, ...codes]) => codes)).toEqual([
    ['020 - Engine', '03 Recall', ''],
    ['', '03 Recall', ''],
  ])
})

it('asks for no tasks at all of an order without requests', async () => {
  requests = []
  await open({ workOrderId: 4, assetId: 7 })
  // The single search for tasks is the one for asset 7, whose key the record brings along. A
  // search for the systems would make a second one.
  expect(asked.map(([resource]) => resource)).toEqual(['workrequests', 'tasks'])
})

it('offers to read again what could not be read', async () => {
  isOffline = true
  const { block, orders, press } = await open({ assetId: 7 })
  expect(block.text()).toContain('could not be loaded')
  isOffline = false
  await press('Try again')
  expect(orders()).toEqual(['WO-5', 'WO-6'])
})

it.each([
  [1, ''],
  [2, 'Work History'],
])('beside a purchase order of type %s shows "%s"', async (purchaseTypeId, title) => {
  const parameters = { item: { purchaseOrderId: 4, purchaseTypeId } }
  const card = mount(AssetWorkHistory, { props: { view: {}, parameters } })
  await flushPromises()
  expect(card.find('h2').exists() ? card.get('h2').text() : '').toBe(title)
  // Without a title the card also sends no request, rather than only hiding what it has read.
  expect(asked.length > 0).toBe(Boolean(title))
})
