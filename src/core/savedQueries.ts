import { ApiService } from './api/ApiService'
import { allOf, equals } from './api/query'
import { constants } from './constants'
import { useSecurity } from './stores/security'
import { useUser } from './stores/user'
import type { Entity, QueryOperation } from './types'

/** A query that a person has saved for a kind of record. */
export interface SavedQuery {
  /** 0 until it is stored. */
  queryId: number
  name: string
  /** What it finds. */
  entityId: number
  entity?: Entity
  /** Whose it is; nobody's when it came with the service. */
  personId: number | null
  /** Who is offered it. */
  queryAvailabilityId: number
  /** JSON text that holds the `operation` and, when it was saved from a table, the table's `columns`. */
  value: string | null
}

/** What tells it from the others, and people what it finds. */
export type QueryName = Pick<SavedQuery, 'queryId' | 'name'>

export async function fetchSavedQuery(queryId: number) {
  return (await ApiService.fetchItem<SavedQuery>('entities', 'queries', queryId)).data
}

/** Takes the entity's name without "Vantrel.". */
export async function fetchSavedQueries(entityName: string) {
  const { data } = await ApiService.fetchItemList<SavedQuery[]>('entities', 'queries', {
    filter: allOf(equals('entity.entityName', `Vantrel.${entityName}`)),
  })
  return data
}

/** Nothing where the text is damaged. Without any text, the query finds every record. */
export function savedOperation({ value }: Pick<SavedQuery, 'value'>): QueryOperation | undefined {
  if (!value) return {}
  try {
    return JSON.parse(value)?.operation
  } catch (failure) {
    console.error('Unable to read the saved query', failure)
  }
}

/** A new one belongs to whoever makes it. */
export function mayChangeQuery({ queryId, personId }: Pick<SavedQuery, 'queryId' | 'personId'>) {
  const isOwn = !queryId || (Boolean(personId) && personId === useUser().data?.personId)
  return isOwn || useSecurity().hasPermission(constants.Security.ActionPermissions.ALLOW_MODIFICATION_OF_VSNS_ENTRIES)
}
