import { camelCase } from '../../core/text'
import type { QueryOperation } from '../../core/types'
import { convertObjectProperties, isRecord } from '../../core/values'

/** The query in a JSON text of the service, which may begin its names with capitals and leave lists out. */
export function readStoredQuery(text: string): QueryOperation {
  const query: QueryOperation = JSON.parse(text, (_, value) =>
    isRecord(value) ? convertObjectProperties(value, camelCase) : value,
  )
  return { ...query, groupBy: query.groupBy ?? [] }
}
