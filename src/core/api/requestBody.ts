import type { DataRecord } from '../types'
import { deepCopy } from '../values'

const isObject = (value: unknown) => typeof value === 'object' && value !== null

/** A copy for the service: a nested record whose id stands beside it goes out as null, and so the id decides. */
export function prepareItem(item: DataRecord): DataRecord {
  const copy = deepCopy(item)
  for (const [name, value] of Object.entries(copy)) {
    if (isObject(value) && copy[`${name}Id`]) copy[name] = null
  }
  delete copy.editMetadata
  return copy
}

/** Collections take their dates with a "Z", so they become text before the http client sees them. */
export const prepareCollection = (items: DataRecord[]): DataRecord[] =>
  JSON.parse(JSON.stringify(items)).map(prepareItem)
