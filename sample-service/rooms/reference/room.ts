import { asRecord, asRecords, type Call } from '../../call.ts'
import { forgetCustomValue, keepCustomValue, placeOf } from '../../customFields.ts'
import type { Feature } from '../../definitions/feature.ts'
import { everyone, kind, lookUp, notes, referTo, text } from '../../definitions/kind.ts'
import { detailsName } from '../../definitions/related.ts'
import { existing, requireRightToFillIn } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { fillReference } from './firstRecords.ts'

const requireRightToValue = (call: Call, { customFieldId, referencedEntityId }: Row) => {
  const place = placeOf(call.fleet.records, customFieldId, referencedEntityId)
  if (place) requireRightToFillIn(place.kind, place.record, call)
}

/** Stores the value of a custom field, and shows it in its record. */
const keepValue = (call: Call, { customFieldId, referencedEntityId, value }: Row) => {
  const { records } = call.fleet
  requireRightToValue(call, { customFieldId, referencedEntityId })
  const kept = keepCustomValue(records, customFieldId, referencedEntityId, value)
  if (!kept) throw new Refusal(400, 'There is no such record or custom field.')
  return records.present('EntityCustomFieldValue', kept, 'CustomField.FieldType.DataType')
}
const storedValue = (call: Call) => existing('EntityCustomFieldValue', call.place.id, call)

/** What the service keeps about its own records. */
export const reference: Feature = {
  kinds: [
    kind('Entity', 'entities', 'entities', { shownBy: ['friendlyName'] }),
    kind('EntityProperty', 'entities', 'entityProperties', { references: referTo('Entity', 'FieldType') }),
    kind('DataType', 'entities', 'dataTypes'),
    kind('FieldType', 'entities', 'fieldTypes', { shownBy: ['fieldTypeName'], references: referTo('DataType') }),
    kind('RuleOperator', 'entities', 'ruleOperators'),
    kind('DataTypeRuleOperatorMapping', 'entities', 'dataTypeRuleOperatorMappings', {
      references: referTo('DataType', 'RuleOperator'),
    }),
    kind('Status', 'entities', 'statuses'),
    kind('Disposition', 'entities', 'dispositions', {
      shownBy: ['dispositionName', 'status.name'],
      references: referTo('Status'),
    }),
    kind('EntityDispositionMapping', 'entities', 'entityDispositionMappings', {
      references: referTo('Entity', 'Disposition'),
    }),
    kind('Template', 'entities', 'templates', { references: { ...referTo('Entity'), parentTemplateId: 'Template' } }),
    kind('CustomField', 'entities', 'customFields', {
      entityId: 311,
      // People add them to the steps of checklists.
      schema: 'step-custom-field',
      shownBy: ['customFieldName'],
      references: referTo('Entity', 'Step'),
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        customFieldName: text('Name', { required: true }),
        fieldTypeId: lookUp('Type', 'FieldType', { required: true }),
      },
    }),
    kind('AvailableCustomFieldValue', 'entities', 'availableCustomFieldValues', {
      references: referTo('CustomField'),
    }),
    kind('HiddenField', 'entities', 'hiddenFields', {
      references: referTo('Template', 'EntityProperty', 'CustomField'),
    }),
    kind('EntityCustomFieldValue', 'entities', 'entityCustomFieldValues', {
      references: referTo('CustomField'),
      may: { create: everyone, update: everyone, delete: everyone },
      fields: { value: notes('Value') },
    }),
  ],
  actions: {
    // A message about a record leads to its details: it is no use to those who can't open them.
    'GET entities/entities': (call) => {
      const entities = call.fleet.records.all('Entity').map((entity) => ({
        ...entity,
        isNotificationAllowed:
          entity.isNotificationAllowed && call.account.rights.has(detailsName(String(entity.friendlyName))),
      }))
      return list('Entity', call, entities)
    },
    'GET entities/entities/gettemplatemetadata/:id': ({ fleet: { records }, place }) => ({
      templateApplicableProperties: records
        .all('EntityProperty')
        .filter(({ entityId }) => String(entityId) === place.id)
        .map((property) => records.present('EntityProperty', property, 'FieldType.DataType')),
    }),
    'POST entities/entitycustomfieldvalues/updatelist': (call) =>
      asRecords(call.body).map((sent) => keepValue(call, sent)),
    'POST entities/entitycustomfieldvalues/create': (call) => keepValue(call, asRecord(call.body)),
    'PUT entities/entitycustomfieldvalues/:id/update': (call) =>
      keepValue(call, { ...storedValue(call), value: asRecord(call.body).value }),
    'DELETE entities/entitycustomfieldvalues/:id/delete': (call) => {
      const stored = storedValue(call)
      requireRightToValue(call, stored)
      forgetCustomValue(call.fleet.records, stored)
      return {}
    },
  },
  fill: fillReference,
}
