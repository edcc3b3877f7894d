/*
 * Looks up the template, checks the right to update it, and then writes one value to the records
 * of the named kind that carry its id. The number in the answer counts all these records, whether
 * or not the value was new to them.
 */
import { asRecord, type Call } from './call.ts'
import { keepCustomValue } from './customFields.ts'
import { existing, requireRight } from './editing.ts'
import { customValueName, fieldsFrom } from './templates.ts'

/** Writes a default value onto all records that were made from its template. */
export const applyTemplateValue = (name: string, call: Call) => {
  const { records } = call.fleet
  const { templateId, templateValueName, value } = asRecord(call.body)
  const template = existing('Template', templateId, call)
  requireRight(records.kindNamed('Template'), 'update', template, call)
  const kind = records.kindNamed(name)
  const made = records.all(name).filter((record) => record.templateId === template.templateId)

  // A custom field goes first: when one matches the name, the plain fields worked out below are
  // not used.
  const custom = records
    .all('CustomField')
    .find((field) => field.entityId === kind.entityId && customValueName(field) === templateValueName)
  const values = fieldsFrom(kind, templateValueName, value)
  for (const record of made) {
    if (custom) keepCustomValue(records, custom.customFieldId, record[kind.key], value)
    else Object.assign(record, values)
  }
  return `${made.length} ${made.length === 1 ? 'record was' : 'records were'} updated.`
}
