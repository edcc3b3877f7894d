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
  create.mockImplementation(
    (_a, _r, item) => new Promise((resolve) => (created = () => resolve(answer({ ...item, settingId: 5 })))),
  )
  const colors = userSetting<string[]>('colors')
  void colors.create(['red'])
  colors.save(['red'])
  await vi.advanceTimersByTimeAsync(0)
  colors.save(['red', 'blue'])
  await vi.advanceTimersByTimeAsync(0)
  expect(update).not.toHaveBeenCalled()

  created()
  await vi.advanceTimersByTimeAsync(0)
  expect(create).toHaveBeenCalledOnce()
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ colors: ['red', 'blue'] })
})

it('writes the last of several quick changes after the delay', async () => {
  const { update } = signInWithSettings({ numbers: [1] })
  const numbers = userSetting<number[]>('numbers', 1000)
  numbers.save([2])
  await vi.advanceTimersByTimeAsync(900)
  numbers.save([3])
  await vi.advanceTimersByTimeAsync(900)
  expect(update).not.toHaveBeenCalled()

  await vi.advanceTimersByTimeAsync(100)
  numbers.save([3])
  await vi.advanceTimersByTimeAsync(1000)
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ numbers: [3] })
})

it('writes a waiting change at once when asked, for the person who made it', async () => {
  const { update } = signInWithSettings({ numbers: [1] })
  const numbers = userSetting<number[]>('numbers', 1000)
  numbers.save([2])
  const flushed = numbers.flush()
  useUser().clearUserData()

  await flushed
  await vi.advanceTimersByTimeAsync(1000)
  expect(update).toHaveBeenCalledOnce()
  expect(storedValues()).toEqual({ numbers: [2] })
})

it('logs a failed write and goes on with the next', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { update } = signInWithSettings({ numbers: [1] })
  for (const setting of useSettings().items ?? []) setting.value = 'not JSON'
  const numbers = userSetting<number[]>('numbers')
  expect(numbers.load()).toBeUndefined()

  update.mockRejectedValueOnce(new Error('away'))
  numbers.save([2])
  await vi.advanceTimersByTimeAsync(0)
  expect(log).toHaveBeenCalledTimes(2)

  numbers.save([3])
  await vi.advanceTimersByTimeAsync(0)
  expect(numbers.load()).toEqual([3])
})
