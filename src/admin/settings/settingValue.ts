import type { SchemaProperty } from '../../core/schema'
import type { DataValue } from '../../core/types'

/** The service keeps every setting as text. This is its value as the field's control takes it. */
export function fromText(text: string | null, { inputType }: SchemaProperty): DataValue {
  if (inputType === 'InputBoolean') return text?.toLowerCase() === 'true'
  const mayBeNumber = inputType === 'InputNumber' || inputType === 'InputDropDown'
  return mayBeNumber && text?.trim() && !Number.isNaN(Number(text)) ? Number(text) : text
}

/** Nothing chosen or typed is an empty text. */
export function toText(value: DataValue): string {
  if (typeof value === 'boolean') return value ? 'True' : 'False'
  return String(value ?? '')
}
