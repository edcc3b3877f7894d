import type { DataRecord, DataValue } from './types'

/** A record with named members: no list, no date, not null. */
export function isRecord(value: unknown): value is DataRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date)
}

const isNested = (value: unknown) => isRecord(value) || Array.isArray(value)

/** A deep copy. Dates are shared; functions and absent members are left out. */
export function deepCopy<Value>(value: Value): Value
export function deepCopy(value: DataValue): DataValue {
  if (Array.isArray(value)) return value.map((element) => deepCopy(element))
  if (!isRecord(value)) return value

  const copy: DataRecord = {}
  for (const name of Object.keys(value)) {
    try {
      const member = value[name]
      if (member !== undefined && typeof member !== 'function') copy[name] = deepCopy(member)
    } catch (error) {
      console.error(`Problem with ${name}:`, error)
      throw error
    }
  }
  return copy
}

export function isEmpty(value: unknown) {
  if (typeof value !== 'object') throw new TypeError(`Cannot perform on type ${typeof value}`)
  return Object.keys(value ?? {}).length === 0
}

/** Removes every member, in place. */
export function empty(record: DataRecord) {
  for (const name of Object.keys(record)) delete record[name]
}

/** Removes the member of that name at every depth, in place. */
export function destroyFieldFrom(value: DataValue, field: string) {
  if (!isNested(value)) return
  if (!Array.isArray(value)) delete value[field]
  for (const member of Object.values(value)) destroyFieldFrom(member, field)
}

/** A copy with the plain values and dates only. */
export function removeNestedObjects(record: DataRecord): DataRecord {
  return Object.fromEntries(Object.entries(deepCopy(record)).filter(([, value]) => !isNested(value)))
}

export function convertObjectProperties(record: DataRecord, rename: (name: string) => string): DataRecord {
  try {
    return Object.fromEntries(Object.entries(record).map(([name, value]) => [rename(name), value]))
  } catch (error) {
    console.error(error)
    return record
  }
}

/**
 * The plain value at a dotted path; a path to a record or list with members finds nothing. Names that hold dots
 * themselves, as in flattened rows, are found too.
 */
export function getObjectProperty(item: DataValue, path: string): DataValue {
  for (const [name, value] of Object.entries<DataValue>(item ?? {})) {
    const isBranch = isNested(value) && !isEmpty(value)
    if (name === path && !isBranch) return value
    if (isBranch && path.startsWith(`${name}.`)) {
      const found = getObjectProperty(value, path.slice(name.length + 1))
      if (found !== undefined) return found
    }
  }
}

/**
 * The plain value of a field in a row of a list. Definitions may join the names on its path with "_"; the names of custom
 * fields hold a "_" themselves.
 */
export function rowValue(row: DataRecord, field: string): DataValue {
  const names = Object.hasOwn(row, field) ? [field] : field.split(field.includes('.') ? '.' : '_')
  const value = names.reduce<DataValue>((found, name) => found?.[name], row)
  return isRecord(value) || (Array.isArray(value) && value.some(isNested)) ? undefined : value
}

/** Fills "{asset.name}" from the record. Null when a path leads nowhere, a brace stays open, or a value names itself. */
export function getInterpolationValue(template: string, item: DataRecord) {
  try {
    return fillPlaceholders(template, item, [])
  } catch {
    return null
  }
}

function fillPlaceholders(text: string, item: DataRecord, within: string[]): string {
  const start = text.lastIndexOf('{')
  if (start < 0) return text

  const end = text.indexOf('}', start)
  const path = text.slice(start + 1, end)
  if (end < 0 || within.includes(path)) throw new Error(`Cannot fill "${text}"`)

  const value = path.split('.').reduce<DataValue>((found, name) => found[name], item)
  const filled = fillPlaceholders(String(value ?? ''), item, [...within, path])
  return fillPlaceholders(text.slice(0, start) + filled + text.slice(end + 1), item, within)
}

export function stringToType(text: string, type = 'string') {
  switch (type.toLowerCase()) {
    case 'number':
      return Number(text)
    case 'boolean':
      return String(text).toLowerCase() === 'true'
    default:
      return text
  }
}

/** One flat record per row: `asset.site.name` becomes `asset_site_name`. Rows inside lists are flattened afresh. */
export function flattenArrayItems(list: DataRecord[], separator = '_'): DataRecord[] {
  return list.map((item) => flatten(item, separator))
}

function flatten(value: DataRecord, separator: string, prefix = '', flat: DataRecord = {}): DataRecord {
  for (const name of Object.keys(value)) {
    const member = value[name]
    if (isRecord(member)) flatten(member, separator, prefix + name + separator, flat)
    else flat[prefix + name] = Array.isArray(member) ? flattenElements(member, separator) : member
  }
  return flat
}

function flattenElements(list: DataValue[], separator: string): DataValue[] {
  return list.map((element) => (isRecord(element) ? flatten(element, separator) : element))
}

export const sum = (list?: number[] | null) => (list ?? []).reduce((total, value) => total + value, 0)

/** Without what binary fractions leave behind: 0.07 * 100 is 7.000000000000001. */
export const exact = (number: number) => Number(number.toPrecision(15))
