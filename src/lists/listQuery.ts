import { allOf, narrow, requiredEntries, resolveOperation } from '../core/api/query'
import type { Schema } from '../core/schema'
import type { CurrentUser, QueryFilter, QueryOperation } from '../core/types'

export interface QueriedList {
  readonly schema: Schema
  /** What the list is about. They hold under every filter, and nobody sees or saves them as a part of it. */
  readonly fixedConditions?: QueryFilter['filters']
}

/** What a list asks the service while that query is in effect. Which pages of it, the list itself decides. */
export function listQuery(list: QueriedList, query: QueryOperation, user: CurrentUser | null) {
  const resolve = (operation: QueryOperation) =>
    resolveOperation({ ...operation, page: undefined, amount: undefined }, null, null, user, list.schema)
  if (!list.fixedConditions?.length) return resolve(query)
  const fixed = resolve({ filter: allOf(...list.fixedConditions) })
  return narrow(resolve(query), requiredEntries(fixed.filter))
}

/** Tells filters apart. Without conditions, it is empty. */
export const conditions = ({ filter }: QueryOperation) => (filter?.filters.length ? JSON.stringify(filter) : '')
