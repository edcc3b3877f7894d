import { dataTypeOf, dataTypes, ruleOperatorMappings, ruleOperators } from '../../definitions/dataTypes.ts'
import { type Kind, ownFields, upperFirst } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'

const addEntity = ({ add }: Records, kind: Kind) => {
  const permission = (change: string) => `${kind.name}Objects-${change}`
  add('Entity', {
    entityId: kind.entityId,
    entityName: `Vantrel.${kind.name}`,
    friendlyName: kind.title,
    service: kind.area,
    resource: kind.resource.toLowerCase(),
    primaryKey: kind.key,
    displayValue: JSON.stringify(kind.shownBy),
    isTemplated: Object.keys(kind.templates).length > 0,
    customFieldsSupported: true,
    // What belongs to one person is no news for others.
    isNotificationAllowed: !kind.isOwn,
    createPermissionName: permission('Create'),
    readPermissionName: permission('Read'),
    updatePermissionName: permission('Update'),
    deletePermissionName: permission('Delete'),
  })
}

/** Kinds share the dispositions that have name and status in common. */
const addDispositions = ({ add, all }: Records, { entityId, dispositions }: Kind) => {
  for (const [dispositionName, name] of Object.entries(dispositions)) {
    const { statusId } = all('Status').find((status) => status.name === name) ?? add('Status', { name })
    const known = all('Disposition').find((one) => one.dispositionName === dispositionName && one.statusId === statusId)
    const { dispositionId } = known ?? add('Disposition', { dispositionName, statusId })
    add('EntityDispositionMapping', { entityId, dispositionId })
  }
}

const addFields = ({ add, all }: Records, kind: Kind) => {
  const fieldTypeId = (description: string) =>
    all('FieldType').find(({ fieldTypeName }) => fieldTypeName === description)?.fieldTypeId
  const { entityId } = kind
  for (const [name, field] of ownFields(kind)) {
    const type = { entityId, fieldTypeId: fieldTypeId(dataTypeOf(field).typeDescription) }
    add('EntityProperty', { entityPropertyName: upperFirst(name), ...type, isValidatable: true })
  }
  for (const name of Object.keys(kind.collections)) {
    const type = { entityId, fieldTypeId: fieldTypeId('Collection') }
    add('EntityProperty', { entityPropertyName: upperFirst(name), ...type, isValidatable: false })
  }
  for (const [customFieldName, description] of Object.entries(kind.customFields)) {
    const { customFieldId } = add('CustomField', { customFieldName, entityId, fieldTypeId: fieldTypeId(description) })
    kind.choices[customFieldName]?.forEach((value, index) =>
      add('AvailableCustomFieldValue', { customFieldId, value, ordinal: index + 1 }),
    )
  }
}

const addTemplates = (records: Records, { entityId, templates }: Kind) => {
  const { add, all } = records
  const property = (field: string) =>
    all('EntityProperty').find((one) => one.entityId === entityId && one.entityPropertyName === upperFirst(field))
  for (const [templateName, { under = '', closed = false, hides = [] }] of Object.entries(templates)) {
    const place = { entityId, parentTemplateId: templateId(records, under) }
    const added = add('Template', { templateName, ...place, allowEntityCreation: !closed })
    for (const field of hides) {
      add('HiddenField', { templateId: added.templateId, entityPropertyId: property(field)?.entityPropertyId })
    }
  }
}

/** The service's own records about its records, which follow from the kinds. */
export const fillReference = (records: Records) => {
  const { kinds, add } = records
  dataTypes.forEach((type) => add('DataType', type))
  dataTypes.forEach(({ dataTypeId, typeDescription }) =>
    add('FieldType', { dataTypeId, fieldTypeName: typeDescription }),
  )
  ruleOperators.forEach((operator) => add('RuleOperator', operator))
  ruleOperatorMappings.forEach((mapping) => add('DataTypeRuleOperatorMapping', mapping))

  for (const kind of kinds.filter(({ entityId }) => entityId)) {
    for (const fill of [addEntity, addDispositions, addFields, addTemplates]) fill(records, kind)
  }
}
