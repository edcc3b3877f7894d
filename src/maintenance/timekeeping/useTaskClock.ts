import { computed, inject, onScopeDispose, ref, type Ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { constants } from '../../core/constants'
import { detailsScreenKey, formHostKey } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { NamedFailure, messages, Warning } from '../../core/messages'
import type { BlockProps } from '../../core/plugs'
import { useTimeClock } from '../../core/stores/timeClock'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { dispositionNamed, dispositionOf } from '../../core/workflowSteps'
import { typedChanges } from '../../screens/saving/typedChanges'
import { taskSaveService } from '../tasks/taskSaveService'

/** The person has one clock. Whoever leaves and comes back must not press it again before it has answered. */
const isSending = ref(false)

export async function readTask(taskId: number) {
  const query = { expands: [{ name: 'WorkRequest', expands: [{ name: 'WorkOrder' }] }] }
  return (await ApiService.fetchItem<DataRecord>('maintenance', 'tasks', taskId, query)).data
}

/** The service answers with what has ended, and may have clocked the person into what they do all day. */
export async function clockOutOfTask() {
  const clock = useTimeClock()
  await clock.clockOutTask()
  if (useUser().data?.defaultLaborActivityId && !clock.clockedIn) {
    await clock.fetchLatestTimeSegment().catch(console.error)
  }
  return clock.clockedIn ? 'Clocked into default labor activity!' : 'Clocked out!'
}

/**
 * Clocks the person into the stored task and out of it. Whoever begins moves it to "In Progress". The block's own record
 * is the one on screen.
 */
export function useTaskClock(task: Readonly<Ref<DataRecord>>, block: Readonly<Pick<BlockProps, 'item'>>) {
  const clock = useTimeClock()
  const screen = inject(detailsScreenKey, undefined)
  const form = inject(formHostKey, undefined)
  let isShown = true
  onScopeDispose(() => (isShown = false))

  const isClockedIn = computed(() => clock.clockedIn && clock.currentTimeSegment?.taskId === task.value.taskId)
  const isOpen = (task: DataRecord) => dispositionOf('Task', task).status?.name === 'Open'
  const isInProgress = (task: DataRecord) => dispositionOf('Task', task).dispositionName === 'In Progress'

  /** Takes the stored task: what has been typed on the screen stays there until the person saves it. */
  async function moveToInProgress(id: number) {
    const inProgress = dispositionNamed('Task', 'In Progress')
    if (!inProgress) throw new Error(constants.Strings.Messages.System.UNEXPECTED_ERROR)
    const stored = await readTask(id)
    const isBegun = isInProgress(stored)
    if (isBegun && isInProgress(task.value)) return
    try {
      if (!isOpen(stored)) throw new Warning('This task has been closed in the meantime.')
      const begun = { ...stored, dispositionId: inProgress.dispositionId }
      if (!isBegun) await taskSaveService.saveTaskWithWorkRequest(begun, stored.workRequest)
    } finally {
      // Also when the answer got lost: it may be stored all the same.
      announce('Vantrel.Task', 'update', id)
    }
  }

  /** Changes the task only while the screen doesn't save it: the two would undo each other. */
  async function inTurn(change: () => Promise<void>) {
    if (!screen) return change()
    if (screen.networkActivity) {
      await new Promise((resolve) => watch(() => screen.networkActivity, resolve, { once: true }))
    }
    screen.networkActivity = true
    const changing = change().finally(() => (screen.networkActivity = false))
    const settled = changing.catch(() => {})
    const hasTyped = () => Object.keys(typedChanges(block.item, screen.original)).length > 0
    // Save waits. Whoever has nothing to save can leave without being asked.
    const stop = watch(hasTyped, (isTyped) => isTyped && form?.waitFor(settled), { immediate: true })
    void settled.then(stop)
    return changing
  }

  async function clockIn() {
    const id: number = task.value.taskId
    await inTurn(() => moveToInProgress(id))
    await clock.clockInTask(id)
    return 'Clocked into Task!'
  }

  async function press() {
    if (isSending.value) return
    isSending.value = true
    const work = isClockedIn.value ? clockOutOfTask() : clockIn()
    inTime(work)
      .catch(() => {})
      .finally(() => (isSending.value = false))
    const outcome = await work.catch((failure) => {
      throw isShown ? failure : new NamedFailure(`${task.value.name}:`, failure)
    })
    messages.showSuccessMessage(outcome)
  }

  /** Only work on an open task of a work order counts. Whoever begins it changes the task. */
  const canClock = computed(() => {
    if (!task.value.workRequest?.workOrderId || !isOpen(task.value)) return false
    return isClockedIn.value || isInProgress(task.value) || !screen?.isReadonly
  })

  return { isClockedIn, isSending, canClock, press }
}
