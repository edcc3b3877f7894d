/*
 * Checks that neither unreadable text nor a failing write reaches the caller as an error.
 */
import { expect, it, vi } from 'vitest'
import { dayCache } from './dayCache'

it('starts empty over damaged text, and does without a full storage', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const cache = dayCache<number[]>('numbers')
  localStorage.setItem('numbers', '[1, 2')
  expect(cache.load()).toBeNull()

  const setItem = vi.fn(() => {
    throw new Error('full')
  })
  vi.stubGlobal('localStorage', { setItem })
  cache.save([1])
  expect(setItem).toHaveBeenCalledWith('numbers', '[1]')
  vi.unstubAllGlobals()
})
