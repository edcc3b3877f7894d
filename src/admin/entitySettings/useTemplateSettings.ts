import { ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { leaveField } from '../../core/browser/leaveField'
import { getObjectValueFromApi } from '../../core/fieldValues'
import { messages } from '../../core/messages'
import { pluralize } from '../../core/text'
import type { DataValue, Entity, Template } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { deepCopy } from '../../core/values'
import { readAvailableValues, stillOffered } from '../../inputs/dropdown/availableValues'
import { isCollection, readCollectionSchema } from '../../screens/related/useTemplateChildren'
import { createEditedRecord } from '../../screens/saving/editedRecord'
import { isSame } from '../../screens/saving/typedChanges'
import {
  draftSchema,
  fieldsToLink,
  isNoDefault,
  newTemplateValue,
  readDraft,
  rowsOf,
  settingsToSend,
  specificationOf,
  type TemplateDescription,
  type TemplateDraft,
} from './templateDraft'
import { addedFields, ownFields, type TemplateField } from './templateFields'
import {
  fetchCustomFields,
  fetchSchemaFromEntityName,
  fetchTemplateSettings,
  saveTemplateSettings,
  saveTemplateValue,
  type TemplateCustomField,
  type TemplateSettingsModel,
  type TemplateValue,
} from './templateSettingsService'

/** What is stored one by one is noted in its settings at once, so that no second try stores it again. */
interface Read extends TemplateDescription {
  /** Without "Vantrel.". */
  entityName: string
}

/** Reads the schemata of the records that the template brings along. */
async function readSchemata({ collectionDefaults }: TemplateSettingsModel) {
  const collections = collectionDefaults.metadata.filter(isCollection)
  const filled = collections.filter((property) => rowsOf(collectionDefaults, property).length > 0)
  return (await Promise.all(filled.map(readCollectionSchema))).flat()
}

/** Takes out of a default value what its custom field offers no more. */
async function dropRemovedChoices(field: TemplateField, settings: TemplateSettingsModel) {
  const stored = specificationOf(settings, field)?.defaultValue
  if (!stored || !field.isCustomField || field.property.inputType !== 'InputCustomSpecDropDown') return
  const kept = stillOffered(stored.value, await readAvailableValues(field.fieldId))
  if (!isSame(kept, getObjectValueFromApi(stored.value))) stored.value = isNoDefault(kept) ? null : kept
}

/** The settings of one template, as a draft that its panel edits. */
export function useTemplateSettings(entity: Entity, { templateId }: Template) {
  const draft = ref<TemplateDraft>()
  /** The draft as it was read last, without what has been typed since. */
  const original = shallowRef<TemplateDraft>()
  const read = shallowRef<Read>()
  const { show, showNewer, catchUp } = createEditedRecord(draft, () => read.value && draftSchema(read.value.fields))

  async function readAnew() {
    const [schema, settings, customFields] = await Promise.all([
      fetchSchemaFromEntityName(entity.entityName),
      fetchTemplateSettings(templateId),
      fetchCustomFields(entity.entityId),
    ])
    const fields = [...ownFields(schema, settings), ...addedFields(customFields)]
    await Promise.all(fields.map((field) => dropRemovedChoices(field, settings)))
    read.value = { settings, fields, schemata: await readSchemata(settings), entityName: schema.entity ?? '' }
    return (original.value = readDraft(read.value))
  }

  const { failed, load } = useAnswer(async () => show(await readAnew()))
  void load()

  /** Shows which custom fields there are by now. What is typed stays. */
  async function takeCustomFields() {
    if (!draft.value) return
    const newer = await readAnew()
    leaveField()
    showNewer(newer)
  }

  /** Gives up what the person has changed. */
  function undo() {
    if (draft.value && original.value) show(original.value)
  }

  /** The default values of custom fields that the template lacks. */
  const looseValues = new Map<string, TemplateValue>()

  /** Stores the default value of one field by itself. */
  async function storeDefault(field: TemplateField, { settings }: Read, { fields }: TemplateDraft) {
    const specification = specificationOf(settings, field)
    const known =
      specification?.defaultValue ?? looseValues.get(field.key) ?? newTemplateValue(field.name, settings.templateId)
    const value = deepCopy(fields[field.key].value)
    const stored = await saveTemplateValue({ ...known, value })
    if (specification) {
      specification.defaultValue = stored ?? null
      noteStored(field.key, value)
    } else if (stored) looseValues.set(field.key, stored)
    return stored
  }

  /** What is stored is not asked about when the person leaves. */
  function noteStored(key: string, value: DataValue) {
    if (!original.value) return
    const { fields } = original.value
    original.value = { ...original.value, fields: { ...fields, [key]: { ...fields[key], value } } }
  }

  /** Gives the custom field to the template. */
  async function link({ key, fieldId }: TemplateField, { settings }: Read, { fields }: TemplateDraft) {
    const { data } = await ApiService.createItem<TemplateCustomField>('entities', 'templatecustomfields', {
      templateCustomFieldId: 0,
      customFieldId: fieldId,
      entityId: entity.entityId,
      templateId,
      ordinal: fields[key].ordinal ?? 0,
    })
    const defaultValue = looseValues.get(key) ?? null
    settings.customSpecifications.push({
      ...data,
      customField: null,
      isHidden: false,
      validationRules: [],
      defaultValue,
    })
  }

  /** Answers false if there is nothing to store yet. */
  async function save() {
    await catchUp(readAnew)
    const { value: edited } = draft
    if (!read.value || !edited) return false
    const { settings, fields } = read.value
    const custom = fields.filter(({ isCustomField }) => isCustomField)
    for (const field of fieldsToLink(settings, edited, custom)) await link(field, read.value, edited)
    for (const field of custom) {
      const isNew = specificationOf(settings, field)?.defaultValue === null
      if (isNew && !isNoDefault(edited.fields[field.key].value)) await storeDefault(field, read.value, edited)
    }
    await saveTemplateSettings(settingsToSend(read.value, edited))
    // Changed further, what was new would be stored as new once more.
    if (!(await load())) draft.value = undefined
    messages.showSuccessMessage(`${edited.templateName} Template saved successfully.`)
    return true
  }

  /** Writes the default value of a field onto all records that were made from the template. */
  async function applyToAll(field: TemplateField) {
    if (!read.value || !draft.value) return
    const question =
      `This action will overwrite the "${field.title}" value for all existing ` +
      `${pluralize(read.value.settings.templateName)}.\nThis action cannot be undone.`
    if (!(await messages.showConfirm(question, 'Are you sure?', 'warning'))) return
    const stored = await storeDefault(field, read.value, draft.value)
    const { data } = await ApiService.applyTemplateValue<string>(entity.service, entity.resource, stored)
    messages.showSuccessMessage(data)
  }

  return { draft, original, read, failed, load, undo, takeCustomFields, save, applyToAll }
}
