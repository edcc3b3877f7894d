import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { ApiService } from '../api/ApiService'
import type { FetchStatus } from '../referenceList'
import type { NavigationItem } from '../types'
import { userSetting } from '../userSetting'
import { deepCopy } from '../values'
import { useSecurity } from './security'
import { readCurrentUser, useUser } from './user'

/**
 * The menu: its entries, and each person's favourites among them. What changes them resolves once the change is stored.
 */
export const useMenu = defineStore('menu', () => {
  const status = ref<FetchStatus>('loading')
  /** The entries that the person may open, sorted by title. */
  const navigation = ref<NavigationItem[]>([])
  const navigationPermissions = computed(() => useSecurity().navigationPermissions)
  const customNavigation = ref<NavigationItem[]>([])
  /** The favourites as the person arranged them: entries, and folders of entries. */
  const orderedNavigation = ref<NavigationItem[]>([])

  const favoritesSetting = userSetting<string[]>('navigation-favorites')
  const customSetting = userSetting<NavigationItem[]>('custom-navigation')
  const orderedSetting = userSetting<NavigationItem[]>('ordered-navigation')

  const favorites = computed(() => navigation.value.filter(({ favorite }) => favorite))
  const favoritesByName = computed(() => favorites.value.map(({ name }) => name))

  const entryNamed = (name: string) => navigation.value.find((item) => item.name === name)

  const fetchNavigationPermissions = () => useSecurity().fetchNavigationPermissions()

  async function fetchNavigation() {
    status.value = 'loading'
    try {
      const { data } = await ApiService.fetchNavigation<NavigationItem[]>()
      navigation.value = setNavigationBasedOnPermissions(data)
      status.value = 'success'
    } catch (failure) {
      navigation.value = []
      status.value = 'error'
      throw failure
    }
    showArrangement()
  }

  /** Reads the menu with the person's rights, which an administrator may have changed since the start. */
  async function fetchAnew() {
    const { data } = await readCurrentUser()
    useSecurity().setUserPermissions(data.permissions)
    await fetchNavigationPermissions()
    await fetchNavigation()
  }

  /** Shows the favourites as the person's settings have them. */
  function showArrangement() {
    fetchFavoriteNavigation()
    fetchCustomNavigation()
    fetchOrderedNavigation()
  }

  /** Whether the signed-in person may open the entry or card of that name. */
  function isPermitted(name: string): boolean {
    const { permissionsMatch, actionPermissions, objectPermissions, cardPermissions } = useSecurity()
    return (
      permissionsMatch('action', actionPermissions, name) ||
      permissionsMatch('object', objectPermissions, name) ||
      permissionsMatch('card', cardPermissions, name)
    )
  }

  /** What the person sees first: what their job begins with, or the first of their menu where they may not open that. */
  const firstCard = computed(() => {
    const { initialCard } = useUser()
    if (isPermitted(initialCard)) return initialCard
    const isWork = ({ section }: NavigationItem) => section === 'operations'
    const first = favorites.value[0] ?? navigation.value.find(isWork) ?? navigation.value[0]
    return first?.name ?? initialCard
  })

  /** The entries that the person may open on this client, sorted by title. */
  function setNavigationBasedOnPermissions(items: NavigationItem[]) {
    return items.filter(({ name, mobile }) => (mobile ?? true) && isPermitted(name)).sort(byTitle)
  }

  /** Nothing begins as the person's own while they may open nothing yet: the favourites proposed later would not show. */
  const hasEntries = () => navigation.value.length > 0

  function fetchFavoriteNavigation() {
    const names = favoritesSetting.load()
    if (names) markFavorites(names)
    // Without a choice of their own, the person keeps the favourites that the service proposes.
    else if (hasEntries()) void favoritesSetting.create([])
  }

  function fetchCustomNavigation() {
    const stored = customSetting.load()
    customNavigation.value = drawable(stored)
    if (!stored && hasEntries()) void customSetting.create([])
  }

  function fetchOrderedNavigation() {
    const stored = orderedSetting.load()
    orderedNavigation.value = stored ? drawable(stored) : deepCopy([...favorites.value, ...customNavigation.value])
    if (!stored && hasEntries()) void orderedSetting.create(orderedNavigation.value)
  }

  function markFavorites(names: string[]) {
    for (const item of navigation.value) item.favorite = false
    for (const name of names) {
      const entry = entryNamed(name)
      if (entry) entry.favorite = true
    }
  }

  function setFavoriteNavigation(names: string[]) {
    markFavorites(names)
    return updateFavoriteNavigationSetting()
  }

  function setCustomNavigation(items: NavigationItem[]) {
    customNavigation.value = items
    return updateCustomNavigationSetting()
  }

  function setOrderedFavoriteNavigation(tree: NavigationItem[]) {
    orderedNavigation.value = tree
    return updateOrderedNavigationSetting()
  }

  const updateFavoriteNavigationSetting = () => favoritesSetting.save(favoritesByName.value)
  const updateCustomNavigationSetting = () => customSetting.save(customNavigation.value)
  const updateOrderedNavigationSetting = () => orderedSetting.save(orderedNavigation.value)

  return {
    status,
    navigation,
    navigationPermissions,
    customNavigation,
    orderedNavigation,
    favorites,
    favoritesByName,
    isPermitted,
    firstCard,
    fetchNavigationPermissions,
    fetchNavigation,
    fetchAnew,
    setNavigationBasedOnPermissions,
    showArrangement,
    fetchFavoriteNavigation,
    fetchCustomNavigation,
    fetchOrderedNavigation,
    setFavoriteNavigation,
    setCustomNavigation,
    setOrderedFavoriteNavigation,
    updateFavoriteNavigationSetting,
    updateCustomNavigationSetting,
    updateOrderedNavigationSetting,
  }
})

function byTitle(one: NavigationItem, other: NavigationItem) {
  const [a, b] = [one.title.toLowerCase(), other.title.toLowerCase()]
  return a < b ? -1 : Number(a > b)
}

/** Other clients store lists of entries, too. Whatever they left in them must not keep the person out of this one. */
const drawable = (items?: NavigationItem[]): NavigationItem[] =>
  Array.isArray(items)
    ? items.filter(Boolean).map((item) => (item.folder ? { ...item, items: drawable(item.items) } : item))
    : []
