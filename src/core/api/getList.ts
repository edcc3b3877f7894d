import type { ApiResponse, DataRecord, DataValue, QueryOperation } from '../types'
import { ApiHttpClient } from './ApiHttpClient'
import { type Operation, toQueryString } from './queryString'

/** Records that share the values of the fields by which a query groups them. */
export interface RecordGroup {
  /** The value of each grouped field. */
  key: DataRecord
  aggregates: DataRecord
  items: DataRecord[]
}

/** Asks for totals over all groups, too: "Sum(cost)" under a name. */
export interface TotalsQuery extends QueryOperation {
  globalAggregates: { operation: string; fieldName: string }[]
}

/** The answer to a `TotalsQuery`. */
export interface GroupsWithTotals {
  groups: RecordGroup[]
  aggregates: DataRecord[]
}

/** Groups bring all of their records, and totals over them. */
const hasGroups = (query?: Operation | null) => Boolean(query && 'groupBy' in query && query.groupBy?.length)

const read = (path: string, query?: Operation | null) =>
  ApiHttpClient.get(
    path + toQueryString(query, path.includes('?') ? '&' : '?'),
    hasGroups(query) ? { takesLong: true } : undefined,
  )

/** An answer that every caller may take for a list. The service says "no content" for an empty one. */
export function asList<Data = DataValue>(answer: ApiResponse): ApiResponse<Data> {
  if (answer.status === 204) answer.data = []
  if (!Array.isArray(answer.data)) throw new Error('The service did not answer with a list.')
  return answer
}

export const getList = async <Data = DataValue>(path: string, query?: Operation | null) =>
  asList<Data>(await read(path, query))

/** Reads groups with totals over all of them. The service says "no content" for none. */
export async function getGroups(path: string, query: TotalsQuery): Promise<ApiResponse<GroupsWithTotals>> {
  const answer = await read(path, query)
  if (answer.status === 204) answer.data = { groups: [], aggregates: [] }
  if (!Array.isArray(answer.data?.groups) || !Array.isArray(answer.data.aggregates)) {
    throw new Error('The service did not answer with groups and their totals.')
  }
  return answer
}
