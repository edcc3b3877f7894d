/*
 * Describes the kinds of records as records themselves: data types and rule operators first, then
 * an entity for each kind with its dispositions, templates and properties. The order counts,
 * because properties look up the field types stored at the start. Statuses and dispositions are
 * shared between kinds and are added when the first kind needs them.
 */
import { dataTypeOf, dataTypes, ruleOperatorMappings, ruleOperators } from '../definitions/dataTypes.ts'
import { upperFirst } from '../definitions/kind.ts'
import type { Records } from '../records.ts'

/**
 * The first template of that name wins, whatever its entity, and null stands for a name that no
 * template has.
 */
export const templateId = ({ all }: Records, name: string) =>
  all('Template').find(({ templateName }) => templateName === name)?.templateId ?? null

/** The service's own records about its records, which follow from the kinds. */
export const fillReference = ({ kinds, add, all }: Records) => {
  dataTypes.forEach((type) => add('DataType', type))
  dataTypes.forEach(({ dataTypeId, typeDescription }) =>
    add('FieldType', { dataTypeId, fieldTypeName: typeDescription }),
  )
  ruleOperators.forEach((operator) => add('RuleOperator', operator))
  ruleOperatorMappings.forEach((mapping) => add('DataTypeRuleOperatorMapping', mapping))

  const statusId = (name: string) =>
    (all('Status').find((status) => status.name === name) ?? add('Status', { name })).statusId
  // Name and status together identify a disposition. Two kinds with the same pair share one row,
  // while the same name under another status gets a row of its own.
  const dispositionId = (dispositionName: string, status: string) => {
    const known = { dispositionName, statusId: statusId(status) }
    const same = all('Disposition').find(
      (one) => one.dispositionName === known.dispositionName && one.statusId === known.statusId,
    )
    return (same ?? add('Disposition', known)).dispositionId
  }

  for (const { entityId, name, title, area, resource, key, shownBy, templates, dispositions, fields } of kinds) {
    // A kind without an entity id gets no entity, and so no dispositions, templates or properties
    // here either.
    if (!entityId) continue
    // For the kind Asset and the change Create this gives 'AssetObjects-Create'.
    const permission = (change: string) => `${name}Objects-${change}`
    add('Entity', {
      entityId,
      entityName: `Vantrel.${name}`,
      friendlyName: title,
      service: area,
      resource: resource.toLowerCase(),
      primaryKey: key,
      displayValue: JSON.stringify(shownBy),
      isTemplated: templates.length > 0,
      customFieldsSupported: true,
      isNotificationAllowed: true,
      createPermissionName: permission('Create'),
      readPermissionName: permission('Read'),
      updatePermissionName: permission('Update'),
      deletePermissionName: permission('Delete'),
    })
    for (const [disposition, status] of Object.entries(dispositions)) {
      add('EntityDispositionMapping', { entityId, dispositionId: dispositionId(disposition, status) })
    }
    for (const templateName of templates) {
      add('Template', { entityId, templateName, parentTemplateId: null, allowEntityCreation: true })
    }
    for (const [field, described] of Object.entries(fields)) {
      // There is one field type for each data type, so the data type of the field is enough to
      // find it.
      const type = all('FieldType').find((one) => one.dataTypeId === dataTypeOf(described).dataTypeId)
      const fieldTypeId = type?.fieldTypeId
      add('EntityProperty', { entityPropertyName: upperFirst(field), entityId, fieldTypeId, isValidatable: true })
    }
  }
}
