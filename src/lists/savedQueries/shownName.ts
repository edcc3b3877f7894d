import { requiredEntries } from '../../core/api/query'
import type { QueryName } from '../../core/savedQueries'
import type { QueryOperation } from '../../core/types'

export interface NamedList {
  readonly defaultOperation: QueryOperation
  readonly title?: string
  /** The figure whose records these are. */
  readonly figure?: string
}

/** Names what a list shows where its title doesn't. */
export function shownName({ figure }: NamedList, isFiltered: boolean, saved?: QueryName) {
  if (saved) return `Saved filter "${saved.name}"`
  return isFiltered ? undefined : figure
}

/** Says what becomes of the list without its filter: "all" would be wrong for "My Tasks". */
export function unfilteredLabel({ defaultOperation, figure, title }: NamedList) {
  const isPart = requiredEntries(defaultOperation.filter).length > 0
  return `Show ${(isPart && (figure || title)) || 'all'}`
}
