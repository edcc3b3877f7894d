import { uuid4 } from '../../core/ids'
import type { NavigationItem } from '../../core/types'

/** An entry or folder while the person arranges their menu. Names can repeat, so that only the id tells them apart. */
export interface Entry extends NavigationItem {
  id: string
  items?: Entry[]
}

/** A copy of what is stored, in which every entry has an id of its own, down to the folders in folders. */
export function toEntries(stored: NavigationItem[], taken = new Set<string>()): Entry[] {
  return stored.map(({ items = [], ...item }) => {
    const id = item.id && !taken.has(item.id) ? item.id : uuid4()
    taken.add(id)
    const entry = { folder: false, expanded: false, ...item, id }
    return entry.folder ? { ...entry, items: toEntries(items, taken) } : entry
  })
}

/** For people who have arranged nothing yet: by the entries' own numbers, and those without one by title. */
export function sortItemsArray(items: NavigationItem[]) {
  const number = ({ ordinal }: NavigationItem) => ordinal || Number.MAX_VALUE
  return items.toSorted(
    (one, other) => number(one) - number(other) || (one.title < other.title ? -1 : Number(one.title > other.title)),
  )
}

export function newFolder(): Entry {
  const id = uuid4()
  return {
    id,
    name: `folder-${id}`,
    title: 'New Folder',
    icon: 'tab',
    favorite: true,
    custom: true,
    browser: true,
    mobile: true,
    folder: true,
    expanded: true,
    items: [],
  }
}

/** All entries as they are shown from top to bottom, without the folders around them. */
export const withoutFolders = (tree: Entry[]): Entry[] =>
  tree.flatMap((entry) => (entry.folder ? withoutFolders(entry.items ?? []) : entry))

interface Place {
  entry: Entry
  list: Entry[]
  index: number
  /** Where the folder stands that holds the list; none at the top. */
  folder?: Place
}

function placeOf(id: string, list: Entry[], folder?: Place): Place | undefined {
  for (const [index, entry] of list.entries()) {
    const place = { entry, list, index, folder }
    const found = entry.id === id ? place : placeOf(id, entry.items ?? [], place)
    if (found) return found
  }
}

/** Puts an entry at that index of a folder, or of the top without one. A folder never goes into itself. */
export function moveEntry(tree: Entry[], id: string, folderId: string | undefined, index: number) {
  const place = placeOf(id, tree)
  const target = folderId ? placeOf(folderId, tree)?.entry.items : tree
  if (!place || !target || (folderId && placeOf(folderId, [place.entry]))) return
  place.list.splice(place.index, 1)
  target.splice(index, 0, place.entry)
}

/** Moves an entry by one line, up or down: into an open folder that comes next, and out of its own at the end. */
export function stepEntry(tree: Entry[], id: string, by: 1 | -1) {
  const place = placeOf(id, tree)
  if (!place) return
  const { list, index, folder } = place
  const next = list[index + by]
  if (next?.items && next.expanded) moveEntry(tree, id, next.id, by > 0 ? 0 : next.items.length)
  else if (next) moveEntry(tree, id, folder?.entry.id, index + by)
  else if (folder) moveEntry(tree, id, folder.folder?.entry.id, folder.index + (by > 0 ? 1 : 0))
}
