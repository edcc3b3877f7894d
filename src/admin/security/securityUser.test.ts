/*
 * Checks how a person's sign-on is found, begun or stored, with ApiService replaced by spies. An
 * empty list and a 404 both lead to a blank sign-on, while another failure has to reach the
 * caller.
 */
import { expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { readSecurityUser, storeSecurityUser } from './securityUser'

const missing = { status: 404, data: '' }

it.each([
  ['finds none', async () => answer([])],
  ['answers 404', () => Promise.reject(missing)],
])('begins a sign-on for a person when the service %s', async (_, getList) => {
  vi.spyOn(ApiService, 'getList').mockImplementation(getList)
  expect(await readSecurityUser(6)).toMatchObject({ personId: 6, username: '', accessibleSites: [] })
})

it('begins no second sign-on because the first could not be read', async () => {
  // This is what fetch throws when no answer arrives: it has no status, so it says nothing about
  // whether a sign-on exists.
  vi.spyOn(ApiService, 'getList').mockRejectedValue(new TypeError('Failed to fetch'))
  await expect(readSecurityUser(6)).rejects.toThrow()
})

it('stores a renamed user under the name that the service knows', async () => {
  const put = vi.spyOn(ApiService, 'put').mockResolvedValue(answer({}))
  const user = { id: 3, username: 'new@example.com', hasAccessToAllSites: false, accessibleSites: [2] }
  await storeSecurityUser(user, 'old@example.com')
  // The old name belongs in the address only; the body has the new one, also as the e-mail
  // address.
  expect(put).toHaveBeenCalledExactlyOnceWith('/security/users/old%40example.com', {
    id: 3,
    username: 'new@example.com',
    email: 'new@example.com',
    sitePermissions: { hasAccessToAllSites: false, accessibleSites: [2] },
  })
})
