import { codeFields } from '../../core/maintenanceCodes'
import type { DataRecord, DataValue } from '../../core/types'

/** One control chooses the maintenance code of a record, which keeps each of its three levels in a field of its own. */
const editsCode = (inputType?: string) => inputType === 'InputNineDigitOptional'

/** The fields of the record that the control of a field edits. */
export const editedFields = (field: string, inputType?: string) => (editsCode(inputType) ? codeFields : [field])

/** What the control of a field edits. */
export function readField(record: DataRecord, field: string, inputType?: string): DataValue {
  return editsCode(inputType) ? codeFields.map((name) => record[name] || null) : record[field]
}

export function writeField(record: DataRecord, field: string, inputType: string | undefined, value: DataValue) {
  if (editsCode(inputType)) codeFields.forEach((name, index) => (record[name] = value[index] ?? null))
  else record[field] = value
}
