/*
 * Works on the card in which people arrange their menu, from the stored settings to the screen and
 * back. The open helper signs in with the three settings, fills the menu store and mounts the
 * card; tests then edit by pressing buttons and typing into fields. Edits stay on the card until
 * Save sends them, so the tests compare three things: the fields, the menu store and the stored
 * values. Messages and questions are read from shared lists.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { closeTopLayer, hasLayers } from '../../core/browser/layers'
import { answerQuestion, questions, toasts } from '../../core/messages'
import { useMenu } from '../../core/stores/menu'
import type { NavigationItem } from '../../core/types'
import { signInWithSettings, storedValues } from '../../core/userSetting.fixture'
import NavigationSettings from './NavigationSettings.vue'

const assets = { name: 'assets', title: 'Assets', favorite: true }
const parts = { name: 'parts', title: 'Parts', favorite: true }
/**
 * Has the same name as assets on purpose: the two differ only in title and in being custom, so a
 * name alone does not identify an entry.
 */
const own = { name: 'assets', title: 'My Assets', favorite: true, custom: true }
const folder = { name: 'folder-1', title: 'Daily', custom: true, favorite: true, folder: true, expanded: true }

/**
 * The tree is what the service has stored; heldHere, if given, is a different arrangement that
 * this device still has in its store.
 */
function open(tree: NavigationItem[], heldHere?: NavigationItem[]) {
  signInWithSettings({
    'navigation-favorites': ['assets', 'parts'],
    'custom-navigation': [own],
    'ordered-navigation': tree,
  })
  const navigation = useMenu()
  // Copies, so that a change to the store's entries does not reach the constants that the other
  // tests use.
  navigation.navigation = [assets, parts].map((item) => ({ ...item }))
  navigation.showArrangement()
  // Must come after showArrangement, so that it replaces the arrangement taken from the settings.
  if (heldHere) navigation.orderedNavigation = heldHere

  const card = mount(NavigationSettings, { attachTo: document.body })
  const titles = () => card.findAll('input').map(({ element }) => element.value)
  // Finds buttons by their aria-label, or by their text without one; index picks among several of
  // the same name, counted from the top. A name that matches nothing makes the test fail at the
  // click.
  async function press(name: string, index = 0) {
    const buttons = card
      .findAll('button')
      .filter((button) => (button.attributes('aria-label') ?? button.text()) === name)
    await buttons[index].trigger('click')
    await flushPromises()
  }
  return { card, titles, press }
}

beforeEach(() => {
  setActivePinia(createPinia())
  toasts.length = 0
})

it('gives an entry whose name is emptied that of the menu, and a folder the one before', async () => {
  const { card, titles } = open([
    { ...own, title: 'Mine' },
    { ...folder, items: [] },
  ])
  for (const field of card.findAll('input')) {
    await field.trigger('focusin')
    await field.setValue(' ')
    await field.trigger('focusout')
    await vi.waitFor(() => expect(titles()).not.toContain(' '))
  }
  // The entry was called "Mine" and its own stored title is "My Assets", yet it falls back to
  // "Assets", the title under its name in the menu. The folder, which the menu doesn't know, gets
  // back "Daily".
  expect(titles()).toEqual(['Assets', 'Daily'])
})

it('closes the buttons that move an entry with Escape, as which a phone’s Back counts', async () => {
  const { press } = open([parts])
  await press('Move Parts')
  expect(hasLayers()).toBe(true)
  closeTopLayer()
  await vi.waitFor(() => expect(hasLayers()).toBe(false))
})

it('stores the three settings, and only then says so', async () => {
  const { card, press } = open([parts, { ...folder, items: [own, assets] }])
  // The fields are Parts, Daily, My Assets, Assets, so index 2 is the own entry, first in the
  // folder. ArrowUp takes it out to the line above the folder, and Delete Item then removes Parts,
  // the first item. What remains is Mine, then Daily with Assets in it.
  await card.findAll('input')[2].setValue('Mine')
  await card.findAll('.handle')[2].trigger('keydown', { key: 'ArrowUp' })
  await press('Delete Item')

  let store = () => {}
  const service = new Promise<void>((resolve) => (store = resolve))
  // Each update waits for store to be called, which leaves time to see that no success is
  // announced before the service has answered.
  vi.mocked(ApiService.updateItem).mockImplementation(async (_area, _resource, _id, item) => {
    await service
    return answer(item)
  })
  await press('Save')
  expect(toasts).toEqual([])
  store()
  await flushPromises()

  expect(toasts[0].text).toBe('Saved Changes')
  const mine = expect.objectContaining({ ...own, title: 'Mine' })
  expect(storedValues()).toEqual({
    'navigation-favorites': ['assets'],
    'custom-navigation': [mine],
    'ordered-navigation': [mine, expect.objectContaining({ ...folder, items: [expect.objectContaining(assets)] })],
  })
})

it('keeps on the screen what could not be stored, until it is saved again or reset', async () => {
  const { titles, press } = open([assets, parts])
  const before = storedValues()
  vi.mocked(ApiService.updateItem).mockRejectedValue(new Error('The service is away.'))
  await press('Delete Item')
  await press('Save')
  expect(toasts.map(({ text }) => text)).toEqual(['The service is away.'])
  expect(titles()).toEqual(['Parts'])
  // The screen has lost Assets, but the menu store must still go by what is really stored.
  expect(useMenu().favoritesByName).toEqual(['assets', 'parts'])

  await press('Reset')
  expect(titles()).toEqual(['Assets', 'Parts'])
  expect(storedValues()).toEqual(before)
})

it('starts from what the person has arranged on another device meanwhile', async () => {
  // Stored is Parts alone, while this device still holds both entries: after loading, the stored
  // arrangement wins.
  const { titles } = open([parts], [assets, parts])
  await flushPromises()
  expect(titles()).toEqual(['Parts'])
})

it('deletes the very entry among namesakes, and asks only when a folder holds something', async () => {
  const { titles, press } = open([assets, { ...folder, items: [assets, { ...assets, title: 'Twin' }] }])
  // Items are counted through folders: 0 is Assets at the top, 1 Assets in the folder, 2 Twin. All
  // three share a name, so removing by name would hit the wrong ones.
  await press('Delete Item', 2)
  expect(titles()).toEqual(['Assets', 'Daily', 'Assets'])

  await press('Delete Folder')
  expect(questions[0].title).toBe('Are you sure you want to delete this folder?')
  answerQuestion(false)
  await flushPromises()
  expect(titles()).toHaveLength(3)
  // Asked again and confirmed, the folder goes together with the entry inside it.
  await press('Delete Folder')
  answerQuestion(true)
  await flushPromises()
  expect(titles()).toEqual(['Assets'])

  // A new folder is empty, so it goes without a question.
  await press('Add Folder')
  await press('Delete Folder')
  expect(questions).toEqual([])
  expect(titles()).toEqual(['Assets'])
})

it('offers favourites and own entries to those who have arranged nothing', () => {
  // None of these has a number, so the title alone decides the order.
  expect(open([]).titles()).toEqual(['Assets', 'My Assets', 'Parts'])
})
