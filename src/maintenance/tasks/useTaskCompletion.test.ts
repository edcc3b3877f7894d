import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { detailsScreenKey, type SaveRequest } from '../../core/contexts'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import { useTaskCompletion } from './useTaskCompletion'

const byMiles = { pmIntervalId: 3, pmInterval: { pmIntervalTypeStandard: { measureId: 2 } } }
const reading = { meterReadingId: 0, meterAssociationId: 8, reading: 125_000 }
const task = { taskId: 4, dispositionId: 1, workRequestId: 5, workRequest: { workRequestId: 5, ...byMiles } }

/** With a screen that stores what it is told to, and may fail afterwards. */
function open(record: DataRecord, failsLater = false) {
  const item = reactive(record)
  const stored: DataRecord[] = []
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
  vi.spyOn(useEntities(), 'requireEntity').mockRejectedValue(new Error('Offline'))
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(ApiService, 'putItemAction').mockImplementation(async (_area, _resource, taskId) => answer({ taskId }))
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({ taskId: 9, workRequestId: 5 }))
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer(byMiles.pmInterval))
})

it.each([
  ['by the meter', task.workRequest, true, true],
  ['by an interval that is yet to be read', { workRequestId: 5, pmIntervalId: 3 }, true, true],
  ['by the calendar', { pmIntervalId: 3, pmInterval: { pmIntervalTypeStandard: null } }, true, false],
  ['never', { pmIntervalId: null }, true, false],
  ['by the meter, but is not done', task.workRequest, false, false],
])('asks for the reading of work that comes again %s', async (_case, workRequest, isCompleted, isAsked) => {
  const { begin, isAsking, proceed } = open({ ...task, workRequest })
  await begin(isCompleted)
  expect([isAsking.value, proceed.mock.calls.length]).toEqual([isAsked, isAsked ? 0 : 1])
})

it('gives a new task its reading once it has a key, and keeps it if that fails', async () => {
  const { handleReading, save, stored, reading: kept } = open({ ...task, taskId: 0 })
  await handleReading(reading)
  vi.mocked(ApiService.putItemAction).mockRejectedValueOnce(new Error('Offline'))
  await expect(save()).rejects.toThrow('The Task is saved, but not its Meter Reading')
  expect(stored).toMatchObject([{ taskId: 9, workRequest: byMiles }])
  expect(sent()).toMatchObject([[9, { meterReading: reading, task: { taskId: 9 } }]])
  expect(kept.value).toEqual(reading)
})

it('does not store a reading twice when a later step of the save has failed', async () => {
  const { handleReading, save, item, begin, isAsking } = open({ ...task }, true)
  await handleReading(reading)
  await expect(save({ dispositionId: 2 })).rejects.toThrow('Custom fields')
  expect(item.dispositionId).toBe(2)
  await begin(true)
  await flushPromises()
  expect(isAsking.value).toBe(false)
  await expect(save()).rejects.toThrow()
  expect(sent()).toMatchObject([
    [4, { meterReading: reading }],
    [4, { meterReading: null }],
  ])
})
