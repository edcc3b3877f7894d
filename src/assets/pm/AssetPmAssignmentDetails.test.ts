import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, type SaveRequest } from '../../core/contexts'
import AssetPmAssignmentDetails from './AssetPmAssignmentDetails.vue'

const entity = {
  entityId: 361,
  entityName: 'Vantrel.AssetPmAssignment',
  friendlyName: 'Asset PM',
  service: 'maintenance',
  resource: 'assetpmassignments',
  primaryKey: 'assetPmAssignmentId',
}
/** Each PM with the one above it. */
const parents: Record<number, number | null> = { 1: 2, 2: 3, 3: 4, 4: null }

const assignment = (pmId: number, status = 'Active') => ({
  pmId,
  pm: { parentPMId: parents[pmId] },
  disposition: { status: { name: status } },
})

/** The PMs that the asset follows already or has followed, and a screen that hands over a new assignment of PM 1. */
function open({
  followed = [],
  ended = [],
  isEnded = false,
}: {
  followed?: number[]
  ended?: number[]
  isEnded?: boolean
}) {
  setActivePinia(createPinia())
  // Ended assignments stay in the list as 'Inactive', so the code under test can tell a PM that
  // was given up from one never assigned.
  const known = [...followed.map((pmId) => assignment(pmId)), ...ended.map((pmId) => assignment(pmId, 'Inactive'))]
  const list = vi
    .spyOn(ApiService, 'fetchItemList')
    .mockImplementation(async () => ({ ...answer(known), headers: { 'vantrel-total-count': String(known.length) } }))
  let lastId = 10
  const store = (record: { pmId: number }, assetPmAssignmentId: number) => {
    // With isEnded the new assignment is left out of the list, so no active one is found for PM 1
    // and nothing above it is assigned.
    if (!isEnded && !known.some(({ pmId }) => pmId === record.pmId)) known.push(assignment(record.pmId))
    return answer({ ...record, assetPmAssignmentId, pm: { parentPMId: parents[record.pmId] } })
  }
  const create = vi
    .spyOn(ApiService, 'createItem')
    .mockImplementation(async (_, __, record) => store(record as { pmId: number }, ++lastId))
  const update = vi
    .spyOn(ApiService, 'updateItem')
    .mockImplementation(async (_, __, id, record) => store(record as { pmId: number }, Number(id)))

  const item = { assetPmAssignmentId: 0, assetId: 3, pmId: 1 }
  const screen = {
    original: item,
    fillIn() {},
    processSave: async ({ send }: SaveRequest = {}) => void (await send?.(item)),
    networkActivity: false,
    loading: false,
    disableChildTemplateSchemata: [],
    showBlock() {},
  }
  const view = mount(AssetPmAssignmentDetails, {
    props: { schema: { name: 'asset-pm-assignment', properties: {} }, item, entity, view: { name: 'ContentDetails' } },
    global: { provide: { [detailsScreenKey]: screen } },
  })
  const created = () => create.mock.calls.map(([, , record]) => record.pmId)
  return { save: () => view.vm.customSave(), list, create, update, created }
}

// With PM 2 followed and PM 3 ended, the way leads past 2 and stops at 3, so only PM 1 is created.
// With PM 2 ended but nothing followed below it, 2 is assigned anew and the way goes on to 4.
it.each([
  { assigned: [1, 2, 3, 4] },
  { followed: [3, 4], assigned: [1, 2] },
  // An earlier save has failed there.
  { followed: [2], assigned: [1, 3, 4] },
  { followed: [2], ended: [3], assigned: [1] },
  { ended: [2], assigned: [1, 2, 3, 4] },
  { isEnded: true, assigned: [1] },
])('assigns the PMs above that the asset does not follow: $assigned', async ({ assigned, ...standing }) => {
  const { save, created } = open(standing)
  await save()
  expect(created()).toEqual(assigned)
})

it.each(['list', 'create'] as const)('goes on from where the %s has failed, and assigns nothing twice', async (at) => {
  const { save, list, create, update, created } = open({})
  if (at === 'list') list.mockRejectedValueOnce(new Error('Offline'))
  else create.mockImplementationOnce(create.getMockImplementation()!).mockRejectedValueOnce(new Error('Offline'))
  await expect(save()).rejects.toThrow('not all PMs above')
  // A rejected call counts too: this is 2 when 'create' fails and 1 when 'list' does. Either way
  // the second save creates 2, 3 and 4, while PM 1 is updated under key 11 although item still
  // carries 0.
  const before = created().length
  await save()
  expect(created().slice(before)).toEqual([2, 3, 4])
  expect(update).toHaveBeenCalledExactlyOnceWith('maintenance', 'assetpmassignments', 11, expect.anything(), undefined)
})
