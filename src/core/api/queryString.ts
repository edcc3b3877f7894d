import { textToBase64 } from '../browser/base64'
import type { DataRecord, QueryOperation } from '../types'

/** An operation with further parts for the address, which are written as they are. */
export interface ExtendedOperation {
  operation?: QueryOperation | null
  urlParameters?: DataRecord
}

export type Operation = QueryOperation | ExtendedOperation

const isExtended = (operation: Operation): operation is ExtendedOperation =>
  Object.hasOwn(operation, 'operation') || Object.hasOwn(operation, 'urlParameters')

/** Servers read a "+" in a query as a blank. */
export const operationPart = (operation: object) =>
  `operation=${textToBase64(JSON.stringify(operation)).replaceAll('+', '%2B')}`

/** The query text of a request for that operation; empty when there is nothing to say. */
export function toQueryString(operation?: Operation | null, prefix = '?') {
  const { operation: query, urlParameters = {} } = operation && isExtended(operation) ? operation : { operation }
  const parts = Object.entries(urlParameters).map(([name, value]) => `${name}=${value}`)
  if (query && Object.keys(query).length) parts.unshift(operationPart(query))
  return parts.length ? prefix + parts.join('&') : ''
}
