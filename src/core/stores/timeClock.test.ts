/*
 * Plays through the time clock with fake timers and an API that answers from `segments`, which a
 * test can swap at any moment. The subjects are the pace of polling, answers that come too late or
 * for another person, and what clocking in and out shows and announces. `requests` records the
 * lists asked for, so that order and number can be checked. Store and poller start anew with each
 * test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import type { Setting } from '../types'
import { announce } from '../useEntityActions'
import { useEntities } from './entities'
import { useSettings } from './settings'
import { useTimeClock } from './timeClock'
import { useUser } from './user'

/**
 * Open because `endTime` is null; the store takes only exactly null for clocked in, not a missing
 * value.
 */
const running = { taskId: null, startTime: new Date(), endTime: null, timeManagerId: 1 }

/** What the service says is open for the person now. */
let segments: () => Promise<object[]>
/**
 * Holds what goes through `fetchItemList`. Tasks are read with `fetchItem` and the stamps have
 * calls of their own, so they don't count here.
 */
let requests: string[]

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  useUser().data = { personId: 5 }
  requests = []
  segments = async () => [running]
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_, resource) => {
    requests.push(resource)
    return answer(resource === 'timesegments' ? await segments() : [{ code: 'A' }])
  })
})
afterEach(() => {
  // Stopped while the fake timers are still in place, as the poller's timer belongs to them.
  useTimeClock().stopTimeClock()
  vi.useRealTimers()
})

it('reads the open segment with its task, then the lists, then the segment every 30 seconds', async () => {
  segments = async () => [{ ...running, taskId: 12 }]
  const task = vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ taskId: 12 }))
  // Not awaited yet: the first read waits for a timer of 1 ms, which fires only when the test
  // moves the time.
  const initialized = useTimeClock().initializeTimeClock()
  await vi.advanceTimersByTimeAsync(1)
  await initialized
  expect(requests).toEqual(['timesegments', 'laboractivities', 'workaccomplishedcodes'])
  expect(useTimeClock().currentTimeSegment?.task).toEqual({ taskId: 12 })
  expect(useTimeClock().clockedIn).toBe(true)

  // When the task can't be read, the whole read counts as failed. The segment held so far stays,
  // and the next read comes after 300 seconds instead of 30.
  task.mockRejectedValue(new Error('away'))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requests).toHaveLength(4)
  expect(useTimeClock().clockedIn).toBe(true)

  segments = async () => []
  // 299 seconds after the failure nothing has been asked; one second later the poller reads again
  // and finds the clock empty.
  await vi.advanceTimersByTimeAsync(299_000)
  expect(requests).toHaveLength(4)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(useTimeClock().clockedIn).toBe(false)
})

it('goes on showing that time is booked on a task that somebody has deleted', async () => {
  segments = async () => [{ ...running, taskId: 12 }]
  // A 404 is a refusal, not a failed read: the segment is kept, only without its task.
  vi.spyOn(ApiService, 'fetchItem').mockRejectedValue({ status: 404 })
  await useTimeClock().fetchLatestTimeSegment()
  expect(useTimeClock().clockedIn).toBe(true)
})

it('fails with the first read, and goes on reading', async () => {
  segments = () => Promise.reject(new Error('away'))
  // The expectation is attached before the time moves, so the rejection finds somebody waiting for
  // it.
  const initialized = expect(useTimeClock().initializeTimeClock()).rejects.toThrow('away')
  await vi.advanceTimersByTimeAsync(1)
  await initialized
  segments = async () => [running]
  await vi.advanceTimersByTimeAsync(300_000)
  expect(useTimeClock().clockedIn).toBe(true)
  // The lists are asked for after the first read has succeeded. It failed, and the poller's later
  // success doesn't make up for them.
  expect(useTimeClock().laborActivities).toEqual([])
})

it('asks nothing after the person has left', async () => {
  const clock = useTimeClock()
  let arrive = () => {}
  // The answer waits until the test calls `arrive`, so the clock can be stopped in between.
  segments = () => new Promise((resolve) => (arrive = () => resolve([running])))
  void clock.initializeTimeClock()
  await vi.advanceTimersByTimeAsync(1)
  clock.stopTimeClock()
  arrive()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(clock.currentTimeSegment).toBeNull()
  // The late answer is dropped and no further read follows. The lists are not asked for either,
  // because `initializeTimeClock` goes on waiting for a first read that was stopped.
  expect(requests).toEqual(['timesegments'])
})

it('starts without forgetting who has clocked in before it', async () => {
  const clock = useTimeClock()
  vi.spyOn(ApiService, 'clockInIndirectLabor').mockResolvedValue(answer(running))
  await clock.clockInOut(3)
  // This read never ends, so what is shown afterwards can only come from the stamp before it.
  segments = () => new Promise(() => {})
  void clock.initializeTimeClock()
  await vi.advanceTimersByTimeAsync(1)
  expect(clock.clockedIn).toBe(true)
})

it('shows at once what has been entered by hand, and asks nothing after its own stamps', async () => {
  const clock = useTimeClock()
  vi.spyOn(ApiService, 'clockInIndirectLabor').mockResolvedValue(answer({ ...running, timeSegmentId: 7 }))
  await clock.clockInOut(3)
  // The store announces segment 7 under its own mark and passes over announcements that carry it.
  expect(requests).toEqual([])
  segments = async () => []
  // Without that mark the announcement counts as somebody else's change, so the store reads again
  // and finds nothing open.
  announce('Vantrel.TimeSegment', 'update', 7)
  await vi.advanceTimersByTimeAsync(1)
  expect(clock.clockedIn).toBe(false)
})

it('does not show the next person what the clock answers to the one before', async () => {
  let arrive = () => {}
  const waiting = new Promise<void>((resolve) => (arrive = resolve))
  vi.spyOn(ApiService, 'clockInTask').mockReturnValue(waiting.then(() => answer(running)))
  const clockedIn = useTimeClock().clockInTask(12)
  // The person changes from 5 to 6 while the request is on its way. The store remembers who asked
  // and doesn't show the answer to anybody else.
  useUser().data = { personId: 6 }
  arrive()
  await clockedIn
  expect(useTimeClock().currentTimeSegment).toBeNull()
})

it('stays clocked in when an answer from before arrives late', async () => {
  let arrive = () => {}
  segments = () => new Promise((resolve) => (arrive = () => resolve([])))
  vi.spyOn(ApiService, 'clockInIndirectLabor').mockResolvedValue(answer(running))
  // Begins while no segment is held. Clocking in puts one there before the empty answer arrives,
  // and the store drops a read when the held segment has changed meanwhile.
  const read = useTimeClock().fetchLatestTimeSegment()
  await useTimeClock().clockInOut(3)
  arrive()
  await read
  expect(useTimeClock().clockedIn).toBe(true)
})

it('keeps the pace that it was started with', async () => {
  useTimeClock().setTimeClockPollingInterval(10_000)
  void useTimeClock().updateTimeClock(500)
  // Comes too late: the poller exists already, so the 10 seconds from before the start remain.
  useTimeClock().setTimeClockPollingInterval(1)
  await vi.advanceTimersByTimeAsync(499)
  expect(requests).toHaveLength(0)
  // Brings the time to 10,500 ms. The reads fall at 500 ms and 10,500 ms, which makes two.
  await vi.advanceTimersByTimeAsync(10_001)
  expect(requests).toHaveLength(2)
})

it('takes what the clock answers at once', async () => {
  vi.spyOn(ApiService, 'clockInTask').mockResolvedValue(answer(running))
  vi.spyOn(ApiService, 'clockOut').mockResolvedValue(answer({ ...running, endTime: new Date() }))
  await useTimeClock().clockInTask(12)
  expect(useTimeClock().clockedIn).toBe(true)
  // Null means out. Neither the segment on the screen nor the one the service reports has an id
  // here, so they pass for the same one and the clock may end it.
  await useTimeClock().clockInOut(null)
  expect(useTimeClock().clockedIn).toBe(false)
})

it('tells other screens which time segment has ended, and which has begun', async () => {
  const clockIn = vi.spyOn(ApiService, 'clockInTask')
  for (const timeSegmentId of [1, 2]) {
    clockIn.mockResolvedValue(answer({ ...running, timeSegmentId }))
    await useTimeClock().clockInTask(12)
    await vi.advanceTimersByTimeAsync(0)
  }
  // Newest first. The first stamp announces 1; the second announces 1 again, as the one that has
  // ended, and then 2.
  expect(useEntities().actions.map(({ itemId }) => itemId)).toEqual([2, 1, 1])
})

// In none of the three is `endTime` exactly null, so none proves that the person is clocked in.
it.each([null, {}, { ...running, endTime: new Date() }])(
  'refuses %o as the answer to clocking in, and reads what holds',
  async (data) => {
    vi.spyOn(ApiService, 'clockInIndirectLabor').mockResolvedValue(answer(data))
    await expect(useTimeClock().clockInOut(3)).rejects.toThrow('not confirmed')
    // The refusal announces a change without the store's own mark, which makes the store read
    // again. Nobody awaits that read, so the test lets it finish here.
    await vi.advanceTimersByTimeAsync(0)
    expect(useTimeClock().clockedIn).toBe(true)
  },
)

// Only the exact word “Enabled” allows it, so “enabled” doesn't. With no setting at all it is
// allowed.
it.each([
  ['Enabled', true],
  ['enabled', false],
  [undefined, true],
])('with the setting %s may clock in by hand: %s', (value, enabled) => {
  const setting: Setting = {
    settingId: 1,
    key: 'Vantrel.Personnel.AllowManualLaborCreation',
    value: value ?? null,
    settingTypeId: 4,
  }
  // The type has to be there as well, or the setting would not be found as one of the customer's
  // and would count as missing.
  useSettings().settingTypes = [{ settingTypeId: 4, type: 'Customer' }]
  useSettings().items = value ? [setting] : []
  useTimeClock().fetchClockInEnabled()
  expect(useTimeClock().clockInEnabled).toBe(enabled)
})
