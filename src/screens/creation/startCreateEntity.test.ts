/*
 * Checks the two ways in which startCreateEntity can go on: straight to the details card, or to a
 * float that offers the templates. Each case runs through the real entity and dashboard stores,
 * with the requests, the navigation and the adding of floats replaced by spies.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { navigate } from '../../core/navigation'
import { useDashboards } from '../../core/stores/dashboards'
import { startCreateEntity } from './startCreateEntity'

const entity = {
  entityId: 159,
  entityName: 'Vantrel.WorkRequest',
  service: 'maintenance',
  resource: 'workrequests',
  friendlyName: 'Work Request',
  primaryKey: 'workRequestId',
}

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  vi.spyOn(navigate, 'to').mockReset().mockResolvedValue()
})

// The last column is the templateId to open with: null for none, 4 for the only one, and undefined
// where the float has to ask.
it.each([
  ['a kind without templates', false, 0, null],
  ['a kind with one template', true, 1, 4],
  ['a kind with several templates', true, 3, undefined],
])('starts a new record of %s', async (_, isTemplated, count, templateId) => {
  const kind = { ...entity, isTemplated }
  // The number of templates is in the header. The list holds a single row even when the count is
  // 3.
  const headers = { 'vantrel-total-count': String(count) }
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue({ data: [kind], status: 200, headers: {} })
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue({ data: [{ templateId: 4 }], status: 200, headers })
  const addFloat = vi.spyOn(useDashboards(), 'addFloatToCurrentDashboard').mockResolvedValue()
  const parameters = { contentId: 12, readonlyForeignKey: true }
  await startCreateEntity('work-request-details', 'workrequests', parameters)

  // The contentId of 12 gives way to null, since a new record is opened; readonlyForeignKey stays.
  const opened = ['work-request-details', { ...parameters, templateId, dataItem: null, contentId: null }]
  const detailsCard = { name: 'work-request-details', parameters }
  const float = { name: 'entity-creation', w: 300, h: 200, parameters: { entity: kind, detailsCard } }
  expect(vi.mocked(navigate.to).mock.calls).toEqual(templateId === undefined ? [] : [opened])
  expect(addFloat.mock.calls).toEqual(templateId === undefined ? [[float]] : [])
  if (templateId !== undefined) return

  // The spy adds nothing to the store, so the float is put there by hand. The same request must
  // then activate it and not add a second.
  useDashboards().floats = [{ ...float, i: '1' }]
  await startCreateEntity('work-request-details', 'workrequests', parameters)
  expect(addFloat).toHaveBeenCalledTimes(1)
  expect(useDashboards().activeFloatId).toBe('1')
})
