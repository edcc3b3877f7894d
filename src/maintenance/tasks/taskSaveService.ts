import { ApiService } from '../../core/api/ApiService'
import type { ApiResponse, DataRecord } from '../../core/types'
import { removeNestedObjects } from '../../core/values'

function taskToSave(task: DataRecord, workRequest?: DataRecord | null): DataRecord {
  const own = removeNestedObjects(task)
  // Tasks that come from the rows of a list have this field.
  delete own['workRequest.workOrderId']
  return { ...own, workRequest: workRequest ? removeNestedObjects(workRequest) : null }
}

function withoutPerson(meterReading: DataRecord) {
  // Who has taken the reading is for the service to know.
  const reading = { ...meterReading }
  delete reading.person
  delete reading.personId
  return reading
}

function store(task: DataRecord, more?: { meterReading: DataRecord | null }): Promise<ApiResponse<DataRecord>> {
  if (!task.taskId) return ApiService.createItem('maintenance', 'tasks', task)
  return ApiService.putItemAction('maintenance', 'tasks', task.taskId, 'updatetask', { ...more, task })
}

/** Saves a task together with its work request, in one go. */
export const taskSaveService = {
  saveTaskWithWorkRequest: (task: DataRecord, workRequest?: DataRecord | null) => store(taskToSave(task, workRequest)),

  /** A new task has no reading yet: it is created alone. */
  saveTaskWithMeterReadingAndWorkRequest: (
    task: DataRecord,
    meterReading?: DataRecord | null,
    workRequest?: DataRecord | null,
  ) => store(taskToSave(task, workRequest), { meterReading: meterReading ? withoutPerson(meterReading) : null }),
}
