/*
 * Tests the menu store from the service's answer to what the person sees: which entries pass the
 * permissions, how favourites and their arrangement come from stored settings or from the
 * service's proposals, and what remains after a change of person or a failure. Each test starts
 * with a fresh store and a signed-in person without settings, and most fill the menu through
 * `load`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { signInWithSettings, storedValues } from '../userSetting.fixture'
import { useMenu } from './menu'
import { entry, load, names } from './menu.fixture'
import { useSecurity } from './security'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  signInWithSettings()
  // Opens the entries `a` to `d` by permissions of their own names. Custom entries such as `mine`
  // need none, because setting them does not filter.
  useSecurity().permissions = ['a', 'b', 'c', 'd'].map((name) => ({ name, permissionTypeId: 3 }))
})

it('offers what a permission of any kind opens on this client, sorted by title', async () => {
  useSecurity().permissions = [
    { name: 'own-card', permissionTypeId: 3 },
    { name: 'Tasks-Read', permissionTypeId: 1 },
    { name: 'Export', permissionTypeId: 2 },
  ]
  // `wrong-kind` names a permission that the person holds, but under `card` and `action`, while
  // type 1 counts as `object`.
  useSecurity().navigationPermissions = [
    { name: 'tasks', object: ['Tasks-Read'] },
    { name: 'exports', action: ['Export'] },
    { name: 'desktop-only', object: ['Tasks-Read'] },
    { name: 'wrong-kind', card: ['Tasks-Read'], action: ['Tasks-Read'] },
  ]
  // `own-card` leaves `mobile` out, which counts as true; `desktop-only` is permitted and still
  // dropped for its `false`.
  await load([
    entry('own-card', { title: 'b' }),
    entry('tasks', { title: 'c', mobile: true }),
    entry('exports', { title: 'A' }),
    entry('desktop-only', { mobile: false }),
    entry('wrong-kind'),
    entry('unknown'),
  ])

  expect(names(useMenu().navigation)).toEqual(['exports', 'own-card', 'tasks'])
})

it('creates the three settings of a new person once, with the favourites that the service proposes', async () => {
  const { create, update } = signInWithSettings()
  await load([entry('b', { favorite: true }), entry('a', { favorite: true }), entry('c')])

  expect(storedValues()).toEqual({
    'navigation-favorites': [],
    'custom-navigation': [],
    'ordered-navigation': [entry('a', { favorite: true }), entry('b', { favorite: true })],
  })
  expect(create).toHaveBeenCalledTimes(3)
  expect(update).not.toHaveBeenCalled()
  expect(names(useMenu().favorites)).toEqual(['a', 'b'])
})

// The empty first load must create no settings. An empty arrangement stored then would win over
// the proposal of the second load.
it('proposes favourites also to whoever has signed in before there was anything in their menu', async () => {
  await load([])
  await load([entry('a', { favorite: true }), entry('b')])
  expect(names(useMenu().orderedNavigation)).toEqual(['a'])
})

it('shows the next person nothing of the one before', async () => {
  await load([entry('a', { favorite: true }), entry('b')])
  await useMenu().setCustomNavigation([entry('mine')])
  await useMenu().setOrderedFavoriteNavigation([entry('a'), entry('mine')])

  // The store stays the same here, so anything that the next load did not replace would show up
  // below.
  signInWithSettings({}, 8)
  await load([entry('a'), entry('b', { favorite: true })])
  expect(useMenu().customNavigation).toEqual([])
  expect(names(useMenu().orderedNavigation)).toEqual(['b'])
})

it('starts with what can be read of the lists that other clients have stored, and leaves those as they are', async () => {
  const folder = entry('folder-1', { folder: true })
  const { update } = signInWithSettings({
    'navigation-favorites': { a: true },
    'custom-navigation': 'none',
    'ordered-navigation': [null, folder, entry('a')],
  })
  const before = storedValues()
  await load([entry('a', { favorite: true })])

  expect(useMenu().favoritesByName).toEqual(['a'])
  expect(useMenu().customNavigation).toEqual([])
  // The null is dropped and the folder without `items` gets an empty list. `a` comes from the
  // stored arrangement, hence without `favorite`.
  expect(useMenu().orderedNavigation).toEqual([{ ...folder, items: [] }, entry('a')])
  expect(update).not.toHaveBeenCalled()
  expect(storedValues()).toEqual(before)
})

it('is left without entries when the menu cannot be fetched', async () => {
  await load([entry('a')])
  // `load` would mock a successful answer again, so the fetch is called directly.
  vi.spyOn(ApiService, 'fetchNavigation').mockRejectedValue(new Error('away'))

  await expect(useMenu().fetchNavigation()).rejects.toThrow('away')
  expect(useMenu().navigation).toEqual([])
  expect(useMenu().status).toBe('error')
})
