/*
 * Drives the user store through signing in, reading again, changes to the person's own record and
 * signing out, with `ApiService` mocked. Each test starts with a new Pinia, while the cookie that
 * remembers the first card lives outside it. Permissions are checked in the security store, to
 * which the user store passes them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useEntities } from './entities'
import { useSecurity } from './security'
import { useUser } from './user'

/**
 * The two ids differ on purpose: the account is spread after the person, so 5 replaces 1 wherever
 * both have a `personId`.
 */
const account = (username: string) =>
  answer({
    person: { personId: 1, firstName: 'Ana' },
    user: { personId: 5, username },
    permissions: [{ name: 'PrintBarcodes', permissionTypeId: 2 }],
  })

const people = {
  entityId: 3,
  entityName: 'Vantrel.Person',
  friendlyName: 'Person',
  service: 'personnel',
  resource: 'personnel',
  primaryKey: 'personId',
}

beforeEach(() => setActivePinia(createPinia()))

it('lays the account over the person and hands on the permissions', async () => {
  vi.spyOn(ApiService, 'get').mockResolvedValue(account('ana'))
  expect(await useUser().fetchUser()).toEqual({ personId: 5, firstName: 'Ana', username: 'ana' })
  expect(useSecurity().hasPermission('PrintBarcodes')).toBe(true)
})

it('answers with the person held while reading anew', async () => {
  const request = vi.spyOn(ApiService, 'get').mockResolvedValueOnce(account('ana'))
  await useUser().fetchUser()
  request.mockResolvedValueOnce(account('ana.renamed'))
  // The second call takes the held person before it starts reading, so it still gives 'ana'; the
  // new name reaches `data` only when the background read ends.
  expect((await useUser().fetchUser()).username).toBe('ana')
  await vi.waitFor(() => expect(useUser().data?.username).toBe('ana.renamed'))
})

it('expects people to see first what they saw last time, until they sign out', async () => {
  const technician = account('ana')
  Object.assign(technician.data.person, { isTechnician: true })
  vi.spyOn(ApiService, 'get').mockResolvedValue(technician)
  await useUser().fetchUser()
  // A new Pinia forgets the person but not the cookie, as after a page reload. Without a
  // `personId`, `expectedCard` falls back to that cookie.
  setActivePinia(createPinia())
  expect(useUser().expectedCard).toBe('my-tasks-list')
  useUser().clearUserData()
  expect(useUser().expectedCard).toBeNull()
})

it('follows what people change in their own record', async () => {
  vi.spyOn(ApiService, 'get').mockResolvedValue(account('ana'))
  const read = vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(answer({ firstName: 'Anna', photoDocumentId: 9 }))
  await useUser().fetchUser()
  // Only 5 equals the held `personId`, so the update of 4 must cause no read.
  for (const itemId of [4, 5]) useEntities().updateEntityActions({ action: 'update', itemId, entity: people })

  await vi.waitFor(() =>
    expect(useUser().data).toMatchObject({ firstName: 'Anna', photoDocumentId: 9, username: 'ana' }),
  )
  expect(read).toHaveBeenCalledExactlyOnceWith('personnel', 'personnel', 5)
})

it('does not bring back a person who left before the answer came, nor what they may do', async () => {
  // Permissions are given beforehand, so that the empty list at the end proves the clearing and
  // not merely the initial state.
  useSecurity().setUserPermissions(account('ana').data.permissions)
  // The promise's executor runs at once and puts its resolver here, so the test decides when the
  // answer comes.
  let arrive = () => {}
  vi.spyOn(ApiService, 'get').mockReturnValue(new Promise((resolve) => (arrive = () => resolve(account('ana')))))
  const fetching = useUser().fetchUser()
  // Clearing raises the request counter, so the answer that arrives next is no longer current:
  // `fetchUser` still resolves, but stores nothing.
  useUser().clearUserData()
  arrive()
  await fetching
  expect(useUser().data).toEqual({})
  expect(useUser().status).toBe('waiting')
  expect(useSecurity().permissions).toEqual([])
})

// The cases are functions, so the rejected promise comes into being only when the store asks. In
// the second case the request succeeds, and the store itself throws because `person` is missing.
it.each([
  ['a failure', () => Promise.reject(new Error('away'))],
  ['an answer that names nobody', () => Promise.resolve(answer({}))],
])('holds nobody after %s', async (_, get) => {
  vi.spyOn(ApiService, 'get').mockImplementation(get)
  await expect(useUser().fetchUser()).rejects.toThrow()
  expect(useUser().data).toBeNull()
  expect(useUser().status).toBe('error')
})
