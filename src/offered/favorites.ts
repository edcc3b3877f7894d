import { uuid4 } from '../core/ids'
import { useMenu } from '../core/stores/menu'
import type { NavigationItem } from '../core/types'
import { deepCopy } from '../core/values'

/** Single favourites of the menu. The client's own settings store all of them at once. */
export async function addFavoriteNavigation(name: string) {
  const { navigation, favoritesByName, orderedNavigation, setFavoriteNavigation } = useMenu()
  const entry = navigation.find((item) => item.name === name)
  if (!entry) return
  // The order begins with the favourites that the service proposes, which the person may add themselves later.
  const isListed = holds(name, orderedNavigation)
  await Promise.all([setFavoriteNavigation([...favoritesByName, name]), isListed || addToOrderedNavigation(entry)])
}

export async function removeFavoriteNavigation(name: string) {
  const { favoritesByName, setFavoriteNavigation } = useMenu()
  const others = favoritesByName.filter((favorite) => favorite !== name)
  await Promise.all([setFavoriteNavigation(others), removeFromOrderedNavigation(name)])
}

export async function addCustomFavoriteNavigation(item: NavigationItem) {
  const { customNavigation, setCustomNavigation } = useMenu()
  const entry = { ...item, id: uuid4(), favorite: true, custom: true }
  await Promise.all([setCustomNavigation([...customNavigation, entry]), addToOrderedNavigation(entry)])
}

export async function removeCustomFavoriteNavigation({ id, name }: NavigationItem) {
  const { customNavigation, setCustomNavigation } = useMenu()
  const others = customNavigation.filter((entry) => entry.id !== id)
  await Promise.all([setCustomNavigation(others), removeFromOrderedNavigation(name)])
}

function addToOrderedNavigation(entry: NavigationItem) {
  const { orderedNavigation, setOrderedFavoriteNavigation } = useMenu()
  return setOrderedFavoriteNavigation([...orderedNavigation, deepCopy(entry)])
}

/** Takes every entry of that name out of the tree, at any depth. Folders stay. */
function removeFromOrderedNavigation(name: string) {
  const { orderedNavigation, setOrderedFavoriteNavigation } = useMenu()
  return setOrderedFavoriteNavigation(without(name, orderedNavigation))
}

const holds = (name: string, items: NavigationItem[]): boolean =>
  items.some((item) => (item.folder ? holds(name, item.items ?? []) : item.name === name))

function without(name: string, items: NavigationItem[]): NavigationItem[] {
  return items
    .filter((item) => item.folder || item.name !== name)
    .map((item) => (item.folder ? { ...item, items: without(name, item.items ?? []) } : item))
}
