// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

/**
 * What `callerOf` returns is taken as the type, so the two callers below follow the fixture when
 * it changes.
 */
type Call = ReturnType<typeof callerOf>
let alice: Call
let maya: Call
// Every test starts with a service of its own, so a field renamed or deleted in one test is there
// again in the next. Both callers share that service, and what one stores the other reads.
beforeEach(() => {
  const service = createService()
  alice = callerOf(service, 'alice.novak')
  maya = callerOf(service, 'maya.okafor')
})

/**
 * Fits entity specifications, custom specifications and the custom content of records alike. The
 * first carry `entityPropertyName`, the others a `customField`, hence all is optional.
 */
interface Named {
  entityPropertyName?: string
  customField?: { customFieldName: string }
  customFieldId?: number
  isHidden?: boolean
  validationRules?: object[]
  defaultValue?: object
}
/**
 * Hands out the very object in the list, not a copy: the tests change it in place and then send
 * the whole settings. It throws for an unknown name, so a renamed field fails here and not as a
 * puzzling `undefined` later.
 */
const named = <One extends Named>(list: One[], name: string) => {
  const found = list.find((one) => name === (one.entityPropertyName ?? one.customField?.customFieldName))
  if (!found) throw new Error(`There is no ${name}.`)
  return found
}

/**
 * Gives `undefined` for a name that no template has, and taking `templateId` out of it then
 * throws.
 */
const templateNamed = async (name: string) => {
  const { data } = await alice('GET', 'entities/templates')
  return data.find(({ templateName }: { templateName: string }) => templateName === name)
}
const read = async (templateId: number) => (await alice('GET', `entities/templates/${templateId}/settings`)).data
/**
 * The service drops rules and defaults that are not among the sent ones. So the tests read the
 * settings, change them and send them back whole instead of sending the changed part alone.
 */
const store = (settings: { templateId: number }) =>
  alice('POST', `entities/templates/${settings.templateId}/settings`, { body: settings })
/**
 * Rules refer to their operators by id, so the id is looked up by name and no test depends on the
 * numbering.
 */
const operator = async (name: string) => {
  const { data } = await alice('GET', 'entities/ruleoperators')
  return data.find((one: { name: string }) => one.name === name).ruleOperatorId
}
const asset = { primaryAssetIdentifier: '9001', name: 'Plow', assetTypeId: 1, siteId: 1, dispositionId: 1 }
const customNames = ({ customFieldContent }: { customFieldContent: Named[] }) =>
  customFieldContent.map(({ customField }) => customField?.customFieldName)

it.each(['Asset', 'Emergency Vehicle', 'Machine', 'Restock'])(
  'answers the settings of %s as they were sent',
  async (name) => {
    const { templateId } = await templateNamed(name)
    // Storing what was just read must change nothing, not even ids: rules are matched by their
    // ids, and links from a template above must not be copied when neither order nor hiding
    // differs.
    const before = await read(templateId)
    expect((await store(before)).status).toBe(200)
    expect(await read(templateId)).toEqual(before)
  },
)

it('follows a template in blank records, in edit metadata and in checks', async () => {
  const { templateId } = await templateNamed('Emergency Vehicle')
  const settings = await read(templateId)
  // With the id 0 a rule matches no stored one, so it is added as a new one.
  const rule = { validationRuleId: 0, enabled: true }
  const year = named(settings.entitySpecifications, 'ModelYear')
  const minimum = { ...rule, ruleOperatorId: await operator('NumericMinimum'), ruleValue: 2015 }
  // A rule that nobody has finished demands nothing.
  const unfinished = { ...rule, ruleOperatorId: await operator('NumericMaximum'), ruleValue: null }
  Object.assign(year, { validationRules: [minimum, unfinished], defaultValue: { value: 2020 } })
  const make = named(settings.entitySpecifications, 'ManufacturerName')
  make.validationRules = [{ ...rule, ruleOperatorId: await operator('Required'), ruleValue: null }]
  // One default carries three codes, which the blank record below spreads over system 1, assembly
  // 2 and component 3.
  named(settings.entitySpecifications, 'ComponentCodeId').defaultValue = { value: [1, 2, 3] }
  named(settings.customSpecifications, 'Radio Call Sign').isHidden = true
  // Sent as the number 7.5, it comes back in the blank record as the text '7.5'.
  named(settings.customSpecifications, 'Payload Tons').defaultValue = { value: 7.5 }
  await store(settings)

  const { data: blank } = await maya('GET', `assets/assets/default/${templateId}`)
  expect(blank).toMatchObject({ modelYear: 2020, systemCodeId: 1, assemblyCodeId: 2, componentCodeId: 3 })
  expect(named(blank.customFieldContent, 'Payload Tons')).toMatchObject({ value: '7.5' })
  expect(customNames(blank)).not.toContain('Radio Call Sign')
  const entry = (name: string) => blank.editMetadata.find(({ fieldName }: { fieldName: string }) => fieldName === name)
  expect(entry('ManufacturerName')).toMatchObject({ required: true })
  // Arrays must agree in length here, so this also shows that the unfinished maximum is not handed
  // on.
  expect(entry('ModelYear').validationRules).toMatchObject([
    { ruleOperator: { name: 'NumericMinimum' }, ruleValue: 2015 },
  ])

  // The body is spread last, so a test can replace any of the usual values.
  const create = (body: object) => maya('POST', 'assets/assets/create', { body: { ...asset, templateId, ...body } })
  // 2001 lies below the minimum of 2015 and the make is missing; one answer must tell of both.
  expect(await create({ modelYear: 2001 })).toMatchObject({
    status: 400,
    data: { modelYear: ['Year is not valid.'], manufacturerName: ['Make is required.'] },
  })
  // 2021 is above the minimum, and the maximum without a value does not stand in its way.
  expect((await create({ modelYear: 2021, manufacturerName: 'Northfield' })).status).toBe(200)
  // Other templates are as before.
  const { data: other } = await maya('GET', `assets/assets/default/${(await templateNamed('Vehicle')).templateId}`)
  expect(customNames(other)).toContain('Radio Call Sign')
})

it('brings the custom fields of the template above along with the first own one', async () => {
  const { data: field } = await alice('POST', 'entities/customfields/create', {
    body: { customFieldName: 'Body', entityId: 1, fieldTypeId: 1 },
  })
  const { templateId } = await templateNamed('Machine')
  const blank = async () => customNames((await maya('GET', `assets/assets/default/${templateId}`)).data)
  // Read before linking, as these names come from above and must still be there afterwards.
  const before = await blank()
  expect(before).not.toContain('Body')
  const link = { templateId, customFieldId: field.customFieldId, entityId: 1, ordinal: 9 }
  await alice('POST', 'entities/templatecustomfields/create', { body: link })
  // The order counts too: the names taken over keep theirs, and the new one comes last.
  expect(await blank()).toEqual([...before, 'Body'])
})

it('keeps what there is of a custom field under its new name, and drops it with the field', async () => {
  const { templateId } = await templateNamed('Vehicle')
  const settings = await read(templateId)
  // `Object.assign` returns the specification itself, so this changes `settings` and yields the id
  // in one step.
  const { customFieldId } = Object.assign(named(settings.customSpecifications, 'Radio Call Sign'), {
    defaultValue: { value: 'E-1' },
  })
  await store(settings)
  const rename = (customFieldName: string) =>
    alice('PUT', `entities/customfields/${customFieldId}/update`, { body: { customFieldName } })
  // Assets have notes of their own, which would be lost.
  expect((await rename('notes')).status).toBe(400)
  await rename('Call Sign')
  // Defaults are stored by the name of the field, not by its id, so one left under the old name
  // would not be found.
  expect(named((await read(templateId)).customSpecifications, 'Call Sign').defaultValue).toMatchObject({ value: 'E-1' })
  // In records the field goes by its name with an underscore for the space, and the value it had
  // must have moved along.
  expect((await maya('GET', 'assets/assets/1')).data).toMatchObject({ Call_Sign: 'P-1101' })
  await alice('DELETE', `entities/customfields/${customFieldId}/delete`)
  expect(customNames((await maya('GET', 'assets/assets/1')).data)).not.toContain('Call Sign')
})

it('writes a default value onto the records of its template alone, if an administrator asks', async () => {
  const { templateId } = await templateNamed('Machine')
  const value = { templateValueId: 1, templateId, templateValueName: 'notes', value: 'Grease weekly.' }
  // Collects the templates of the records that have the note. As a set, it does not depend on how
  // many records each template has.
  const notes = async () => {
    const { data } = await maya('GET', 'assets/assets')
    const noted = data.filter((one: { notes: string }) => one.notes === 'Grease weekly.')
    return new Set(noted.map((one: { templateId: number }) => one.templateId))
  }
  // The refused call comes first, so that the empty set after it proves that nothing was written.
  expect((await maya('POST', 'assets/assets/applytemplatevalue', { body: value })).status).toBe(403)
  expect(await notes()).toEqual(new Set())
  expect((await alice('POST', 'assets/assets/applytemplatevalue', { body: value })).data).toMatch(/\d+ records were/)
  // A single id in the set means that no record of another template was touched.
  expect(await notes()).toEqual(new Set([templateId]))
})

/** A field of assets that takes several choices. */
const addChoices = async (customFieldName: string, templateId: number) => {
  const { data: types } = await alice('GET', 'entities/fieldtypes')
  const { fieldTypeId } = types.find(
    (type: { fieldTypeName: string }) => type.fieldTypeName === 'Multiple Selection List',
  )
  const body = { customFieldName, entityId: 1, fieldTypeId }
  const { customFieldId } = (await alice('POST', 'entities/customfields/create', { body })).data
  // Linked by the same action that first takes over the fields from above, so the template keeps
  // its other fields.
  const link = { templateId, customFieldId, entityId: 1, ordinal: 9 }
  await alice('POST', 'entities/templatecustomfields/create', { body: link })
  return customFieldId
}

it('lets nobody change a locked field, nor be kept from saving by one that has a default value', async () => {
  const report = async (more = {}) => {
    const { data: blank } = await maya('GET', 'maintenance/workrequests/default/null')
    // `more` comes last, so a given `complaintId` of null wins over the default in the blank
    // record.
    const body = { ...blank, assetId: 1, description: 'It pulls to the left.', priorityId: 1, ...more }
    return (await maya('POST', 'maintenance/workrequests/create', { body })).data
  }
  // Reported before the field is locked, so it has no complaint and differs from the later default
  // of 2.
  const older = await report({ complaintId: null })
  const settings = await read((await templateNamed('Work Request')).templateId)
  const readOnly = { validationRuleId: 0, enabled: true, ruleOperatorId: await operator('ReadOnly'), ruleValue: null }
  const lock = { validationRules: [readOnly], defaultValue: { value: 2 } }
  Object.assign(named(settings.entitySpecifications, 'ComplaintId'), lock)
  await store(settings)

  const save = async ({ workRequestId }: { workRequestId: number }, complaintId: number | null) =>
    (await maya('PUT', `maintenance/workrequests/${workRequestId}/update`, { body: { complaintId } })).status
  // The older request holds null: 1 is a change and refused, null is none, and 2 passes as the
  // default although it is a change.
  expect([await save(older, 1), await save(older, null), await save(older, 2)]).toEqual([400, 200, 200])

  // Whoever reports a problem has chosen no template.
  const newer = await report()
  expect(newer).toMatchObject({ complaintId: 2 })
  // The newer one already holds 2, so only 1 is refused.
  expect([await save(newer, 1), await save(newer, 2)]).toEqual([400, 200])
})

it('allows several choices if each of them is allowed', async () => {
  const { templateId } = await templateNamed('Vehicle')
  const customFieldId = await addChoices('Extras', templateId)
  const settings = await read(templateId)
  const allowed = { validationRuleId: 0, enabled: true, ruleOperatorId: await operator('AllowedValue') }
  // A single rule holds the whole list of allowed values.
  const rules = [{ ...allowed, ruleValue: ['Plow', 'Winch'] }]
  named(settings.customSpecifications, 'Extras').validationRules = rules
  await store(settings)

  const { data: assets } = await maya('GET', 'assets/assets')
  const asset = assets.find((one: { templateId: number }) => one.templateId === templateId)
  const keep = async (choices: string[]) => {
    // Several choices travel as one JSON text, such as '["Winch","Plow"]'.
    const body = { customFieldId, referencedEntityId: asset.assetId, value: JSON.stringify(choices) }
    return (await maya('POST', 'entities/entitycustomfieldvalues/create', { body })).status
  }
  // 'Spreader' is not allowed and spoils the first answer even beside 'Plow'. The second has
  // allowed ones only, and their order does not matter.
  expect([await keep(['Plow', 'Spreader']), await keep(['Winch', 'Plow'])]).toEqual([400, 200])
})

it('gives new records no choice that is gone', async () => {
  const { templateId } = await templateNamed('Vehicle')
  const customFieldId = await addChoices('Colors', templateId)
  const choose = async (value: string) =>
    (await alice('POST', 'entities/availablecustomfieldvalues/create', { body: { customFieldId, value } })).data
      .availableCustomFieldValueId
  const [red, green] = [await choose('Red'), await choose('Green')]
  const settings = await read(templateId)
  // The default names the choices by their ids, not by their words, so a deleted choice would
  // leave an id that leads nowhere.
  named(settings.customSpecifications, 'Colors').defaultValue = { value: [red, green] }
  await store(settings)

  const drop = (id: number) => alice('DELETE', `entities/availablecustomfieldvalues/${id}/delete`)
  const initially = async () => {
    const { data: blank } = await maya('GET', `assets/assets/default/${templateId}`)
    return named<Named & { value?: string }>(blank.customFieldContent, 'Colors').value
  }
  await drop(green)
  // The id that is left stays in a list. Once that is gone too, the blank record has null and not
  // an empty list.
  expect(await initially()).toBe(`[${red}]`)
  await drop(red)
  expect(await initially()).toBeNull()
})
