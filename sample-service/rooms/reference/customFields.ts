/*
 * Handles the custom fields of entities and the choices they offer. Names are checked before a
 * field is created or updated, so a refusal stores nothing. Records hold values under the field's
 * name, so a change here doesn't end with the field itself: an update is followed by
 * renameCustomField, and a deletion by removeCustomField or, for a choice, forgetChoice.
 */
import { asRecord, type Call } from '../../call.ts'
import { forgetChoice, removeCustomField, renameCustomField } from '../../customFields.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, number, referTo, text } from '../../definitions/kind.ts'
import { answer, create, existing, remove, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'

/**
 * Case must not count: properties are stored with a capital, as SiteId, while records use siteId.
 * A custom field named siteId would otherwise slip past the check.
 */
const isSameName = (one: unknown, other: unknown) => String(one).toLowerCase() === String(other).toLowerCase()

/** Records hold custom fields by their names, beside their own fields. Those of steps are never looked for there. */
const requireOwnName = ({ entityId, stepId, customFieldName, customFieldId }: Record<string, unknown>, call: Call) => {
  const { all } = call.fleet.records
  // A name is taken by a property or by another custom field of the same entity; other entities
  // may use it freely. The field's own id is left out, so that saving it under its present name is
  // no clash.
  const isTaken =
    all('EntityProperty').some(
      (own) => own.entityId === entityId && isSameName(own.entityPropertyName, customFieldName),
    ) ||
    all('CustomField').some(
      (other) =>
        other.entityId === entityId &&
        other.customFieldId !== customFieldId &&
        isSameName(other.customFieldName, customFieldName),
    )
  if (isTaken && !stepId) throw new Refusal(400, { customFieldName: ['There is a field of this name already.'] })
}

/** The fields that a fleet adds to its records. */
export const customFields: Feature = {
  kinds: [
    kind('CustomField', 'entities', 'customFields', {
      entityId: 311,
      shownBy: ['customFieldName'],
      references: referTo('Entity', 'Step'),
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: {
        customFieldName: text('Name', { required: true, column: true }),
        fieldTypeId: lookUp('Type', 'FieldType', { required: true, column: true }),
      },
      columns: { 'fieldType.dataType.typeDescription': text('Type') },
    }),
    kind('EntityFieldType', 'entities', 'entityFieldTypes', { references: referTo('Entity', 'FieldType') }),
    kind('AvailableCustomFieldValue', 'entities', 'availableCustomFieldValues', {
      references: referTo('CustomField'),
      fields: { value: text('Value', { required: true }), ordinal: number('Order') },
    }),
  ],
  actions: {
    'POST entities/customfields/create': (call) => {
      requireOwnName(asRecord(call.body), call)
      return answer('CustomField', create('CustomField', call.body, call), call)
    },
    'PUT entities/customfields/:id/update': (call) => {
      // A copy, because renameCustomField needs the old name after the update, even if that
      // changes the stored record in place.
      const before = { ...existing('CustomField', call.place.id, call) }
      // The sent fields are laid over the stored ones, so a body without a name is checked with
      // the present one. The id is set last, from the stored field: with a different one, the
      // field would be found as its own rival.
      requireOwnName({ ...before, ...asRecord(call.body), customFieldId: before.customFieldId }, call)
      const field = update('CustomField', call.place.id, call.body, call)
      renameCustomField(call.fleet.records, before, field.customFieldName)
      return answer('CustomField', field, call)
    },
    'DELETE entities/customfields/:id/delete': (call) => {
      // Fetched before it is removed, since removeCustomField still needs it to clear up the
      // records.
      const field = existing('CustomField', call.place.id, call)
      remove('CustomField', call.place.id, call)
      removeCustomField(call.fleet.records, field)
      return {}
    },
    'DELETE entities/availablecustomfieldvalues/:id/delete': (call) => {
      // Here too the choice is read first, because forgetChoice works from it once it is gone.
      const choice = existing('AvailableCustomFieldValue', call.place.id, call)
      remove('AvailableCustomFieldValue', call.place.id, call)
      forgetChoice(call.fleet.records, choice)
      return {}
    },
    // Choices keep the order in which they come.
    'POST entities/availablecustomfieldvalues/create': (call) => {
      const sent = asRecord(call.body)
      const others = call.fleet.records
        .all('AvailableCustomFieldValue')
        .filter((value) => value.customFieldId === sent.customFieldId)
      // The 0 makes the first choice of a field number 1. With 1, 2 and 5 in use the next is 6:
      // gaps left by deleted choices aren't filled, so a new one stands last.
      const ordinal = Math.max(0, ...others.map((value) => Number(value.ordinal))) + 1
      // The ordinal comes after the spread and so replaces one that was sent.
      return answer('AvailableCustomFieldValue', create('AvailableCustomFieldValue', { ...sent, ordinal }, call), call)
    },
  },
}
