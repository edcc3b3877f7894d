/*
 * Runs useTaskCompletion inside a mounted component, since it injects the screen that saves, and
 * mocks the calls to ApiService. The cases cover when a reading is asked for, how a new task gets
 * its reading in a second request, and what a repeated save sends. The composable remembers
 * missing and stored readings at module level, so what one call of open leaves behind can show in
 * the next; the second test relies on that.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, type SaveRequest } from '../../core/contexts'
import { useWorkflows } from '../../core/stores/workflows'
import { useUser } from '../../core/stores/user'
import type { DataRecord } from '../../core/types'
import { useTaskCompletion } from './useTaskCompletion'

const byMiles = { pmIntervalId: 3, pmInterval: { pmIntervalTypeStandard: { measureId: 2 } } }
/**
 * It has no personId, which matches a user store without data. The second test depends on this.
 */
const reading = { meterReadingId: 0, meterAssociationId: 8, reading: 125_000 }
const [inProgress, completed] = ['In Progress', 'Completed'].map((dispositionName, index) => ({
  dispositionId: index + 1,
  dispositionName,
  statusId: 1,
  status: { statusId: 1, name: 'Open' },
}))
const task = { taskId: 4, dispositionId: 2, workRequestId: 5, workRequest: { workRequestId: 5, ...byMiles } }
/** As a colleague has changed it since. */
const request = { workRequestId: 5, description: 'Smells, too' }

/** With a screen that stores what it is told to, and may fail afterwards. */
function open(record: DataRecord, failsLater = false) {
  // Each call of task() gives this same proxy. That matters because stored readings are remembered
  // by object, not by id.
  const item = reactive(record)
  const stored: DataRecord[] = []
  // send gets a copy of the task, and the failure comes only after send has finished.
  const processSave = vi.fn(async ({ send }: SaveRequest) => {
    stored.push((await send?.({ ...item })) ?? {})
    if (failsLater) throw new Error('Custom fields')
  })
  const proceed = vi.fn()
  let completion: ReturnType<typeof useTaskCompletion> | undefined
  const screen = { processSave }
  mount(
    {
      setup: () => void (completion = useTaskCompletion({ task: () => item, proceed, giveUp: vi.fn() })),
      render: () => null,
    },
    { global: { provide: { [detailsScreenKey as symbol]: screen } } },
  )
  if (!completion) throw new Error('Not mounted')
  return { item, stored, proceed, ...completion }
}

const sent = () => vi.mocked(ApiService.putItemAction).mock.calls.map(([, , id, , body]) => [id, body])

beforeEach(() => {
  setActivePinia(createPinia())
  // The answer holds the key alone, so related records in the result must come from what was sent.
  vi.spyOn(ApiService, 'putItemAction').mockImplementation(async (_area, _resource, taskId) => answer({ taskId }))
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({ taskId: 9, workRequestId: 5 }))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) =>
    answer(resource === 'workrequests' ? request : byMiles.pmInterval),
  )
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue([inProgress, completed])
})

it.each([
  ['by the meter', task.workRequest, completed, true],
  ['by an interval that is yet to be read', { workRequestId: 5, pmIntervalId: 3 }, completed, true],
  ['by the calendar', { pmIntervalId: 3, pmInterval: { pmIntervalTypeStandard: null } }, completed, false],
  ['never', { pmIntervalId: null }, completed, false],
  ['by the meter, but is not done', task.workRequest, inProgress, false],
])('asks for the reading of work that comes again %s', async (_case, workRequest, { dispositionId }, isAsked) => {
  const { begin, isAsking, proceed } = open({ ...task, dispositionId, workRequest })
  await begin()
  expect([isAsking.value, proceed.mock.calls.length]).toEqual([isAsked, isAsked ? 0 : 1])
})

it('gives a new task its reading once it has a key, and proposes it on the next screen if that fails', async () => {
  const { handleReading, save, stored } = open({ ...task, taskId: 0 })
  // proceed is a mock and saves nothing, so the test has to call save itself.
  await handleReading(reading)
  // The creation still succeeds; only the update that follows with the reading fails, once.
  vi.mocked(ApiService.putItemAction).mockRejectedValueOnce(new Error('Offline'))
  await expect(save()).rejects.toThrow('The Task is saved, but not its Meter Reading')
  expect(stored).toMatchObject([{ taskId: 9, workRequest: byMiles }])
  expect(sent()).toMatchObject([[9, { meterReading: reading, task: { taskId: 9 } }]])
  // Another mount stands in for the next screen: it finds the reading by task id 9 and the same
  // person.
  expect(open({ ...task, taskId: 9 }).reading.value).toEqual(reading)

  // Now the reading's undefined personId is held against 2, so it is not offered to somebody else.
  useUser().data = { personId: 2 }
  expect(open({ ...task, taskId: 9 }).reading.value).toBeUndefined()
})

it('does not store a reading twice when a later step of the save has failed', async () => {
  const { handleReading, save, begin, isAsking } = open({ ...task }, true)
  await handleReading(reading)
  await expect(save()).rejects.toThrow('Custom fields')
  // The first save had stored the reading before the screen failed, so begin goes on without
  // asking, and the second save sends null in its place.
  await begin()
  await flushPromises()
  expect(isAsking.value).toBe(false)
  await expect(save()).rejects.toThrow()
  // The request goes along as it is stored by now.
  expect(sent()).toMatchObject([
    [4, { meterReading: reading, task: { workRequest: request } }],
    [4, { meterReading: null }],
  ])
})
