import type { DataRecord, DataValue } from '../../core/types'

/** What an answer leaves out is empty. */
export const isSame = (one: DataValue, other: DataValue) =>
  JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/**
 * What the person has changed since the record was like `before`. A newer reading of the record must not throw it away.
 * A chosen record goes with its id: controls also fill it in by themselves.
 */
export function typedChanges(item: DataRecord, before: DataRecord): DataRecord {
  const changes: DataRecord = {}
  for (const [name, value] of Object.entries(item)) {
    if (`${name}Id` in item || name === 'customFieldContent' || isSame(value, before[name])) continue
    changes[name] = value
    const chosen = name.replace(/Id$/, '')
    if (chosen !== name && chosen in item) changes[chosen] = item[chosen]
  }
  return changes
}
