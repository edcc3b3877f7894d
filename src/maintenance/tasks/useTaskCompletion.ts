import { inject, ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { asStored } from '../../core/api/asStored'
import { detailsScreenKey } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { createLastLook } from '../../core/lastLook'
import { closeToast, NamedFailure, toasts, messages, Warning } from '../../core/messages'
import { offerClockOut } from '../../core/offerClockOut'
import { useTimeClock } from '../../core/stores/timeClock'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { dispositionOf } from '../../core/workflowSteps'
import { clockOutOfTask } from '../timekeeping/useTaskClock'
import { taskSaveService } from './taskSaveService'

interface Completion {
  /** The task on screen. */
  task: () => DataRecord
  /** The reading has been given, or none is due: the task can be saved. */
  proceed: () => unknown
  /** The person would rather not. */
  giveUp: () => void
}

/** Tasks on screen whose reading is stored: should a later step of their save have failed, nobody is asked again. */
const withReading = new WeakSet<DataRecord>()

/** The reading that a new task still lacks. On a phone, its screen gives way to another once the task is created. */
let missing: { taskId: number; reading: DataRecord } | undefined

function missingReading({ taskId }: DataRecord) {
  if (!missing || missing.taskId !== taskId) return undefined
  // Somebody else may have signed in since.
  return missing.reading.personId === useUser().data?.personId ? missing.reading : undefined
}

/** Whether the work comes again after so many miles or hours. A request that was just chosen doesn't know by itself. */
async function isReadingDue({ workRequest }: DataRecord) {
  const { pmIntervalId, pmInterval } = workRequest ?? {}
  if (pmIntervalId && pmInterval?.pmIntervalTypeStandard === undefined) {
    const query = { expands: [{ name: 'PmIntervalTypeStandard' }] }
    const reading = ApiService.fetchItem<DataRecord>('maintenance', 'pmintervals', pmIntervalId, query)
    workRequest.pmInterval = (await inTime(reading)).data
  }
  return Boolean(workRequest?.pmInterval?.pmIntervalTypeStandard?.measureId)
}

const isOfStatus = (name: string, entity: string, record: DataRecord) =>
  dispositionOf(entity, record).status?.name === name

/** The service stores the request along with the task: an older one would undo what others have changed since. */
async function readWorkRequest({ workRequestId }: DataRecord) {
  return (await inTime(ApiService.fetchItem<DataRecord>('maintenance', 'workrequests', workRequestId))).data
}

/** The answer may hold the task alone: what it is related to stays as it was sent. */
async function store(task: DataRecord, reading?: DataRecord) {
  const workRequest = task.taskId && task.workRequestId ? await readWorkRequest(task) : null
  const { data } = await taskSaveService.saveTaskWithMeterReadingAndWorkRequest(task, reading, workRequest)
  const stored = { ...asStored(data, task, 'taskId') }
  for (const name of Object.keys(task)) {
    const key = `${name}Id`
    // Controls may leave the record of another id beside a new one.
    if (key in task && task[name]?.[key] === stored[key]) stored[name] ??= task[name]
  }
  return stored
}

/**
 * The one way in which a task is saved, be it completed or not: by the screen around it, so that its custom fields go
 * along, and with the meter reading if one was asked for.
 */
export function useTaskCompletion({ task, proceed, giveUp }: Completion) {
  const screen = inject(detailsScreenKey, undefined)

  const isAsking = ref(false)
  /** Kept until it is stored, for whoever has to try again. */
  const reading = shallowRef<DataRecord>()
  reading.value = missingReading(task())

  /** Asks for the reading first, if the task is to be completed and one is due. */
  async function begin() {
    const isCompleted = dispositionOf('Task', task()).dispositionName === 'Completed'
    if (isCompleted && !withReading.has(task()) && (await isReadingDue(task()))) {
      isAsking.value = true
      return
    }
    reading.value = undefined
    await proceed()
  }

  async function handleReading(given: DataRecord) {
    reading.value = given
    isAsking.value = false
    try {
      await proceed()
    } catch (failure) {
      messages.showErrorMessage(failure)
    }
  }

  function handleCancel() {
    reading.value = undefined
    isAsking.value = false
    giveUp()
  }

  /** Nobody works on a closed task any more. */
  async function endWork(task: DataRecord) {
    if (isOfStatus('Open', 'Task', task) || useTimeClock().currentTimeSegment?.taskId !== task.taskId) return
    await offerClockOut(async () => messages.showSuccessMessage(await clockOutOfTask()))
  }

  const look = createLastLook('Save again to add it all the same')

  /** On a closed request a new task would be a dead end: nobody can use parts for it. */
  async function confirmRequest(record: DataRecord) {
    if (record.taskId || !record.workRequestId || !isOfStatus('Open', 'Task', record)) return
    const request = await look(() => readWorkRequest(record))
    if (!request || !isOfStatus('Closed', 'WorkRequest', request)) return
    throw new Warning(`“${request.workRequestName}” is closed by now. Please open it again, or choose another one.`)
  }

  async function save() {
    const { value: given } = reading
    let readingFailure: unknown

    async function send(record: DataRecord) {
      await confirmRequest(record)
      const stored = await store(record, given)
      endWork(stored).catch(messages.showErrorMessage)
      if (!given) return stored
      try {
        // A new task has no reading before it has a key.
        if (!record.taskId) await store(stored, given)
        reading.value = undefined
        missing = undefined
        withReading.add(task())
        announce('Vantrel.MeterAssociation', 'update', given.meterAssociationId)
      } catch (failure) {
        missing = { taskId: stored.taskId, reading: given }
        readingFailure = failure
      }
      return stored
    }

    await screen?.processSave({ send })
    if (!readingFailure) return
    // The screen has said that all is saved.
    for (const { id, type } of [...toasts]) if (type === 'success') closeToast(id)
    throw new NamedFailure('The Task is saved, but not its Meter Reading. Save again:', readingFailure)
  }

  return { isAsking, reading, begin, handleReading, handleCancel, save }
}
