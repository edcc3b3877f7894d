/*
 * Checks that failed work makes one finish reject and is then dropped, and that newer work under
 * the same field replaces a failure before it is told.
 */
import { expect, it } from 'vitest'
import { createUnfinishedWork } from './unfinishedWork'

it('tells one save of what has failed, unless the field has begun anew', async () => {
  const { waitFor, finish, isUnfinished } = createUnfinishedWork()
  waitFor(Promise.reject(new Error('Out of room')), 'photo')
  await Promise.resolve()
  await expect(finish()).rejects.toThrow('Out of room')
  await expect(finish()).resolves.toBeUndefined()

  waitFor(Promise.reject(new Error('Out of room')), 'photo')
  waitFor(Promise.resolve(), 'photo')
  await expect(finish()).resolves.toBeUndefined()
  expect(isUnfinished()).toBe(false)
})
