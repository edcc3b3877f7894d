/*
 * Presses the command that completes a task while the stored task may have moved on. The provided
 * screen and the item share one disposition at first; the save then brings in the stored one
 * before anything is sent. The last steps registered by the command decide whether the sending
 * happens, and the toasts and the item show the outcome.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { reactive, shallowRef } from 'vue'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import { useWorkflows } from '../../core/stores/workflows'
import { createUnfinishedWork } from '../../screens/saving/unfinishedWork'
import CompleteAndCloseTask from './CompleteAndCloseTask.vue'

/**
 * The ids follow the position, so 1 is In Progress, 2 is Blocked and 3 is Completed; the stored
 * ids in the cases refer to these.
 */
const dispositions = ['In Progress', 'Blocked', 'Completed'].map((dispositionName, index) => ({
  dispositionId: index + 1,
  dispositionName,
  statusId: 1,
  status: { statusId: 1, name: 'Open' },
}))

it.each([
  ['is still in progress', 1, 'Completed', []],
  ['was stopped by a colleague', 2, 'Blocked', ['This Task is “Blocked” by now.']],
  ['was completed by a colleague', 3, 'Completed', ['This Task is “Completed” by now.']],
])('completes a task once, and only if it %s', async (_case, storedId, shown, words) => {
  setActivePinia(createPinia())
  toasts.length = 0
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(dispositions)
  const item = reactive({ dispositionId: 1, componentCodeId: 4, workAccomplishedCodeId: 5, workReasonId: 6 })
  const { beforeSending, takeLastSteps } = createUnfinishedWork()
  const original = shallowRef({ ...item })
  const send = vi.fn(() => void (original.value = { ...item }))
  // Its save keeps a strict order: take over the stored disposition, run the last steps, send. A
  // step that throws keeps send from being reached, and steps run any earlier would still see
  // disposition 1.
  const screen = reactive({
    original,
    beginChanges() {},
    async saveChanges() {
      original.value = { ...original.value, dispositionId: storedId }
      await takeLastSteps()
      send()
    },
  })
  const command = mount(CompleteAndCloseTask, {
    props: { item },
    global: { provide: { [formHostKey]: { refusedSaves: 0, beforeSending }, [detailsScreenKey]: screen } },
  })
  await command.get('button').trigger('click')
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(words.length ? 0 : 1)
  expect(toasts.map(({ text }) => text)).toEqual(words)
  // The item ends on what holds: with 2 stored it goes back from Completed to Blocked.
  expect(dispositions.find(({ dispositionId }) => dispositionId === item.dispositionId)?.dispositionName).toBe(shown)
})
