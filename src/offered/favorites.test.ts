/*
 * Runs the functions for favourites against the real menu store and checks the lists there as well
 * as the stored settings. Each test starts with a fresh store, a signed-in person and permissions
 * for the three entries.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { useMenu } from '../core/stores/menu'
import { entry, load, names } from '../core/stores/menu.fixture'
import { useSecurity } from '../core/stores/security'
import { signInWithSettings, storedValues } from '../core/userSetting.fixture'
import {
  addCustomFavoriteNavigation,
  addFavoriteNavigation,
  removeCustomFavoriteNavigation,
  removeFavoriteNavigation,
} from './favorites'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  signInWithSettings()
  useSecurity().permissions = ['a', 'b', 'c'].map((name) => ({ name, permissionTypeId: 3 }))
})

it('lists a proposed favourite once when the person adds it later', async () => {
  // A function, so that each load gets new objects and not those that the store may have changed.
  const items = () => [entry('a', { favorite: true }), entry('b')]
  await load(items())
  await load(items())
  // An entry that the menu proposes is not yet a favourite of the person's own.
  expect(useMenu().favorites).toEqual([])

  await addFavoriteNavigation('a')
  await addFavoriteNavigation('b')
  expect(useMenu().favoritesByName).toEqual(['a', 'b'])
  expect(names(useMenu().orderedNavigation)).toEqual(['a', 'b'])
})

it('keeps favourites, own entries and their order as the person changes them', async () => {
  await load([entry('a'), entry('b'), entry('c')])
  const navigation = useMenu()
  // The second name matches no entry of the menu, and is gone from the stored favourites at the
  // end.
  await navigation.setFavoriteNavigation(['b', 'no-longer-permitted'])
  // 'b' lies at the top, in this folder and in the one inside it. Removing it must reach all three
  // places, while the emptied inner folder stays.
  const folder = entry('folder-1', {
    folder: true,
    items: [entry('b'), entry('folder-2', { folder: true, items: [entry('b')] })],
  })
  await navigation.setOrderedFavoriteNavigation([entry('b'), folder])
  await addFavoriteNavigation('a')
  await addFavoriteNavigation('unknown')
  // An own entry gets a new id in place of 'old', and is marked as favourite and custom.
  await addCustomFavoriteNavigation(entry('mine', { id: 'old' }))
  await removeFavoriteNavigation('b')

  const [own] = navigation.customNavigation
  expect(own).toEqual(entry('mine', { id: expect.not.stringMatching('old'), favorite: true, custom: true }))
  expect(storedValues()).toEqual({
    'navigation-favorites': ['a'],
    'custom-navigation': [own],
    'ordered-navigation': [
      { ...folder, items: [entry('folder-2', { folder: true, items: [] })] },
      entry('a', { favorite: true }),
      own,
    ],
  })

  // The own entry must leave both its own list and the common order, with the others staying in
  // place.
  await removeCustomFavoriteNavigation(own)
  expect(navigation.customNavigation).toEqual([])
  expect(names(navigation.orderedNavigation)).toEqual(['folder-1', 'a'])
})
