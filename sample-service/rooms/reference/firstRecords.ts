/*
 * Turns the definitions of kinds into stored records: entities, dispositions, field types,
 * properties, custom fields and templates. fillReference first adds the data types and rule
 * operators, then takes the kinds that have an entityId one at a time through five steps. The
 * steps build on each other through the stored records: addFields finds its types among the
 * FieldType records, and addTemplates uses the custom fields that addFields has just added.
 */
import type { Card } from '../../definitions/card.ts'
import { customTypes, dataTypeOf, dataTypes, ruleOperatorMappings, ruleOperators } from '../../definitions/dataTypes.ts'
import { type Kind, ownFields, upperFirst } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { isTemplated, propertyOf, templateId, textOf } from '../../templates.ts'

const addEntity = ({ add, find }: Records, kind: Kind, cards: Card[]) => {
  // Properties, templates and mappings are tied to their kind by entityId alone, so two kinds with
  // the same one would mix theirs. The error names both and stops the filling.
  const other = find('Entity', kind.entityId)
  if (other) throw new Error(`${kind.name} has the entityId of ${other.entityName}: ${kind.entityId}.`)
  // For Person and Create this gives "PersonObjects-Create". Cards name permissions in the same
  // form, such as "UserObjects-Update", so the pattern must stay the same in both places.
  const permission = (change: string) => `${kind.name}Objects-${change}`
  add('Entity', {
    entityId: kind.entityId,
    entityName: `Vantrel.${kind.name}`,
    friendlyName: kind.title,
    service: kind.area,
    resource: kind.resource.toLowerCase(),
    primaryKey: kind.key,
    displayValue: JSON.stringify(kind.shownBy),
    isTemplated: isTemplated(kind),
    // Without a form, nobody would meet a custom field.
    customFieldsSupported: cards.some(({ shows }) => shows === kind.name),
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
  // The key is the disposition's name, the value that of its status. The first kind with Active
  // and Inactive adds them; a later kind with the same pairs finds them and adds only its
  // mappings.
  for (const [dispositionName, name] of Object.entries(dispositions)) {
    const { statusId } = all('Status').find((status) => status.name === name) ?? add('Status', { name })
    // Both parts have to match: the same name under another status becomes a disposition of its
    // own.
    const known = all('Disposition').find((one) => one.dispositionName === dispositionName && one.statusId === statusId)
    const { dispositionId } = known ?? add('Disposition', { dispositionName, statusId })
    add('EntityDispositionMapping', { entityId, dispositionId })
  }
}

const addFields = ({ add, all }: Records, kind: Kind) => {
  // Looks types up by name, which works because fillReference names each FieldType after the
  // description of its data type. An unknown name gives undefined.
  const fieldTypeId = (description: string) =>
    all('FieldType').find(({ fieldTypeName }) => fieldTypeName === description)?.fieldTypeId
  const { entityId } = kind
  for (const [name, field] of ownFields(kind)) {
    const type = { entityId, fieldTypeId: fieldTypeId(dataTypeOf(field).typeDescription) }
    // Names are stored with a capital, so siteId becomes SiteId. addTemplates writes the names of
    // preset values in the same way.
    add('EntityProperty', { entityPropertyName: upperFirst(name), ...type, isValidatable: true })
  }
  // Collections have no field definition to take a type from, so they all get the type Collection,
  // and they are marked as not validatable.
  for (const name of Object.keys(kind.collections)) {
    const type = { entityId, fieldTypeId: fieldTypeId('Collection') }
    add('EntityProperty', { entityPropertyName: upperFirst(name), ...type, isValidatable: false })
  }
  for (const [customFieldName, description] of Object.entries(kind.customFields)) {
    const { customFieldId } = add('CustomField', { customFieldName, entityId, fieldTypeId: fieldTypeId(description) })
    // Fields without choices are skipped. Ordinals count from 1, and choices that are added later
    // carry on after the highest.
    kind.choices[customFieldName]?.forEach((value, index) =>
      add('AvailableCustomFieldValue', { customFieldId, value, ordinal: index + 1 }),
    )
  }
}

/** At the steps of a checklist there is no room for choices and barcodes. */
const plainTypes = ['Plain Text', 'Date and/or Time', 'Numeric', 'Boolean', 'Cost or Rate']

const addFieldTypes = ({ add, all }: Records, { name, entityId }: Kind) => {
  for (const { dataTypeId, typeDescription } of customTypes) {
    if (name === 'TaskInteractiveListStep' && !plainTypes.includes(typeDescription)) continue
    // customTypes lists data types, but the mapping needs a field type, so the way leads through
    // the dataTypeId they share.
    const fieldTypeId = all('FieldType').find((type) => type.dataTypeId === dataTypeId)?.fieldTypeId
    add('EntityFieldType', { entityId, fieldTypeId })
  }
}

const addTemplates = (records: Records, kind: Kind) => {
  const { add, all } = records
  const { entityId } = kind
  // The parent is looked up while this loop runs, so a template must stand before those under it,
  // as Person does before New Driver.
  for (const [templateName, template] of Object.entries(kind.templates)) {
    // An empty template such as Person's hides and presets nothing, and records can be created
    // from it, because closed is false by default.
    const { under = '', closed = false, hides = [], presets = {}, brings = {} } = template
    const place = { entityId, parentTemplateId: templateId(records, under) }
    const added = add('Template', { templateName, ...place, allowEntityCreation: !closed })
    const of = { templateId: added.templateId }
    for (const field of hides) {
      add('HiddenField', { ...of, entityPropertyId: propertyOf(records, kind, field)?.entityPropertyId })
    }
    for (const [field, value] of Object.entries(presets)) {
      add('TemplateValue', { ...of, templateValueName: upperFirst(field), value: textOf(value) })
    }
    for (const [list, rows] of Object.entries(brings)) {
      // Rows of different lists have different fields, so each is stored as JSON in one item.
      for (const row of rows) add('TemplateRow', { ...of, list, item: JSON.stringify(row) })
    }
    // A template under another one has the custom fields of that one.
    if (under) continue
    // These are the fields that the kind itself defines, numbered from 1 in the order they were
    // added.
    const fields = all('CustomField').filter((field) => field.entityId === entityId)
    fields.forEach(({ customFieldId }, index) =>
      add('TemplateCustomField', { ...of, entityId, customFieldId, ordinal: index + 1 }),
    )
  }
}

/** The service's own records about its records, which follow from the kinds. */
export const fillReference = (records: Records, cards: Card[]) => {
  const { kinds, add } = records
  dataTypes.forEach((type) => add('DataType', type))
  // Each data type gets one field type with the same description as its name. Without these, the
  // type lookups for the kinds below would find nothing.
  dataTypes.forEach(({ dataTypeId, typeDescription }) =>
    add('FieldType', { dataTypeId, fieldTypeName: typeDescription }),
  )
  ruleOperators.forEach((operator) => add('RuleOperator', operator))
  ruleOperatorMappings.forEach((mapping) => add('DataTypeRuleOperatorMapping', mapping))

  // Kinds without an entityId, such as LaborActivity, are left out and so have no Entity,
  // properties or templates.
  for (const kind of kinds.filter(({ entityId }) => entityId)) {
    // The order of the five counts: each kind goes through all of them before the next begins, and
    // templates come last because they refer to its fields. Only addEntity uses the cards, to see
    // whether the kind has a form.
    for (const fill of [addEntity, addDispositions, addFieldTypes, addFields, addTemplates]) fill(records, kind, cards)
  }
}
