/*
 * Serves the records that describe other records, and stores the values of custom fields.
 * Creating, updating and sending a list of values all lead to keepValue, which checks the right to
 * fill in the record, then the value, and only then stores it. Deleting makes the same check of
 * rights before it forgets the value. The records themselves are filled in by fillReference.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { forgetCustomValue, keepCustomValue, placeOf, requireCustomValue } from '../../customFields.ts'
import { type Feature, join } from '../../definitions/feature.ts'
import { everyone, kind, notes, referTo, text } from '../../definitions/kind.ts'
import { detailsName } from '../../definitions/related.ts'
import { existing, requireRightToFillIn } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { customFields } from './customFields.ts'
import { fillReference } from './firstRecords.ts'
import { templateSettings } from './templateSettings.ts'

/**
 * The kind lets everyone create, update and delete values, so the real limit is set here: it
 * depends on the record that the value belongs to. Each action that changes a value has to pass
 * through this.
 */
const requireRightToValue = (call: Call, { customFieldId, referencedEntityId }: Row) => {
  const place = placeOf(call.fleet.records, customFieldId, referencedEntityId)
  // When no place is found there is no record to check rights against. keepValue goes on and
  // refuses the request if nothing could be kept.
  if (place) requireRightToFillIn(place.kind, place.record, call)
}

/** Stores the value of a custom field, and shows it in its record. */
const keepValue = (call: Call, sent: Row) => {
  const { records } = call.fleet
  // Rights come before the value, so someone who may not fill in the record isn't told what is
  // wrong with the value. Both come before keepCustomValue, which does the storing.
  requireRightToValue(call, sent)
  requireCustomValue(records, sent, call.clock)
  const kept = keepCustomValue(records, sent.customFieldId, sent.referencedEntityId, sent.value)
  if (!kept) throw new Refusal(400, 'There is no such record or custom field.')
  // The value goes out with its field, field type and data type.
  return records.present('EntityCustomFieldValue', kept, 'CustomField.FieldType.DataType')
}
/**
 * An update takes only the value from the body and lays it over this row. Field and record stay as
 * stored, so a value can't be moved to another record that way.
 */
const storedValue = (call: Call) => existing('EntityCustomFieldValue', call.place.id, call)

const entities: Feature = {
  kinds: [
    kind('Entity', 'entities', 'entities', {
      entityId: 312,
      isNeverTemplated: true,
      shownBy: ['friendlyName'],
      columns: { friendlyName: text('Name') },
    }),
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
    kind('EntityCustomFieldValue', 'entities', 'entityCustomFieldValues', {
      references: referTo('CustomField'),
      may: { create: everyone, update: everyone, delete: everyone },
      fields: { value: notes('Value') },
    }),
  ],
  actions: {
    // A message about a record leads to its details: it is no use to those who can't open them.
    'GET entities/entities': (call) => {
      // The entities are copied because the flag depends on who asks: it stays on only if the
      // account also has the right to the details card of that kind. The stored records keep the
      // general setting for everyone else.
      const entities = call.fleet.records.all('Entity').map((entity) => ({
        ...entity,
        isNotificationAllowed:
          entity.isNotificationAllowed && call.account.rights.has(detailsName(String(entity.friendlyName))),
      }))
      // list gets the changed copies, so its answer is based on the flags of this account.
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
      // Read before it is forgotten, because the check of rights needs its field and record.
      const stored = storedValue(call)
      requireRightToValue(call, stored)
      forgetCustomValue(call.fleet.records, stored)
      return {}
    },
  },
  fill: fillReference,
}

/** What the service keeps about its own records. */
export const reference = join(customFields, templateSettings, entities)
