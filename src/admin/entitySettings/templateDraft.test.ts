/*
 * Checks how the settings of a template become a draft for the form, and how the two are put
 * together again for sending. The tests share one description of settings, fields and schemata.
 * Each reads a draft of its own from it or from a copy, changes the draft at most, and looks at
 * what settingsToSend or fieldsToLink makes of it. What matters throughout is that a change
 * reaches its own setting and that everything else goes back as it came.
 */
import { expect, it } from 'vitest'
import type { Schema } from '../../core/schema'
import { deepCopy } from '../../core/values'
import { fieldsToLink, readDraft, settingsToSend, type TemplateDraft } from './templateDraft'
import { addedFields, ownFields } from './templateFields'
import type { CustomField, EntitySpecification, TemplateSettingsModel } from './templateSettingsService'

const typed = (typeDescription: string) => ({
  fieldTypeId: 1,
  dataTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName: '', typeDescription },
})
/**
 * Inside, "value" is the stored content and hides the function's own name.
 */
const value = (templateValueId: number, templateValueName: string, value: unknown) => ({
  templateValueId,
  templateValueName,
  templateId: 3,
  value,
})
/**
 * The default value takes the property's id as its own, which is why the changes below expect a
 * templateValueId of 4 for property 4. Without stored content there is no default value at all.
 */
const property = (entityPropertyId: number, entityPropertyName: string, stored?: unknown): EntitySpecification => ({
  entityPropertyId,
  entityPropertyName,
  entityId: 1,
  fieldType: typed('Plain Text'),
  isValidatable: true,
  isHidden: false,
  validationRules: [],
  defaultValue: stored === undefined ? null : value(entityPropertyId, entityPropertyName, stored),
})
const customField = (customFieldId: number, name: string, type: string): CustomField => ({
  customFieldId,
  customFieldName: `CustomField:${name}`,
  entityId: 1,
  fieldTypeId: 1,
  fieldType: typed(type),
})
const rule = {
  validationRuleId: 8,
  ruleOperatorId: 5,
  templateId: 3,
  enabled: true,
  isCustomField: false,
  fieldId: 1,
  ruleValue: '[1,2]',
}

/**
 * The levels above the component code, SystemCodeId and AssemblyCodeId, are in the settings but
 * have no field here.
 */
const schema: Schema = {
  name: 'asset',
  properties: {
    name: { title: 'Name', inputType: 'InputText', detailVisible: true },
    modelYear: { title: 'Year', inputType: 'InputNumber', type: 'integer', detailVisible: true },
    isLeased: { title: 'Leased', inputType: 'InputBoolean', type: 'boolean', detailVisible: true },
    componentCodeId: { title: 'Code', inputType: 'InputNineDigitOptional', detailVisible: true },
    dueTime: { title: 'Due', inputType: 'InputDateTime', detailVisible: true },
    photoDocumentId: { title: 'Photo', inputType: 'InputPhoto', detailVisible: true },
  },
}
const settings: TemplateSettingsModel = {
  templateId: 3,
  templateName: 'Truck',
  allowEntityCreation: true,
  entitySpecifications: [
    { ...property(1, 'Name', '5'), validationRules: [rule] },
    // The beginning of a name, and no number.
    { ...property(2, 'ModelYear', '12.7'), validationRules: [{ ...rule, ruleValue: '1.0' }] },
    property(3, 'IsLeased', 'false'),
    property(4, 'SystemCodeId', '12'),
    property(5, 'AssemblyCodeId', '5'),
    property(6, 'ComponentCodeId'),
    property(7, 'PhotoDocumentId'),
    // As "Apply to all" has stored it.
    property(9, 'DueTime', '"2027-03-04T10:30:00.000Z"'),
  ],
  customSpecifications: [
    {
      templateCustomFieldId: 20,
      customFieldId: 1,
      templateId: 3,
      ordinal: 4,
      // The field has had another name since.
      customField: { ...customField(1, 'Equipment', 'Multiple Selection List'), customFieldName: 'Gear' },
      isHidden: false,
      validationRules: [],
      defaultValue: value(30, 'CustomField:Gear', '[3,7]'),
    },
  ],
  collectionDefaults: {
    metadata: [{ ...property(8, 'PersonsAssets'), fieldType: typed('Collection') }],
    data: [{ personsAssets: [{ PersonId: '4' }] }, { oldList: [{ id: 1 }] }],
  },
}
/**
 * The template has only the first of these. It is found by its id, since the settings know it
 * under another name.
 */
const custom = [customField(1, 'Equipment', 'Multiple Selection List'), customField(2, 'Call Sign', 'Plain Text')]
const fields = [...ownFields(schema, settings), ...addedFields(custom)]
const driver: Schema = { name: 'driver-assignment', properties: { personId: { title: 'Driver', type: 'number' } } }
const description = { settings, fields, schemata: [driver] }

it('shows what is stored as text in the way that its control holds it', () => {
  const { fields: drafts, rows } = readDraft(description)
  // Properties 4 and 5 are missing because they are the upper levels of property 6, and the photo
  // gets no draft either.
  expect(Object.keys(drafts)).toEqual([
    'property1',
    'property2',
    'property3',
    'property6',
    'property9',
    'custom1',
    'custom2',
  ])
  expect(drafts.property1).toMatchObject({ value: '5', rules: [{ ruleValue: [1, 2] }] })
  // The text "12.7" belongs to an integer field and loses its fraction.
  expect(drafts.property2.value).toBe(12)
  expect(drafts.property3.value).toBe(false)
  // One control holds three levels: 12 from SystemCodeId, 5 from AssemblyCodeId, and null for the
  // component code, which has no default.
  expect(drafts.property6.value).toEqual([12, 5, null])
  // The stored text has quotation marks of its own, and must still become a date.
  expect(drafts.property9.value).toEqual(new Date('2027-03-04T10:30Z'))
  expect(drafts.custom1).toMatchObject({ isHidden: false, ordinal: 4, value: [3, 7] })
  // A field that the template doesn't have yet starts hidden and without a place in the order.
  expect(drafts.custom2).toMatchObject({ isHidden: true, ordinal: null, value: null })
  // The id "4" becomes a number under the schema's spelling of its name. The old list has no
  // metadata and makes no row.
  expect(rows).toMatchObject([{ schemaName: 'persons-asset', item: { personId: 4 } }])
})

/**
 * The names in the last part do two jobs: they hold what must be sent, and they exempt those
 * settings from the comparison with an unchanged draft. A change that touches several settings
 * must therefore name them all, as the code with its three levels does.
 */
const changes: [what: string, change: (draft: TemplateDraft) => void, sent: object][] = [
  ['a name', (draft) => (draft.templateName = 'Lorry'), { templateName: 'Lorry' }],
  ['whether records are made', (draft) => (draft.allowEntityCreation = false), { allowEntityCreation: false }],
  ['a hidden field', ({ fields }) => (fields.property2.isHidden = true), { property2: { isHidden: true } }],
  ['a number', ({ fields }) => (fields.property2.value = 2020), { property2: { defaultValue: { value: 2020 } } }],
  ['a number of 0, which is none', ({ fields }) => (fields.property2.value = 0), { property2: { defaultValue: null } }],
  [
    'a code, level by level',
    ({ fields }) => (fields.property6.value = [12, 6, 9]),
    {
      property4: { defaultValue: { templateValueId: 4, value: 12 } },
      property5: { defaultValue: { templateValueId: 5, value: 6 } },
      property6: { defaultValue: { templateValueId: 0, templateValueName: 'componentCodeId', value: [12, 6, 9] } },
    },
  ],
  [
    'no code',
    ({ fields }) => (fields.property6.value = [null, null, null]),
    { property4: { defaultValue: null }, property5: { defaultValue: null }, property6: { defaultValue: null } },
  ],
  ['a removed rule', ({ fields }) => (fields.property1.rules = []), { property1: { validationRules: [] } }],
  ['an order', ({ fields }) => (fields.custom1.ordinal = 0), { custom1: { ordinal: 0 } }],
  ['no choice', ({ fields }) => (fields.custom1.value = []), { custom1: { defaultValue: null } }],
  ['no related item', (draft) => (draft.rows = []), { collectionDefaults: { data: [{ oldList: [{ id: 1 }] }] } }],
]

/** The specifications by the keys of their fields. */
function sentFor(draft: TemplateDraft) {
  // Lists become entries such as "property2" and "custom1", so that a change can name the one
  // specification it is about.
  const { entitySpecifications, customSpecifications, ...rest } = settingsToSend(description, draft)
  return {
    ...rest,
    ...Object.fromEntries(entitySpecifications.map((one) => [`property${one.entityPropertyId}`, one])),
    ...Object.fromEntries(customSpecifications.map((one) => [`custom${one.customFieldId}`, one])),
  }
}
/**
 * Makes a new draft for each call, because the tests change what they get.
 */
const unchanged = () => readDraft(description)

it.each(changes)('sends %s, and all else as it came', (_, change, sent) => {
  const draft = unchanged()
  change(draft)
  const answer: Record<string, unknown> = sentFor(draft)
  expect(answer).toMatchObject(sent)
  const rest = Object.keys(answer).filter((name) => !(name in sent))
  // Compared with an unchanged draft rather than with the settings, since sending alone already
  // turns the text of a rule's value into a list.
  const before: Record<string, unknown> = sentFor(unchanged())
  expect(rest.map((name) => answer[name])).toEqual(rest.map((name) => before[name]))
})

it('sends all of it at once, of two changes the last', () => {
  const draft = unchanged()
  for (const [, change] of changes) change(draft)
  // Object.assign replaces whole entries, so the last change to a setting counts. For property2
  // that leaves the number 0, sent as no default value, and drops what was expected of 2020 and of
  // the hidden field.
  expect(sentFor(draft)).toMatchObject(Object.assign({}, ...changes.map(([, , sent]) => sent)))
})

it('sends what nobody has changed as it came', () => {
  const sent = settingsToSend(description, unchanged())
  const [{ validationRules }, ...others] = sent.entitySpecifications
  // Only the form of the rule's value differs: the text "[1,2]" goes out as a list.
  expect(validationRules).toEqual([{ ...rule, ruleValue: [1, 2] }])
  // The draft shows 12 for "12.7", but as nobody has touched it, the stored text is sent. The rule
  // value "1.0" stays a text too.
  expect(others).toEqual(settings.entitySpecifications.slice(1))
  // The nested field record is left out. The second custom field doesn't appear, as nothing has
  // been laid down for it.
  expect(sent.customSpecifications).toEqual([{ ...settings.customSpecifications[0], customField: null }])
  expect(sent.collectionDefaults).toEqual(settings.collectionDefaults)
})

it('sends no default value that has lost its choice, and the next one in its place', () => {
  // A copy, so that the description shared with the other tests keeps its value.
  const lost = deepCopy(description)
  Object.assign(lost.settings.customSpecifications[0].defaultValue ?? {}, { value: null })
  const draft = readDraft(lost)
  const sent = () => settingsToSend(lost, draft).customSpecifications[0].defaultValue
  expect(sent()).toBeNull()
  draft.fields.custom1.value = [7]
  // The id 30 is still that of the stored default value, so the new choice takes its place instead
  // of adding another.
  expect(sent()).toMatchObject({ templateValueId: 30, value: [7] })
})

it('gives the template a custom field as soon as something is laid down for it', () => {
  // Changes the one custom field that the template lacks, and gives the titles of those to be
  // linked. Equipment never turns up, because the template has it already.
  const linked = (change: (draft: TemplateDraft['fields'][string]) => void) => {
    const draft = deepCopy(unchanged())
    change(draft.fields.custom2)
    return fieldsToLink(settings, draft, addedFields(custom)).map(({ title }) => title)
  }
  expect(linked(() => {})).toEqual([])
  // An empty text counts as no value, whereas the place 0 further down does count as an order.
  expect(linked((field) => (field.value = ''))).toEqual([])
  expect(linked((field) => (field.isHidden = false))).toEqual(['Call Sign'])
  expect(linked((field) => (field.ordinal = 0))).toEqual(['Call Sign'])
  expect(linked((field) => (field.rules = [rule]))).toEqual(['Call Sign'])
  expect(linked((field) => (field.value = 'E-1'))).toEqual(['Call Sign'])
})
