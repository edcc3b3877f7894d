/*
 * Reads and stores what a template says of the fields of its records: which are hidden, which
 * rules hold, what they start with and which rows their lists bring along. `readSettings` gathers
 * this into one object, and `storeSettings` takes the same shape back, changes the records in
 * place and answers with a fresh reading. Custom fields may be linked from a template above;
 * `ownLinks` copies those links before anything changes them, both when settings are stored and
 * when a custom field is added. Marks and rules are found by the key of a field, defaults by its
 * name.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { toUtc } from '../../conditions.ts'
import { listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { isCollection } from '../../definitions/dataTypes.ts'
import { is, kind, lowerFirst, referTo, text, yesNo } from '../../definitions/kind.ts'
import { answer, create, existing, requireRight, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import {
  customLinks,
  customValueName,
  defaultValue,
  type FieldKey,
  hiddenMark,
  templateRows,
  templateRules,
  textOf,
} from '../../templates.ts'

const withType = 'FieldType.DataType'

/** What the template says of one field. */
const settingsOf = (records: Records, templateId: unknown, key: FieldKey, name: string, linkedFrom = templateId) => ({
  isHidden: Boolean(hiddenMark(records, linkedFrom, key)),
  validationRules: templateRules(records, templateId, key).map((rule) =>
    records.present('ValidationRule', rule, 'RuleOperator'),
  ),
  defaultValue: defaultValue(records, templateId, name) ?? null,
})

const propertiesOf = (records: Records, { entityId }: Row) =>
  records
    .all('EntityProperty')
    .filter((property) => property.entityId === entityId)
    .map((property) => records.present('EntityProperty', property, withType))

/** The kind of record that a list in another one holds. */
const kindOfList = ({ kinds, kindNamed }: Records, { entityId, entityPropertyName }: Row) => {
  // Collections go by the property name with a small first letter, so 'PartLines' would be looked
  // up as 'partLines'. Without an owner or such a list the result is `undefined`.
  const owner = kinds.find((kind) => kind.entityId === entityId)
  const child = owner?.collections[lowerFirst(String(entityPropertyName))]
  return child ? kindNamed(child) : undefined
}

/**
 * Properties that hold lists are left out of `entitySpecifications`, as their defaults are whole
 * rows. They appear under `collectionDefaults`, whose metadata names the plain properties too.
 */
const readSettings = (records: Records, template: Row) => {
  const { templateId } = template
  const properties = propertiesOf(records, template)
  const lists = properties.filter(isCollection)
  // Each list with rows gets an object of its own, keyed by the list's name, and lists without
  // rows are left out. `storeSettings` walks through the same shape.
  const rows = lists.flatMap(({ entityPropertyName }) => {
    const list = lowerFirst(String(entityPropertyName))
    const brought = templateRows(records, templateId, list)
    return brought.length ? [{ [list]: brought }] : []
  })
  return {
    ...template,
    entitySpecifications: properties
      .filter((property) => !isCollection(property))
      .map((property) => {
        const key = { isCustomField: false, fieldId: property.entityPropertyId }
        return { ...property, ...settingsOf(records, templateId, key, String(property.entityPropertyName)) }
      }),
    customSpecifications: customLinks(records, template).map((link) => {
      const customField = records.present(
        'CustomField',
        records.find('CustomField', link.customFieldId) ?? {},
        withType,
      )
      // The hidden mark is read from the template that the link comes from, but rules and default
      // from this one: a template can have these for a field that it has only from above.
      const key = { isCustomField: true, fieldId: link.customFieldId }
      return {
        ...link,
        customField,
        fieldTypeId: customField.fieldTypeId,
        fieldType: customField.fieldType,
        ...settingsOf(records, templateId, key, customValueName(customField), link.templateId),
      }
    }),
    collectionDefaults: {
      metadata: properties.map((property) => ({
        ...property,
        templateApplicableProperties: isCollection(property)
          ? [{ entityId: kindOfList(records, property)?.entityId }]
          : [],
      })),
      data: rows,
    },
  }
}

/** Takes the custom fields over from the template above: with one of its own alone, the others would vanish. */
const ownLinks = (records: Records, template: Row) => {
  const { templateId } = template
  for (const link of customLinks(records, template)) {
    // A first link of its own means that the links were taken over before, so a second call adds
    // nothing.
    if (link.templateId === templateId) break
    const { customFieldId, entityId, ordinal } = link
    records.add('TemplateCustomField', { customFieldId, entityId, ordinal, templateId })
    // Marks are looked up by the template of the link. Without this copy, a field hidden above
    // would show up again as soon as the link is the template's own.
    if (hiddenMark(records, link.templateId, { isCustomField: true, fieldId: customFieldId }))
      records.add('HiddenField', { templateId, customFieldId })
  }
}

/**
 * Adds or removes a mark only if the wish differs from what is stored, so sending the same
 * settings twice leaves one mark.
 */
const setHidden = (records: Records, templateId: unknown, key: FieldKey, isHidden: unknown) => {
  const mark = hiddenMark(records, templateId, key)
  if (isHidden && !mark) {
    // A mark names its field in one of two columns, depending on the kind of field, whereas rules
    // store the key as it is.
    const field = key.isCustomField ? { customFieldId: key.fieldId } : { entityPropertyId: key.fieldId }
    records.add('HiddenField', { templateId, ...field })
  }
  if (!isHidden && mark) records.remove('HiddenField', mark.hiddenFieldId)
}

/** Rules that are not among the sent ones are gone. */
const setRules = (records: Records, templateId: unknown, key: FieldKey, sent: Row[]) => {
  const known = templateRules(records, templateId, key)
  const kept = new Set(sent.map(({ validationRuleId }) => validationRuleId))
  for (const { validationRuleId } of known) {
    if (!kept.has(validationRuleId)) records.remove('ValidationRule', validationRuleId)
  }
  for (const { validationRuleId, ruleOperatorId, enabled, ruleValue } of sent) {
    // A rule without a value keeps null and is stored nevertheless, so an unfinished one is there
    // when the settings are read again.
    const rule = { ruleOperatorId, enabled, ruleValue: ruleValue === null ? null : textOf(toUtc(ruleValue)) }
    // Matched among the rules known for this field alone. Any other id, such as the 0 of a new
    // rule, adds one.
    const stored = known.find((one) => one.validationRuleId === validationRuleId)
    if (stored) Object.assign(stored, rule)
    else records.add('ValidationRule', { ...rule, templateId, ...key })
  }
}

const setDefault = (records: Records, templateId: unknown, templateValueName: string, value: unknown) => {
  const stored = defaultValue(records, templateId, templateValueName)
  // Null, a missing value and empty text take the default away. The comparison is strict, so 0 and
  // false are kept as defaults.
  if (value === null || value === undefined || value === '') {
    if (stored) records.remove('TemplateValue', stored.templateValueId)
    return
  }
  const kept = textOf(toUtc(value))
  if (stored) stored.value = kept
  else records.add('TemplateValue', { templateId, templateValueName, value: kept })
}

const storeSettings = (call: Call) => {
  const { records } = call.fleet
  const sent = asRecord(call.body)
  const { templateName, allowEntityCreation } = sent
  // Takes only the name and the permission to create from what was sent. It comes first, so that a
  // refusal here leaves marks, rules and defaults as they were.
  const template = update('Template', call.place.id, { templateName, allowEntityCreation }, call)
  const { templateId } = template

  for (const specification of asRecords(sent.entitySpecifications)) {
    const { entityPropertyId, entityPropertyName, isHidden, validationRules, defaultValue } = specification
    const key = { isCustomField: false, fieldId: entityPropertyId }
    setHidden(records, templateId, key, isHidden)
    setRules(records, templateId, key, asRecords(validationRules))
    // A default arrives as an object with a `value`, or as null, which removes the stored one.
    setDefault(records, templateId, String(entityPropertyName), defaultValue ? asRecord(defaultValue).value : null)
  }

  const custom = asRecords(sent.customSpecifications)
  const shown = customLinks(records, template)
  // Links are taken over only if the order or the hiding of some field differs from what is shown
  // now. Otherwise merely saving would cut the template off from the links above. A sent field
  // with an ordinal but no link counts as a change.
  const isChanged = custom.some(({ customFieldId, isHidden, ordinal }) => {
    const link = shown.find((one) => one.customFieldId === customFieldId)
    const isNowHidden = hiddenMark(records, link?.templateId, { isCustomField: true, fieldId: customFieldId })
    return link?.ordinal !== ordinal || Boolean(isNowHidden) !== Boolean(isHidden)
  })
  if (isChanged) ownLinks(records, template)
  for (const { customFieldId, isHidden, ordinal, validationRules, defaultValue } of custom) {
    const key = { isCustomField: true, fieldId: customFieldId }
    if (isChanged) {
      // Looked up afresh, as `ownLinks` may just have made new links. Those in `shown` can belong
      // to the template above, and a new ordinal there would reorder that one as well.
      const link = customLinks(records, template).find((one) => one.customFieldId === customFieldId)
      if (link) link.ordinal = ordinal
      setHidden(records, templateId, key, isHidden)
    }
    setRules(records, templateId, key, asRecords(validationRules))
    // Named after the stored field, not after what was sent, so that `readSettings` finds the
    // default under the same name.
    const name = customValueName(existing('CustomField', customFieldId, call))
    setDefault(records, templateId, name, defaultValue ? asRecord(defaultValue).value : null)
  }

  // Rows are replaced as a whole: the old ones go, then the sent ones are added, so a row that is
  // not sent is gone. `filter` makes a new array, so removing does not disturb the loop.
  for (const { templateRowId } of records.all('TemplateRow').filter((row) => row.templateId === templateId)) {
    records.remove('TemplateRow', templateRowId)
  }
  for (const lists of asRecords(asRecord(sent.collectionDefaults).data)) {
    for (const [list, rows] of Object.entries(lists)) {
      for (const row of asRecords(rows)) {
        // Later records begin with everything else by themselves.
        const chosen = Object.entries(row).flatMap(([name, value]) => {
          // Keeps plain values only: { hours: 2, note: null, person: {…} } becomes { hours: 2 }.
          // Zero and false stay.
          return value === null || typeof value === 'object' ? [] : [[name, toUtc(value)]]
        })
        records.add('TemplateRow', { templateId, list, item: JSON.stringify(Object.fromEntries(chosen)) })
      }
    }
  }
  return readSettings(records, template)
}

/** What new records start with, hide and demand: by their templates. */
export const templateSettings: Feature = {
  kinds: [
    kind('Template', 'entities', 'templates', {
      entityId: 313,
      isNeverTemplated: true,
      shownBy: ['templateName'],
      references: { ...referTo('Entity'), parentTemplateId: 'Template' },
      fields: {
        templateName: text('Template Name', { required: true }),
        allowEntityCreation: yesNo('Allow Entity Creation', { initially: () => true }),
      },
    }),
    kind('TemplateCustomField', 'entities', 'templateCustomFields', {
      references: referTo('Template', 'CustomField', 'Entity'),
      fields: { ordinal: { title: 'Order', input: 'InputNumber', type: 'number', initially: () => 0 } },
    }),
    kind('TemplateValue', 'entities', 'templateValues', {
      references: referTo('Template'),
      fields: { templateValueName: text('Name', { required: true }), value: text('Value') },
    }),
    kind('TemplateRow', 'entities', 'templateRows', { references: referTo('Template') }),
    kind('ValidationRule', 'entities', 'validationRules', { references: referTo('Template', 'RuleOperator') }),
    kind('HiddenField', 'entities', 'hiddenFields', {
      references: referTo('Template', 'EntityProperty', 'CustomField'),
    }),
  ],
  cards: [
    listCard({
      name: 'entities-list',
      title: 'Fields and Templates',
      for: ['administrator'],
      section: 'admin',
      icon: 'settings',
      lists: 'Entity',
      details: 'entity-settings',
      rows: [['friendlyName']],
      orderBy: 'friendlyName',
      where: [is('customFieldsSupported', true)],
      canAdd: false,
    }),
    plainCard('entity-settings', 'Entity Settings', 'EntitySettings', {
      for: ['administrator'],
      view: () => ({ name: 'EntitySettings', title: 'Entity Settings', type: 'NONE', templateDepth: 3 }),
    }),
  ],
  actions: {
    'GET entities/templates/:id/settings': (call) =>
      readSettings(call.fleet.records, existing('Template', call.place.id, call)),
    'POST entities/templates/:id/settings': storeSettings,
    'POST entities/templatecustomfields/create': (call) => {
      const { records } = call.fleet
      const { templateId, customFieldId } = asRecord(call.body)
      const template = existing('Template', templateId, call)
      // The right is checked before `ownLinks`, which already changes the records, so a caller
      // without it leaves the template as it is.
      requireRight(records.kindNamed('TemplateCustomField'), 'create', {}, call)
      // Must come before `create`: with a link of its own in place, `ownLinks` could stop at once,
      // and the fields from above would be lost.
      ownLinks(records, template)
      if (customLinks(records, template).some((link) => link.customFieldId === customFieldId))
        throw new Refusal(400, 'The template has this custom field already.')
      return answer('TemplateCustomField', create('TemplateCustomField', call.body, call), call)
    },
  },
}
