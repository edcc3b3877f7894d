/*
 * Prints the parts and labor report of a work order from fixed rows and compares its tables cell
 * by cell. The function print fills the settings, mocks the lists by resource, mounts the report
 * and flattens each table into one list of cell texts, with the rows running on into each other.
 * The expected lists are put together from part, performed and bought, so the cases differ only
 * where the type or the status of the order matters.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useSettings } from '../../core/stores/settings'
import PartsAndLabor from './PartsAndLabor.vue'

const system = { code: '013', description: 'Brakes' }
const assembly = { code: '001', description: 'Front Brakes', systemCode: system }
/**
 * The codes nest from the component up to the system, and the report joins them from the top: 013,
 * 001 and 002 become 013-001-002.
 */
const component = { code: '002', description: 'Brake Pad', assemblyCode: assembly }
const task = { workRequestId: 5, disposition: { status: { name: 'Closed' } } }
const tasks = [
  { ...task, taskId: 1, name: 'Replace the pads', componentCode: component, failureCode: { code: '01', name: 'Worn' } },
  { ...task, taskId: 2, name: 'Road test', systemCode: null, componentCode: null },
]
/**
 * Keyed by resource. The tasks come grouped under their work request, the other lists are flat.
 */
const rows: Record<string, object[]> = {
  tasks: [{ key: { WorkRequestId: 5 }, items: tasks }],
  workrequests: [{ workRequestId: 5, workRequestName: 'WR-5', description: 'Squeals' }],
  timesegments: [
    { taskId: 1, workDescription: 'Brakes' },
    { taskId: 1, workDescription: 'Tires' },
  ],
  taskpartusages: [
    {
      part: { manufacturerIdentifier: 'P-1', description: 'Pad' },
      quantity: 2,
      unitCost: 10,
      totalTaxes: 1,
      totalFees: 0.5,
      totalOtherCosts: 0,
      totalCost: 23,
    },
  ],
  externalworkorderlaboritems: [{ laborDescription: 'Fitting', laborHours: 1.5, laborCost: 90, taxCost: 6 }],
}

async function print(type: string, status: string) {
  setActivePinia(createPinia())
  const key = 'Vantrel.Inventory.PartPricingDecimalPlaces'
  useSettings().items = [{ settingId: 1, key, value: '2', settingTypeId: 1 }]
  // Only the first task has used anything.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) =>
    answer(JSON.stringify(query).includes('"taskId","operator":"eq","value":2') ? [] : (rows[resource] ?? [])),
  )
  const item = { workOrderId: 7, workOrderType: { name: type }, disposition: { status: { name: status } } }
  const report = mount(PartsAndLabor, { props: { view: { name: 'PartsAndLabor' }, item, entityId: 123 } })
  await flushPromises()
  const tables = report.findAll('table').map((table) => table.findAll('td').map((cell) => cell.text()))
  return { tables, isEstimated: report.text().includes('are estimated') }
}

/**
 * An open order adds up what it shows: 2 times $10.00 is $20.00, and 1 + 0.5 + 0 is $1.50, which
 * makes $21.50. A closed one shows the stored totalCost of 23 instead.
 */
const part = ['013-001-002 Brake Pad', 'P-1', 'Pad', '01 Worn', '2', '$10.00', '$20.00', '$1.50']
/**
 * The descriptions of both time segments share one cell. The work request is named once for its
 * two tasks, so the second row is a cell shorter. A task with neither component nor system code
 * shows a dash.
 */
const performed = [
  ...['013 Brakes', '', 'Replace the pads', 'Brakes | Tires', 'WR-5 (Squeals)'],
  ...['-', '', 'Road test', ''],
]
/**
 * An external order prints these six before each task name. Its labor comes to 90 + 6 = $96.00.
 */
const bought = ['', '', '', '', '', '']

it.each([
  ['Internal', 'Open', [[...part, '$21.50', 'Total $21.50'], performed]],
  // What the rows show is what their sum holds.
  ['Internal', 'Closed', [[...part, '$23.00', 'Total $23.00'], performed]],
  [
    'External',
    'Closed',
    [
      [...bought, 'Replace the pads', ...bought, 'Road test'],
      ['', '01 Worn', 'Fitting', '1.50', '$90.00', '$6.00', '$96.00', 'Total $96.00'],
    ],
  ],
])('prints the tables of an order that is %s and %s', async (type, status, tables) => {
  expect(await print(type, status)).toEqual({ tables, isEstimated: status === 'Open' })
})
