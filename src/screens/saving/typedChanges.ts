import { codeFields } from '../../core/maintenanceCodes'
import type { DataRecord, DataValue } from '../../core/types'
import { isRecord } from '../../core/values'

/** A chosen record goes with its id: controls also fill it in by themselves. */
function withoutChosen(this: DataRecord, name: string, value: DataValue) {
  return (value === null || isRecord(value)) && `${name}Id` in this ? undefined : value
}
const textOf = (value: DataValue) =>
  JSON.stringify(value === '' ? null : (value ?? null), typeof value === 'object' ? withoutChosen : undefined)

/** What an answer leaves out is empty, and so is a text that was erased again. */
export const isSame = (one: DataValue, other: DataValue) => textOf(one) === textOf(other)

const holdsCode = (item: DataRecord) => codeFields.every((level) => level in item)

/** Levels of two codes make none: whoever changes one of them means the whole code. */
const isOfChangedCode = (name: string, item: DataRecord, before: DataRecord) =>
  codeFields.includes(name) && holdsCode(item) && codeFields.some((level) => !isSame(item[level], before[level]))

/**
 * What the person has changed since the record was like `before`. A newer reading of the record must not throw it away:
 * what holds fields of its own, as a list of checks by name, has those of the `newer` one that the person hasn't changed.
 */
export function typedChanges(item: DataRecord, before: DataRecord, newer: DataRecord = before): DataRecord {
  const changes: DataRecord = {}
  for (const [name, value] of Object.entries(item)) {
    if (`${name}Id` in item || name === 'customFieldContent') continue
    if (isSame(value, before[name]) && !isOfChangedCode(name, item, before)) continue
    const isNested = [value, before[name], newer[name]].every(isRecord)
    changes[name] = isNested ? { ...newer[name], ...typedChanges(value, before[name], newer[name]) } : value
    const chosen = name.replace(/Id$/, '')
    if (chosen !== name && chosen in item) changes[chosen] = item[chosen]
  }
  return changes
}

/**
 * The changed fields, each with its value. A field inside another goes by both names, as "checks.brakes", and a maintenance
 * code by its last level, whose field chooses it.
 */
export function changedFields(item: DataRecord, before: DataRecord): Map<string, DataValue> {
  const fields = Object.entries(typedChanges(item, before)).flatMap(([name, value]): [string, DataValue][] => {
    if (`${name}Id` in item) return []
    if (codeFields.includes(name) && holdsCode(item))
      return name === codeFields.at(-1) ? [[name, codeFields.map((level) => item[level])]] : []
    if (!isRecord(value) || !isRecord(before[name])) return [[name, value]]
    return [...changedFields(value, before[name])].map(([inner, one]) => [`${name}.${inner}`, one])
  })
  return new Map(fields)
}
