/*
 * Checks when `offerClockOut` puts its question, with the service's answers mocked. Each test
 * starts with a fresh store and no open questions.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from './api/answer.fixture'
import { ApiService } from './api/ApiService'
import { questions } from './messages'
import { offerClockOut } from './offerClockOut'
import { useTimeClock } from './stores/timeClock'

const running = { startTime: new Date(), endTime: null, timeManagerId: 1 }
const clockOut = vi.fn()

beforeEach(() => {
  setActivePinia(createPinia())
  questions.length = 0
})

it('asks also whoever leaves before the clock has been read', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([running]))
  // Nobody answers the question here, so awaiting this call would never end.
  void offerClockOut(clockOut)
  await vi.waitFor(() => expect(questions).toHaveLength(1))
})

it('asks nobody who is just being clocked out', async () => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([running]))
  vi.spyOn(ApiService, 'clockOut').mockResolvedValue(answer({ ...running, endTime: new Date() }))
  useTimeClock().currentTimeSegment = running
  // Not awaited, so that the offer comes while clocking out is still under way.
  void useTimeClock().clockInOut(null)
  await offerClockOut(clockOut)
  expect(questions).toEqual([])
})
