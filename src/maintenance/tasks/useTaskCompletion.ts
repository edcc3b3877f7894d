import { inject, ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { NamedFailure, useMessages } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { storedRecord } from '../../screens/details/storeRecord'
import { taskSaveService } from './taskSaveService'

interface Completion {
  /** The task on screen. */
  task: () => DataRecord
  /** The reading has been given, or none is due: the task can be saved. */
  proceed: () => unknown
  /** The person would rather not. */
  giveUp: () => void
}

/** As they stand on the screen, their reading is stored: should a later step have failed, nobody is asked again. */
const withReading = new WeakSet<DataRecord>()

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

/** The answer may hold the task alone: what it is related to stays as it was sent. */
async function store(task: DataRecord, reading?: DataRecord) {
  const { data } = await taskSaveService.saveTaskWithMeterReadingAndWorkRequest(task, reading, task.workRequest)
  const stored = { ...storedRecord(data, task, 'taskId') }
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
  const entities = useEntities()
  const messages = useMessages()
  const screen = inject(detailsScreenKey, undefined)

  const isAsking = ref(false)
  /** Kept until it is stored, for whoever has to try again. */
  const reading = shallowRef<DataRecord>()

  /** Asks for the reading first, if the task is to be completed and one is due. */
  async function begin(isCompleted: boolean) {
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

  async function announceReading({ meterAssociationId }: DataRecord) {
    try {
      const entity = await entities.requireEntity({ entityName: 'Vantrel.MeterAssociation' })
      entities.updateEntityActions({ action: 'update', entity, itemId: meterAssociationId })
    } catch (failure) {
      console.error('Unable to tell other screens of the meter reading', failure)
    }
  }

  async function save(changes: DataRecord = {}) {
    const { value: given } = reading
    let readingFailure: unknown

    async function send(record: DataRecord) {
      const sent = { ...record, ...changes }
      const stored = await store(sent, given)
      // From here on it is done, whatever becomes of the rest.
      Object.assign(task(), changes)
      if (!given) return stored
      try {
        // A new task has no reading before it has a key.
        if (!sent.taskId) await store(stored, given)
        reading.value = undefined
        withReading.add(task())
        void announceReading(given)
      } catch (failure) {
        readingFailure = failure
      }
      return stored
    }

    await screen?.processSave({ send })
    if (!readingFailure) return
    throw new NamedFailure('The Task is saved, but not its Meter Reading. Save again:', readingFailure)
  }

  return { isAsking, reading, begin, handleReading, handleCancel, save }
}
