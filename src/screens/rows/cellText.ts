import { date, dateTime, gridFormatFilter } from '../../core/filters'
import type { SchemaProperty } from '../../core/schema'
import type { DataValue } from '../../core/types'

/** What a cell says, in the format of its field. */
export function cellText(value: DataValue, property?: SchemaProperty): DataValue {
  if (Array.isArray(value)) return value.map((one) => cellText(one, property)).join(', ')
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (property?.type === 'date') return property.format === 'd' ? date(value) : dateTime(value)
  // Years and counts come with a plain "n".
  return property?.format === 'n' ? value : gridFormatFilter(value, property)
}
