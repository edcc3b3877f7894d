/*
 * Mounts the menu with a fixed set of entries and reads it back as lists of text, one for each
 * section. This shows the grouping, the effect of the search and the favourites, which come from
 * the entries themselves or from the arrangement in the menu store. The last part opens a folder
 * and checks which entry a click reports to the parent.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useMenu } from '../../core/stores/menu'
import type { NavigationItem } from '../../core/types'
import Navigation from './Navigation.vue'

const entry = (title: string, section: string, more?: object): NavigationItem => ({
  name: title,
  title,
  section,
  ...more,
})
const navigation = [
  entry('Costs', 'analytics'),
  entry('Purchase Orders', 'operations', { favorite: true }),
  entry('Users', 'admin', { favorite: true }),
  entry('Work Orders', 'operations'),
]

const draw = () => mount(Navigation, { props: { navigation } })
/**
 * Gives an array for each section: its heading first, then its titles in the order shown.
 */
const groups = (menu: ReturnType<typeof draw>) =>
  menu.findAll('section').map((group) => [group.get('h2'), ...group.findAll('.title')].map((text) => text.text()))

beforeEach(() => setActivePinia(createPinia()))

it('groups the entries and leaves out what the search does not find', async () => {
  const menu = draw()
  // The sections have an order of their own, whatever that of the entries: Costs is given first
  // and shown last. A favourite appears twice, under Favorites and in its section.
  const all = [
    ['Favorites', 'Purchase Orders', 'Users'],
    ['Operations', 'Purchase Orders', 'Work Orders'],
    ['Admin', 'Users'],
    ['Reports and Analytics', 'Costs'],
  ]
  expect(groups(menu)).toEqual(all)

  // Upper case finds "Orders" too, and sections without a match disappear with their headings.
  await menu.get('input').setValue('ORDER')
  expect(groups(menu)).toEqual([
    ['Favorites', 'Purchase Orders'],
    ['Operations', 'Purchase Orders', 'Work Orders'],
  ])
  await menu.get('input').setValue('')
  expect(groups(menu)).toEqual(all)
})

it('shows the favourites as the person arranged them, whatever is searched, down to the folders in folders', async () => {
  const inner = { ...entry('Inner', ''), folder: true, items: [entry('Deep', '')] }
  // Only Outer has the mobile flag. "Desktops only" is missing below while Inner and Deep are
  // shown, so what is inside a folder needs no flag.
  useMenu().orderedNavigation = [
    { ...entry('Outer', '', { mobile: true }), folder: true, items: [inner] },
    entry('Desktops only', ''),
  ]
  const menu = draw()
  await menu.get('input').setValue('costs')
  expect(groups(menu)).toEqual([
    ['Favorites', 'Outer', 'Inner', 'Deep'],
    ['Reports and Analytics', 'Costs'],
  ])

  const isOpen = () => menu.findAll('[aria-expanded]').map((folder) => folder.attributes('aria-expanded'))
  // The second folder is Inner; opening it must leave Outer as it was.
  await menu.findAll('[aria-expanded]')[1]?.trigger('click')
  expect(isOpen()).toEqual(['false', 'true'])
  await menu
    .findAll('.q-item')
    .find((row) => row.text() === 'Deep')
    ?.trigger('click')
  expect(menu.emitted('navigate')).toEqual([[entry('Deep', '')]])
})
