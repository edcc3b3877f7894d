import { ApiService } from './api/ApiService'
import { allOf, equals } from './api/query'
import type { QueryOperation } from './types'

/** A query that people have saved for a kind of record. */
export interface SavedQuery {
  queryId: number
  name: string
  /** JSON text that holds the `operation`. */
  value: string
}

/** Takes the entity's name without "Vantrel.". */
export async function fetchSavedQueries(entityName: string) {
  const { data } = await ApiService.fetchItemList<SavedQuery[]>('entities', 'queries', {
    filter: allOf(equals('entity.entityName', `Vantrel.${entityName}`)),
  })
  return data
}

/** Nothing where the text is damaged. */
export function savedOperation({ value }: SavedQuery): QueryOperation | undefined {
  try {
    return JSON.parse(value).operation
  } catch (failure) {
    console.error('Unable to read the saved query', failure)
  }
}
