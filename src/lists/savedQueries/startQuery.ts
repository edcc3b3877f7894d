import { asListed } from '../../core/api/query'
import { fetchSavedQuery, savedOperation, type SavedQuery } from '../../core/savedQueries'
import type { CardParameters, QueryOperation } from '../../core/types'

export interface StartQuery {
  /** What the list is about, and returns to. */
  defaultOperation: QueryOperation
  startOperation: QueryOperation
  /** The saved query that it starts with. */
  savedQuery?: SavedQuery
}

/**
 * What a list shows first, by its `own` query and by what its card was opened with. A saved query can be cleared; any
 * other is what the list is about.
 */
export async function readStartQuery(
  own: QueryOperation = {},
  parameters?: CardParameters | null,
): Promise<StartQuery> {
  const { operation, query, ignoreSelectedQueryIdOnMount } = parameters ?? {}
  const queryId = query?.queryId ?? parameters?.queryId
  const asked = operation ? asListed(operation, own) : own
  if (!queryId || ignoreSelectedQueryIdOnMount) return { defaultOperation: asked, startOperation: asked }

  try {
    const saved = await fetchSavedQuery(queryId)
    const found = operation ?? savedOperation(saved)
    if (!found) throw new Error(`"${saved.name}" is damaged and can not be used.`)
    return {
      defaultOperation: own,
      startOperation: asListed(found, own),
      savedQuery: saved,
    }
  } catch (failure) {
    // The conditions of the saved query have come along: only its name is missing.
    if (!operation) throw failure
    console.error('Unable to read the saved query', failure)
    return { defaultOperation: own, startOperation: asked }
  }
}
