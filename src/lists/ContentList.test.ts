/*
 * Mounts the content list with a mocked service and a mocked `navigate.to`, and checks it from
 * outside by its rows, its buttons, the queries it sends and the cards it opens. The mocked
 * service reads `records` at each call, so a test can change them halfway to play a change made
 * elsewhere. `open` leaves the mounted list in `list`, which `afterEach` unmounts, so a test that
 * opens a second one unmounts the first itself. `sent` gives the latest query for a resource and
 * has to be read after the action whose effect is meant.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { equals } from '../core/api/query'
import { toasts } from '../core/messages'
import { navigate } from '../core/navigation'
import { BarcodeScanService } from '../core/phone/barcodeScanner'
import { registerComponents, registerCreations } from '../core/registry'
import { useEntities } from '../core/stores/entities'
import { useSecurity } from '../core/stores/security'
import type { CardParameters, DataRecord, DataValue, Entity, QueryOperation } from '../core/types'
import type { ViewDefinition } from '../core/views'
import ContentList from './ContentList.vue'
import FilterPopover from './savedQueries/FilterPopover.vue'

const entity: Entity = {
  entityId: 1,
  entityName: 'Vantrel.Asset',
  service: 'assets',
  resource: 'assets',
  friendlyName: 'Asset',
  primaryKey: 'assetId',
}
const schema = {
  name: 'asset',
  entity: 'Asset',
  entityName: 'Vantrel.Asset',
  entityId: 'assetId',
  service: 'assets',
  resource: 'assets',
  properties: { name: { type: 'string' } },
}
/**
 * Of the two actions, only the first has a registered component, so the view names more than the
 * list can offer.
 */
const view: ViewDefinition = {
  schema: 'asset',
  data: { service: 'assets', resource: 'assets', operation: {} },
  details: { view: 'asset-details' },
  barcode: { enabled: true, filterField: 'assetId' },
  mobile: {
    list: { rows: [{ fields: [{ property: 'name' }] }] },
    actions: [{ action: 'AddMeterReading' }, { action: 'OfALaterRoom' }],
  },
}

registerComponents({
  AddMeterReading: async () => ({
    default: {
      props: ['entityId', 'referencedEntityId', 'item'],
      emits: ['close-action-window'],
      setup: (props: DataRecord, { emit }: { emit: (event: string) => void }) => {
        return () => h('button', { id: 'done', onClick: () => emit('close-action-window') }, JSON.stringify(props))
      },
    },
  }),
})

/** What the service holds, by resource. */
let records: Record<string, DataRecord[]>
let list: VueWrapper

async function fetchRecords(_area: string, resource: string) {
  const data: DataValue = records[resource] ?? []
  return { data, status: 200, headers: { 'vantrel-total-count': String(data.length) } }
}

/**
 * `changes` replaces whole blocks of the view: a test that alters one setting of `mobile` and
 * needs the others has to spread `view.mobile` into its own.
 */
async function open(changes: Partial<ViewDefinition> = {}, parameters?: CardParameters) {
  // Attached to the document, because `focus()` has no effect on elements outside it.
  list = mount(ContentList, { props: { view: { ...view, ...changes }, parameters }, attachTo: document.body })
  await flushPromises()
}
/**
 * Undefined when no button has exactly this text, which tests also use to show that one is
 * missing.
 */
const button = (name: string) => list.findAll('button').find((one) => one.text() === name)
const sent = (resource: string) =>
  vi.mocked(ApiService.fetchItemList).mock.calls.findLast((call) => call[1] === resource)?.[2] as QueryOperation

/**
 * Plays a scanner that types like a keyboard: one keydown for each character, then Enter, sent to
 * the body instead of a field. An empty code is Enter alone.
 */
async function scan(code: string) {
  for (const key of [...code, 'Enter'])
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  await flushPromises()
}

beforeEach(() => {
  // The list brings its search back after it was unmounted, so storage, history state and stores
  // are all reset. Otherwise the search of one test could narrow the rows of the next.
  localStorage.clear()
  history.replaceState(null, '')
  setActivePinia(createPinia())
  // Without this right the rows have no links and there is no Add, as a later test shows.
  useSecurity().setUserPermissions([{ name: 'asset-details', permissionTypeId: 3 }])
  toasts.length = 0
  records = {
    assets: [
      { assetId: 4, name: 'Crane' },
      { assetId: 5, name: 'Truck' },
    ],
  }
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([entity]))
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(fetchRecords)
})
afterEach(() => {
  list.unmount()
  // Set by the test of the camera. Left in place, it would make later tests run as if in the app
  // on a phone.
  delete window.Capacitor
})

it('opens a record, and shows what became of it wherever it was changed', async () => {
  await open()
  await list.findAll('.list-row a')[1].trigger('click')
  expect(navigate.to).toHaveBeenCalledWith('asset-details', { templateId: null, contentId: 5 })

  // Crane is missing from the new answer too. That its row disappears shows that the list fetched
  // its rows again, and did not just patch the one that was named.
  records.assets = [{ assetId: 5, name: 'Old truck' }]
  useEntities().updateEntityActions({ action: 'update', itemId: 5, entity })
  await flushPromises()
  expect(list.findAll('.list-row').map((row) => row.text())).toEqual(['Old truck'])
})

it('lets the Tab key through the rows in one step, and the arrow keys from row to row', async () => {
  await open()
  // One link at a time can be reached with Tab, the others carry a tabindex of -1. Which one it is
  // moves along with the focus.
  const stops = () => list.findAll('.list-row a').map((link) => link.attributes('tabindex') !== '-1')
  expect(stops()).toEqual([true, false])

  const [crane, truck] = list.findAll<HTMLElement>('.list-row a')
  crane.element.focus()
  await crane.trigger('keydown', { key: 'ArrowDown' })
  expect(document.activeElement).toBe(truck.element)
  expect(stops()).toEqual([false, true])
})

it('offers the actions whose component exists, in a window over the list', async () => {
  await open()
  const [, truck] = list.findAll('.list-row')
  expect(truck.findAll('button').map((one) => one.attributes('aria-label'))).toEqual(['Add Meter Reading'])

  await truck.find('button').trigger('click')
  // The component is loaded on demand, so its window comes later, and it is looked for in the
  // whole document.
  await vi.waitFor(() => expect(document.querySelector('#done')).not.toBeNull())
  const done = document.querySelector<HTMLElement>('#done')
  expect(JSON.parse(done?.textContent ?? '')).toEqual({ entityId: 1, referencedEntityId: 5, item: records.assets[1] })
  done?.click()
  await vi.waitFor(() => expect(document.querySelector('#done')).toBeNull())
})

it('offers no action that makes a record which the person may not make', async () => {
  registerComponents({ ReportProblem: async () => ({ default: () => null }) })
  // Ties the action to the resource in which it makes a record. The entity of that resource asks
  // for a permission that `beforeEach` does not grant, so of two actions with a component only the
  // meter reading is left.
  registerCreations({ ReportProblem: 'assets' })
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...entity, createPermissionName: 'CreateAssets' }]))
  await open({ mobile: { actions: [{ action: 'ReportProblem' }, { action: 'AddMeterReading' }] } })
  expect(list.findAll('.list-row')[0].findAll('button')).toHaveLength(1)
})

it('opens the record whose barcode was read, or narrows the list to it', async () => {
  await open()
  records.entitycustomfieldvalues = [{ referencedEntityId: 5 }]
  // The quotation marks are not part of the code: what is looked up is A 1, with its inner blank.
  await scan('"A 1"')
  expect(sent('entitycustomfieldvalues').filter?.filters[0]).toEqual({ field: 'value', operator: 'eq', value: 'A 1' })
  expect(navigate.to).toHaveBeenCalledWith('asset-details', { templateId: null, contentId: 5 })

  // Puts a typed search into effect first, to show that the next barcode takes its place:
  // afterwards the condition on the id stands alone.
  await list.find('input').setValue('truck')
  await list.find('input').trigger('change')
  records.entitycustomfieldvalues = [{ referencedEntityId: 99 }]
  await scan('B')
  expect(sent('assets').filter?.filters).toEqual([{ field: 'assetId', operator: 'eq', value: 99 }])

  // A 13-digit EAN that begins with 0 is the same number as the 12-digit UPC without that 0, and
  // either may have been stored, so both are looked for.
  await scan('0036000291452')
  expect(sent('entitycustomfieldvalues').filter?.filters[0]).toEqual({
    logic: 'or',
    filters: [equals('value', '0036000291452'), equals('value', '036000291452')],
  })

  records.entitycustomfieldvalues = []
  await scan('C')
  // Nothing was read here, so the list says so instead of looking for an empty value.
  await scan('')
  expect(toasts.map(({ text }) => text)).toEqual(['No match was found for barcode C.', 'Unable to read the barcode.'])
})

it('scans anew with each tap, also after the camera was refused', async () => {
  window.Capacitor = { isNativePlatform: () => true }
  // Refuses the first tap only. The second one gets a code.
  const camera = vi.spyOn(BarcodeScanService.prototype, 'scan').mockRejectedValueOnce(new Error('Refused'))
  camera.mockResolvedValueOnce({ text: 'A 1', type: 'CODE_39', cancelled: false })
  await open()
  await button('Scan')?.trigger('click')
  await flushPromises()
  await button('Scan')?.trigger('click')
  await flushPromises()
  // The refusal leaves no message. The one for A 1, which no record here has, proves that the
  // second tap reached the camera.
  expect(toasts.map(({ text }) => text)).toEqual(['No match was found for barcode A 1.'])
})

it('searches once for what was typed, without the blank that phones put behind a word', async () => {
  await open()
  // Forgets the calls made while opening but keeps the mock working, so the two counted at the end
  // are the search and its removal.
  vi.mocked(ApiService.fetchItemList).mockClear()
  await list.find('input').setValue('truck ')
  // `setValue` has already fired an input event, so the same text is announced twice and must
  // still be asked for once.
  await list.find('input').trigger('change')
  await flushPromises()
  expect(sent('assets').filter?.filters).toEqual([
    { logic: 'or', filters: [{ field: 'name', operator: 'contains', value: 'truck' }] },
  ])
  // The button with which Quasar clears a field. Afterwards the query has no filter at all, not an
  // empty group.
  await list.find('.q-field__focusable-action').trigger('click')
  await flushPromises()
  expect(sent('assets').filter).toBeUndefined()
  const searches = vi.mocked(ApiService.fetchItemList).mock.calls.filter((call) => call[1] === 'assets')
  expect(searches).toHaveLength(2)
})

const operation = { filter: { filters: [equals('name', 'a')] } }

// The third value is what is left of the condition once the filter is cleared: nothing of a saved
// query, but "a" where the list was opened about something.
it.each<[string, CardParameters, string | undefined, string]>([
  ['a saved query, which can be cleared', { queryId: 3 }, undefined, 'Saved filter "Cranes"'],
  ['a saved query that brings its conditions', { queryId: 3, operation }, undefined, 'Saved filter "Cranes"'],
  ['what it is about, which stays', { operation, figure: 'Cranes' }, 'a', 'Cranes'],
])('starts with %s', async (_, parameters, remaining, name) => {
  const saved = { queryId: 3, name: 'Cranes', value: JSON.stringify({ operation }) }
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer(saved))
  await open({}, parameters)
  expect(list.get('[role=status]').text()).toBe(name)
  // An entry that is a group has no value of its own, so the check yields false for it.
  const value = () => sent('assets').filter?.filters.map((entry) => 'value' in entry && entry.value)[0]
  expect(value()).toBe('a')
  // Only a filter that can be cleared is marked as in effect.
  expect(list.find('[aria-label="in effect"]').exists()).toBe(!remaining)

  list.getComponent(FilterPopover).vm.$emit('filter', null)
  await flushPromises()
  expect(value()).toBe(remaining)
  expect(list.find('[aria-label="in effect"]').exists()).toBe(false)
})

it('asks for its rows along with what describes them, in the same words, and waits for no column that it lacks', async () => {
  // The promise below runs its function at once and replaces this empty one, so `describe` can
  // release the schema whenever the test wants.
  let describe = () => {}
  vi.mocked(ApiService.fetchSchema).mockReturnValue(
    new Promise((resolve) => (describe = () => resolve(answer(schema)))),
  )
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...entity }]))
  // The custom fields never answer, and the rows have to appear all the same.
  vi.mocked(ApiService.fetchItemList).mockImplementation(async (_area, resource) =>
    resource === 'customfields' ? new Promise(() => {}) : answer(records[resource] ?? []),
  )
  const mine = {
    filter: { filters: [equals('driver.personId', '@personId')] },
    orderBy: [{ field: 'name', dir: 'asc' }],
  }
  await open({ data: { service: 'assets', resource: 'assets', operation: mine } })
  const asked = () => vi.mocked(ApiService.fetchItemList).mock.calls.filter(([, resource]) => resource === 'assets')
  // The rows were asked for while the schema was still held back.
  expect(asked()).toHaveLength(1)

  describe()
  await vi.waitFor(() => expect(list.text()).toContain('Crane'))
  expect(asked()[1]).toEqual(asked()[0])
})

it('still has the search for whoever comes back from another screen', async () => {
  await open()
  await list.find('input').setValue('truck')
  await list.find('input').trigger('change')
  await flushPromises()
  // The next list is a new component, so the text can only come from something that outlives this
  // one.
  list.unmount()
  await open()
  expect(list.find('input').element.value).toBe('truck')
})

// `count` cuts the two templates down to what the service knows. A single one is taken without
// asking. With two, the person has to choose first, so no parameters are expected.
it.each([
  ['no templates', {}, 0, { templateId: null, contentId: null }],
  ['one template', { isTemplated: true }, 1, { templateId: 8, contentId: null }],
  ['a choice of templates', { isTemplated: true }, 2, undefined],
])('adds a record of a kind with %s', async (_, more, count, parameters) => {
  vi.mocked(ApiService.fetchEntity).mockResolvedValue(answer([{ ...entity, ...more }]))
  records.templates = [
    { templateId: 8, templateName: 'Vehicle' },
    { templateId: 9, templateName: 'Machine' },
  ].slice(0, count)
  await open()
  await button('Add')?.trigger('click')
  await flushPromises()
  if (parameters) expect(navigate.to).toHaveBeenCalledWith('asset-details', parameters)
  else expect(document.body.textContent).toContain('Select Asset Template')
})

it('offers neither Add nor Filter where the definition or the rights deny it', async () => {
  await open({ mobile: { ...view.mobile, canAdd: false, canFilter: false } })
  expect([button('Add'), button('Filter')]).toEqual([undefined, undefined])
  list.unmount()

  vi.mocked(ApiService.fetchEntity).mockResolvedValue(
    answer([{ ...entity, createPermissionName: 'AssetObjects-Create' }]),
  )
  // Drops the entity that the first list loaded, so that the one with a permission for creating
  // takes its place.
  useEntities().clear()
  await open()
  // The right to create decides about Add alone: Filter is still there.
  expect([button('Add'), button('Filter') !== undefined]).toEqual([undefined, true])
})

it('leads to no card that the person may not open', async () => {
  // Takes back the right that `beforeEach` gave. The rows stay readable, but lead nowhere.
  useSecurity().setUserPermissions([])
  await open()
  expect(list.text()).toContain('Crane')
  expect([list.find('.list-row a').exists(), button('Add')]).toEqual([false, undefined])
})

it.each(['fetchSchema', 'fetchItemList'] as const)('can be tried again after a failure of %s', async (method) => {
  // Fails at each call until it is replaced, so the method has to be mended before the button is
  // pressed.
  vi.mocked(ApiService[method]).mockRejectedValue(new Error('Network Error'))
  await open()
  expect(list.text()).toContain('This list could not be loaded.')
  // A failure must not look like an empty list.
  expect(list.text()).not.toContain('nothing here')

  if (method === 'fetchSchema') vi.mocked(ApiService.fetchSchema).mockResolvedValue(answer(schema))
  else vi.mocked(ApiService.fetchItemList).mockImplementation(fetchRecords)
  await button('Try again')?.trigger('click')
  await flushPromises()
  expect(list.text()).toContain('Crane')
})
