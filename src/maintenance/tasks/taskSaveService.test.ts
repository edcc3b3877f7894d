/*
 * Checks what taskSaveService hands to ApiService, whose two writing methods are mocked. The first
 * test compares the exact bodies of three updates, the second looks at the body of a creation.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { taskSaveService } from './taskSaveService'

const started = new Date(2027, 0, 1)
/**
 * The related records, the undefined field and the dotted one must all be gone from the body,
 * while the Date and the null must stay.
 */
const task = {
  taskId: 4,
  started,
  notes: null,
  dispositionId: 2,
  disposition: { dispositionId: 1 },
  taskPartUsages: [{ taskPartUsageId: 9 }],
  unset: undefined,
  'workRequest.workOrderId': 7,
}
const workRequest = { workRequestId: 5, asset: { assetId: 6 } }

beforeEach(() => {
  vi.spyOn(ApiService, 'putItemAction').mockResolvedValue(answer({}))
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({}))
})

it('updates a task with its request and the reading, and leaves out what is related to them', async () => {
  const reading = { value: 120, personId: 3, person: { personId: 3 } }
  await taskSaveService.saveTaskWithWorkRequest(task, workRequest)
  await taskSaveService.saveTaskWithMeterReadingAndWorkRequest(task, reading)
  await taskSaveService.saveTaskWithMeterReadingAndWorkRequest(task)

  const own = { taskId: 4, started, notes: null, dispositionId: 2 }
  // Strict equality also fails on a key that is present but undefined, so unset has to be removed
  // altogether.
  expect(vi.mocked(ApiService.putItemAction).mock.calls.map(([, , id, , body]) => [id, body])).toStrictEqual([
    [4, { task: { ...own, workRequest: { workRequestId: 5 } } }],
    [4, { meterReading: { value: 120 }, task: { ...own, workRequest: null } }],
    [4, { meterReading: null, task: { ...own, workRequest: null } }],
  ])
})

it('creates a new task without the reading', async () => {
  await taskSaveService.saveTaskWithMeterReadingAndWorkRequest({ ...task, taskId: 0 }, { value: 120 }, workRequest)
  const [, , created] = vi.mocked(ApiService.createItem).mock.calls[0]
  expect(created).toMatchObject({ dispositionId: 2, workRequest: { workRequestId: 5 } })
  // toMatchObject passes over extra fields, so the absence needs a check of its own.
  expect(created).not.toHaveProperty('meterReading')
})
