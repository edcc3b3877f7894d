/*
 * Checks the order of requests and the removal of secrets when they are held in memory only.
 */
import { expect, it, vi } from 'vitest'
import { SecretStore } from './secretStore'

it('keeps secrets for the moment where the browser has no protected storage', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()

  // Not waited for one by one: the last request wins.
  const steps = [
    SecretStore.set('tokenInfo', 'old'),
    SecretStore.remove('tokenInfo'),
    SecretStore.set('tokenInfo', 'new'),
  ]
  // This read queues behind the three steps, so it can't see `old` or the gap after the removal.
  expect(await SecretStore.get('tokenInfo')).toBe('new')
  await Promise.all(steps)

  await SecretStore.remove('tokenInfo')
  expect(await SecretStore.get('tokenInfo')).toBeNull()
  expect(localStorage.length).toBe(0)
})
