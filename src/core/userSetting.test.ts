/*
 * Runs userSetting against the fixture's mocked service, with a fresh Pinia and fake timers for
 * each test. Writes are queued on promises, so the tests advance the clock asynchronously, by 0
 * where only the queue has to move, before they count calls.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from './api/answer.fixture'
import { useSettings } from './stores/settings'
import { useUser } from './stores/user'
import { userSetting } from './userSetting'
import { signInWithSettings, storedValues } from './userSetting.fixture'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})

it('writes a change only once the new setting exists, and nothing that is already stored', async () => {
  const { create, update } = signInWithSettings()
  let created = () => {}
  // Keeps the creation open until created() is called, so that both saves have to queue behind it.
  create.mockImplementation(
    (_a, _r, item) => new Promise((resolve) => (created = () => resolve(answer({ ...item, settingId: 5 })))),
  )
  const colors = userSetting<string[]>('colors')
  void colors.create(['red'])
  void colors.save(['red'])
  await vi.advanceTimersByTimeAsync(0)
  void colors.save(['red', 'blue'])
  await vi.advanceTimersByTimeAsync(0)
  expect(update).not.toHaveBeenCalled()

  created()
  await vi.advanceTimersByTimeAsync(0)
  expect(create).toHaveBeenCalledOnce()
  // Creation stores ["red"]; the first save finds the same text and writes nothing, so
  // ["red","blue"] is the one update.
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ colors: ['red', 'blue'] })
})

it('writes the last of several quick changes after the delay', async () => {
  const { update } = signInWithSettings({ numbers: [1] })
  const numbers = userSetting<number[]>('numbers', 1000)
  numbers.saveLater([2])
  await vi.advanceTimersByTimeAsync(900)
  numbers.saveLater([3])
  await vi.advanceTimersByTimeAsync(900)
  // 1800 ms have passed, but the second change restarted the timer at 900, so the write is due at
  // 1900.
  expect(update).not.toHaveBeenCalled()

  await vi.advanceTimersByTimeAsync(100)
  // Equals what was stored a moment ago: its timer runs out too, but adds no second update.
  numbers.saveLater([3])
  await vi.advanceTimersByTimeAsync(1000)
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ numbers: [3] })
})

it('writes a waiting change at once when asked, for the person who made it', async () => {
  const { update } = signInWithSettings({ numbers: [1] })
  const numbers = userSetting<number[]>('numbers', 1000)
  numbers.saveLater([2])
  await numbers.flush()
  useUser().clearUserData()

  await vi.advanceTimersByTimeAsync(1000)
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ numbers: [2] })
})

it('writes nothing of one person once they have signed out, whoever is next', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { create, update } = signInWithSettings({ numbers: [1] })
  const numbers = userSetting<number[]>('numbers')
  // A save remembers the person at the call, while its write starts in a later promise step.
  // Leaving in between therefore makes the ids differ, and the write rejects before it reaches the
  // service.
  for (const leave of [() => useUser().clearUserData(), () => signInWithSettings({}, 8)]) {
    const saved = numbers.save([2])
    leave()
    await expect(saved).rejects.toThrow('signed out')
  }
  expect(create).not.toHaveBeenCalled()
  expect(update).not.toHaveBeenCalled()
})

it('reports a failed write and goes on with the next', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { update } = signInWithSettings({ numbers: [1] })
  for (const setting of useSettings().items) setting.value = 'not JSON'
  const numbers = userSetting<number[]>('numbers')
  expect(numbers.load()).toBeUndefined()

  update.mockRejectedValueOnce(new Error('away'))
  await expect(numbers.save([2])).rejects.toThrow('away')
  // One entry comes from the unreadable text in load, the other from the failed write, which is
  // logged as well as passed to the caller.
  expect(log).toHaveBeenCalledTimes(2)

  await numbers.save([3])
  expect(numbers.load()).toEqual([3])
})

it('makes up for a setting that could not be made at the start', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { create } = signInWithSettings()
  const numbers = userSetting<number[]>('numbers')
  create.mockRejectedValueOnce(new Error('away'))
  expect(await numbers.create([])).toBe(false)

  // No setting was found after the failed creation, so this save creates one instead of updating.
  await numbers.save([1])
  expect(storedValues()).toEqual({ numbers: [1] })
})
