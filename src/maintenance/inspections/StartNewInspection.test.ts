/*
 * Goes through starting an inspection: the checklists of an asset are offered as buttons, one is
 * chosen, and OK starts the inspection and opens it. The service and the navigation are mocked, so
 * the tests look at what is sent, where the person is taken and which messages appear. They also
 * cover a change of asset after a choice, and a person who leaves before the answer comes.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { toasts } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import StartNewInspection from './StartNewInspection.vue'

const entity = {
  entityId: 340,
  entityName: 'Vantrel.Inspection',
  service: 'maintenance',
  resource: 'inspections',
  friendlyName: 'Inspection',
  primaryKey: 'inspectionId',
}
/**
 * The id of the assignment differs from that of the checklist, so that sending the wrong one would
 * show.
 */
const assigned = (id: number, interactiveListId: number, interactiveListName: string) => ({
  assetInteractiveListId: id,
  interactiveListId,
  interactiveList: { interactiveListName },
})

// Pinia has to be active before the stores are used, and the old mocks are restored before the new
// spies are set. The toasts are shared between the tests and have to be emptied.
beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.restoreAllMocks()
  useSecurity().setUserPermissions([{ name: 'inspection-details', permissionTypeId: 3 }])
  vi.spyOn(navigate, 'to').mockResolvedValue()
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue(entity)
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(
    answer([assigned(1, 30, 'Winter'), assigned(2, 31, 'Summer')]),
  )
  vi.spyOn(ApiService, 'createItemResource').mockResolvedValue(answer({ inspectionId: 9 }))
})

async function open() {
  const choice = mount(StartNewInspection, { props: { item: { assetId: 1 } } })
  await flushPromises()
  // Finds a button by its exact text. If there is none, nothing is pressed and no error is thrown;
  // the expectations that follow have to notice.
  const press = async (label: string) => {
    await choice
      .findAll('button')
      .find((button) => button.text() === label)
      ?.trigger('click')
    await flushPromises()
  }
  return { choice, press }
}

it('offers each asset its own checklists, and starts with the one that is chosen for it', async () => {
  const { choice, press } = await open()
  await press('Summer')
  // From here on the service answers with the checklists of the second asset. "Summer" was chosen
  // for the first one, so OK must ask for a new choice and not start with checklist 31.
  vi.mocked(ApiService.fetchItemList).mockResolvedValue(answer([assigned(3, 32, 'Daily')]))
  await choice.setProps({ item: { assetId: 2 } })
  await flushPromises()
  await press('OK')
  expect(toasts.map(({ text }) => text)).toEqual(['Please choose a checklist first.'])

  await press('Daily')
  await press('OK')
  // OK was pressed twice, but the first press had no checklist to send. Of "Daily" it is the
  // checklist's id, 32, that is sent and not the assignment's, 3. No position is set up here, and
  // both coordinates are expected to be null.
  expect(ApiService.createItemResource).toHaveBeenCalledExactlyOnceWith(
    'maintenance',
    'inspections',
    'startinspection',
    { assetId: 2, interactiveListId: 32, latitude: null, longitude: null },
  )
  expect(navigate.to).toHaveBeenCalledWith('inspection-details', { dataItem: { inspectionId: 9 }, contentId: 9 })
  expect(choice.emitted('close-action-window')).toHaveLength(1)
})

it('takes nobody anywhere who has left while it was being started', async () => {
  // Will resolve the pending request, so that the component can be unmounted before the answer
  // comes.
  let start = () => {}
  vi.mocked(ApiService.createItemResource).mockReturnValue(
    new Promise((resolve) => (start = () => resolve(answer({ inspectionId: 9 })))),
  )
  const { choice, press } = await open()
  await press('Winter')
  await press('OK')
  choice.unmount()
  start()
  await flushPromises()
  expect(navigate.to).not.toHaveBeenCalled()
  // The inspection was started all the same, so the message still appears although nobody is taken
  // there.
  expect(toasts.map(({ text }) => text)).toEqual(['The inspection has been started.'])
})
