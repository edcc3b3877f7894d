/*
 * Checks the state input, which offers a status and, below it, the dispositions of that status,
 * and writes the chosen disposition to the record. The dispositions come from the workflow store,
 * so `open` fills the store through a mocked service before `show` mounts the input. The form
 * around it is only a provided object, whose `isNew` decides whether a value may be filled in and
 * whose `unfinished` set shows when a choice is incomplete. The tests read the changed record, the
 * offered names and that set.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { answer } from '../core/api/answer.fixture'
import { constants } from '../core/constants'
import { formKey } from '../core/contexts'
import { useSettings } from '../core/stores/settings'
import { useWorkflows } from '../core/stores/workflows'
import type { DataRecord } from '../core/types'
import InputDropDown from './InputDropDown.vue'
import InputState from './InputState.vue'

const statusIds: Record<string, number> = { Draft: 1, Open: 2, Closed: 3, Active: 4, Inactive: 5 }
/**
 * Each row gives id, name and status. The order matters: the first fitting row is the one that a
 * new record starts with.
 */
const workflows: Record<string, [id: number, name: string, status: string][]> = {
  WorkOrder: [
    [10, 'Planned', 'Draft'],
    [11, 'Requested', 'Open'],
    [12, 'Approved', 'Open'],
    [13, 'Review', 'Open'],
    [14, 'Completed', 'Closed'],
    [15, 'Not Needed', 'Closed'],
  ],
  Asset: [
    [20, 'Sold', 'Inactive'],
    [21, 'In Service', 'Active'],
    [22, 'Out of Service', 'Active'],
  ],
  Import: [[30, 'Waiting', 'Draft']],
}
/**
 * Flattens the table into one mapping for each pair of entity and disposition, with the status
 * nested in the disposition.
 */
const mappings = Object.entries(workflows).flatMap(([entity, dispositions]) =>
  dispositions.map(([dispositionId, dispositionName, name]) => {
    const statusId = statusIds[name]
    const disposition = { dispositionId, dispositionName, statusId, status: { statusId, name } }
    return { entity: { entityName: `Vantrel.${entity}` }, disposition }
  }),
)

// A new Pinia for each test, so that no workflows or settings are carried over from the one
// before.
beforeEach(() => setActivePinia(createPinia()))

async function open(entity: string, dispositionId: number | null, resource?: DataRecord, isNew = false) {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(mappings))
  await useWorkflows().fetchAllStates()
  return show(entity, dispositionId, resource, isNew)
}

/**
 * Kept apart from `open` so that a test can mount the input after the workflows have failed to
 * load.
 */
async function show(entity: string, dispositionId: number | null, resource?: DataRecord, isNew = false) {
  const item: DataRecord = reactive({ dispositionId })
  // Called again at each render, so that the input gets the current id back after it has written
  // one, as with `v-model`.
  const bound = () => ({
    modelValue: item.dispositionId,
    'onUpdate:modelValue': (value: unknown) => (item.dispositionId = value),
  })
  const unfinished = new Set<string>()
  const form = mount(() => h(InputState, { title: 'State', entity, resource, item, ...bound() }), {
    global: { provide: { [formKey]: { isNew, validationErrors: null, unfinished } } },
  })
  await flushPromises()
  // Gives one list of names for each drop-down. The name is taken as the second property of a row,
  // so it has to follow the id there.
  const offered = () =>
    form.findAllComponents(InputDropDown).map((choice) => choice.props('data')?.map((one) => Object.values(one)[1]))
  const choose = async (index: number, value: number) => {
    form.findAllComponents(InputDropDown)[index].vm.$emit('update:modelValue', value)
    await flushPromises()
  }
  return { form, item, offered, choose, unfinished }
}

// In the last case the default Planned is suppressed, and so is Requested, the first open one;
// that leaves Approved with id 12.
it.each([
  ['the first open one', 'WorkOrder', undefined, 11],
  ['the first active one', 'Asset', undefined, 21],
  ['the first one where none is open or active', 'Import', undefined, 30],
  ['the default, whatever its status', 'WorkOrder', { default: 'Completed' }, 14],
  [
    'the first open one when the default is not allowed',
    'WorkOrder',
    { default: 'Planned', suppressedDispositions: ['Planned', 'Requested'] },
    12,
  ],
])('starts a new record with %s', async (_, entity, resource, expected) => {
  const { item, form } = await open(entity, null, resource, true)
  // The id and the disposition object have to change together, since both are on the record.
  expect(item).toMatchObject({ dispositionId: expected, disposition: { dispositionId: expected } })
  expect(form.getComponent(InputState).emitted('input-ready')).toHaveLength(1)
})

it.each([
  ['without a disposition, though only one is possible', 'Import', null],
  ['with one that its kind does not have', 'Asset', 99],
])('leaves a stored record as it is: %s', async (_, entity, dispositionId) => {
  // The unknown id 99 is logged once and null not at all; neither is replaced.
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { item } = await open(entity, dispositionId)
  expect(item).toEqual({ dispositionId })
  expect(log).toHaveBeenCalledTimes(dispositionId ? 1 : 0)
})

it('keeps the disposition until one of the chosen status is chosen, and takes the only one by itself', async () => {
  const { item, offered, choose, unfinished } = await open('Asset', 21)
  expect(offered()).toEqual([
    ['Inactive', 'Active'],
    ['In Service', 'Out of Service'],
  ])
  // Sold is the only inactive disposition, so it is taken without a second choice.
  await choose(0, statusIds.Inactive)
  expect(offered()[1]).toEqual(['Sold'])
  expect(item).toMatchObject({ dispositionId: 20, disposition: { dispositionName: 'Sold' } })

  // Two dispositions are active, so none is taken: the record keeps Sold, with id 20, although the
  // lower list no longer has it.
  await choose(0, statusIds.Active)
  expect(offered()[1]).toEqual(['In Service', 'Out of Service'])
  expect(item).toMatchObject({ dispositionId: 20, disposition: { dispositionName: 'Sold' } })
  // Nothing is saved meanwhile.
  expect(unfinished.size).toBe(1)
  await choose(1, 22)
  expect(unfinished.size).toBe(0)
  expect(item).toMatchObject({ dispositionId: 22, disposition: { dispositionName: 'Out of Service' } })
})

it('offers only what the definition allows, and no status without a disposition', async () => {
  const resource = { allowedDispositions: ['Requested', 'Not Needed'], suppressedDispositions: ['Requested'] }
  // Draft is missing because its only disposition, Planned, is not allowed. Requested is in both
  // lists and is still offered to an order that has it.
  const { offered } = await open('WorkOrder', 11, resource, true)
  expect(offered()).toEqual([['Open', 'Closed'], ['Requested']])
})

it('leaves out the steps that the fleet has turned off, except where the order stands', async () => {
  const setting = { settingId: 1, key: constants.Maintenance.REVIEW_PROCESS_ENABLED, value: 'TRUE', settingTypeId: 1 }
  vi.spyOn(ApiService, 'fetchSettings').mockResolvedValue(answer([setting]))
  // The settings have to be in their store before the input is mounted.
  await useSettings().fetchSettings()
  expect((await open('WorkOrder', 11)).offered()[1]).toEqual(['Requested', 'Review'])

  // An order that stands at Approved is offered it, and still is after another choice, so that the
  // user can go back.
  const { offered, choose } = await open('WorkOrder', 12)
  await choose(1, 11)
  expect(offered()[1]).toEqual(['Requested', 'Approved', 'Review'])
})

it('says that the dispositions are missing, and keeps the value', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockRejectedValue({ status: 500 })
  // The rejection is awaited here, or it would end the test; the store is then left without
  // dispositions.
  await expect(useWorkflows().fetchAllStates()).rejects.toBeDefined()
  const { form, item, offered } = await show('Asset', 21)
  expect(form.text()).toContain('The dispositions could not be loaded')
  expect(offered()).toEqual([])
  expect(item).toEqual({ dispositionId: 21 })
  // The input reports itself ready even so, once, and the record keeps its 21.
  expect(form.getComponent(InputState).emitted('input-ready')).toHaveLength(1)
})
