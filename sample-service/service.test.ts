// @vitest-environment node
import { createHash } from 'node:crypto'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { type Card, detailsCard, listCard } from './definitions/card.ts'
import { type Feature, join } from './definitions/feature.ts'
import { everyone, kind, referTo, text } from './definitions/kind.ts'
import { rooms } from './rooms.ts'
import { callerOf } from './caller.fixture.ts'
import { createService } from './service.ts'

let service: ReturnType<typeof createService>
// Every test starts with a fresh service, so records, sessions and failures of one test do not
// reach the next. The service is itself a function, and Vitest would call a function returned from
// beforeEach as a cleanup; void keeps it from being returned.
beforeEach(() => void (service = createService()))

/**
 * The host is part of what is tested: tokens and requested failures count for this host and not
 * for another one.
 */
const origin = 'http://fleet.localhost:5173'
const redirectUri = `${origin}/#/auth`

/**
 * The given query comes last, so a test can replace the redirect address or the state. The space
 * in the state shows whether it comes back properly encoded.
 */
const authorize = (query: Record<string, string>, headers: Record<string, string> = {}) => {
  const all = new URLSearchParams({ redirect_uri: redirectUri, scope: 'openid', state: 's 1', ...query })
  return service(new Request(`${origin}/connect/authorize?${all}`, { headers }))
}
/**
 * The code stands behind the fragment, as in '#/auth?code=…', where the search part of a parsed
 * URL would not contain it. So the text is split at the question mark. An answer without a code
 * gives 'none', which the token request can still send.
 */
const codeOf = (answer: Response) =>
  new URLSearchParams(answer.headers.get('location')?.split('?')[1]).get('code') ?? 'none'

/**
 * A URLSearchParams body makes the request a form post with the matching content type.
 */
const post = (path: string, form: Record<string, string>) =>
  service(new Request(`${origin}/connect/${path}`, { method: 'POST', body: new URLSearchParams(form) }))
const exchange = (code: string, more: Record<string, string> = {}) =>
  post('token', { grant_type: 'authorization_code', redirect_uri: redirectUri, code, ...more })

/**
 * Each call states the whole behaviour anew, which is why an empty object ends all failures.
 */
const behave = (body: object) =>
  service(new Request(`${origin}/sample/behaviour`, { method: 'POST', body: JSON.stringify(body) }))

/**
 * Goes the whole way from authorization through the code to the tokens. It does not check the
 * status, so a refusal comes back as its JSON message.
 */
const signIn = async (person: string) => (await exchange(codeOf(await authorize({ person })))).json()

const as = async (person: string) => callerOf(service, person)

describe('signing in', () => {
  it('hands code and state back behind the whole redirect address, as a redirect or as JSON', async () => {
    const redirected = await authorize({ person: 'dana.reyes' })
    expect(redirected.status).toBe(302)
    // The space in the state has to come back as %20, although URLSearchParams sent it as a plus
    // sign.
    expect(redirected.headers.get('location')).toMatch(/^http:\/\/fleet\.localhost:5173\/#\/auth\?code=.+&state=s%201$/)

    // A client that accepts JSON gets the address in the body, where a script can read it without
    // following a redirect.
    const told = await authorize({ person: 'dana.reyes' }, { accept: 'application/json, text/html' })
    expect((await told.json()).location).toContain('#/auth?code=')
  })

  it('gives tokens only for the right code, redirect address and proof', async () => {
    // The challenge is the SHA-256 hash of the proof in base64url, so the service can compare it
    // with the proof that arrives later.
    const challenge = createHash('sha256').update('proof').digest('base64url')
    const code = codeOf(await authorize({ person: 'dana.reyes', code_challenge: challenge }))

    // The order matters. Four attempts fail for a missing proof, a wrong proof, another redirect
    // address and another code, and none of them uses up the code. The fifth is right and gets
    // tokens, after which the same request fails because a code works once.
    expect((await exchange(code)).status).toBe(400)
    expect((await exchange(code, { code_verifier: 'guess' })).status).toBe(400)
    expect((await exchange(code, { code_verifier: 'proof', redirect_uri: origin })).status).toBe(400)
    expect((await exchange(`${code}x`, { code_verifier: 'proof' })).status).toBe(400)
    expect((await exchange(code, { code_verifier: 'proof' })).status).toBe(200)
    expect((await exchange(code, { code_verifier: 'proof' })).status).toBe(400)
  })

  it.each([
    ['http://localhost:4000/#/auth', 302],
    ['https://app.vantrel.example', 302],
    ['https://app.vantrel.example.evil.test', 400],
    ['http://localhost.evil.test/', 400],
    ['javascript:alert(1)//localhost', 400],
  ])('is led back to %s with %i', async (address, status) => {
    // The whole host name decides. 'localhost' passes on port 4000, but 'localhost.evil.test' only
    // begins with it and is refused, as is an address that merely mentions localhost after another
    // scheme.
    expect((await authorize({ person: 'dana.reyes', redirect_uri: address })).status).toBe(status)
  })

  it('is remembered until the session ends', async () => {
    // Keeps only the name and value in front of the first semicolon, as a browser would send them
    // back.
    const cookieOf = (answer: Response) => answer.headers.get('set-cookie')?.split(';')[0] ?? ''
    const cookie = cookieOf(await authorize({ person: 'dana.reyes' }))
    // No person is named here, so the redirect can only come from the session behind the cookie.
    expect((await authorize({}, { cookie })).status).toBe(302)

    // Asking for a login shows the page with status 200 in spite of the running session.
    expect((await authorize({ prompt: 'login' }, { cookie })).status).toBe(200)

    const end = (query = '') => service(new Request(`${origin}/connect/endsession${query}`, { headers: { cookie } }))
    // Without the confirmation the service only asks.
    expect(await (await end()).text()).toContain('Do you want to sign out?')
    const ended = await end('?confirmed=true')
    // Sends the cookie that the sign-out answered with. The page then offers the people to choose
    // from, where a running session would have redirected.
    const page = await authorize({}, { cookie: cookieOf(ended) })
    expect(await page.text()).toContain('Dana Reyes')
  })

  it('lasts as long as the token, and ends when it is revoked', async () => {
    // The lifetime is in seconds, and the clock is later moved by 3,601,000 milliseconds, one
    // second beyond it.
    await behave({ tokenLifetime: 3600 })
    const { access_token, refresh_token } = await signIn('dana.reyes')
    // Answers the status alone. The host can be changed to show that a token belongs to the host
    // that issued it.
    const read = async (token: string, host = origin) => {
      const headers = { authorization: `Bearer ${token}` }
      return (await service(new Request(`${host}/api/sites/sites`, { headers }))).status
    }
    expect(await read(access_token)).toBe(200)
    // A refresh token is good for new tokens only and does not open the API.
    expect(await read(refresh_token)).toBe(401)
    expect(await read(access_token, 'http://other.localhost:5173')).toBe(401)

    // The service runs in the same process as the test, so it sees the moved clock too and finds
    // the access token expired.
    vi.useFakeTimers({ now: Date.now() + 3_601_000 })
    expect(await read(access_token)).toBe(401)
    // The refresh token outlives the access token, and the new access token counts from the moved
    // clock.
    const refreshed = await (await post('token', { grant_type: 'refresh_token', refresh_token })).json()
    expect(await read(refreshed.access_token)).toBe(200)
    // Fake timers would otherwise stay in place for the tests that follow in this file.
    vi.useRealTimers()

    // Once revoked, the refresh token brings no further access tokens.
    await post('revocation', { token: refresh_token })
    expect((await post('token', { grant_type: 'refresh_token', refresh_token })).status).toBe(400)
  })
})

it.each([
  ['dana.reyes', 'my-assets'],
  ['theo.lindqvist', 'my-tasks-list'],
  ['maya.okafor', 'assets-list'],
  ['piotr.zielak', 'assets-list'],
  ['alice.novak', 'assets-list'],
])('%s may open %s, which has something to show', async (person, card) => {
  const call = await as(person)
  const { data } = await call('GET', 'security/users/currentuserandperson')
  // The permission carries the name of the card, and without it the person could not open the
  // card.
  expect(data.permissions).toContainEqual({ name: card, permissionTypeId: 3 })

  const { view } = (await call('GET', `uimanagement/cards/card-${card}`)).data.container.rows[0].columns[0]
  const text = JSON.stringify(view.data.operation).replace('"@personId"', data.person.personId)
  // Sends the operation of the card just as a client would, so a card whose filter matches nothing
  // in the seeded records fails here.
  const rows = await call('GET', `${view.data.service}/${view.data.resource}`, { query: JSON.parse(text) })
  expect(rows.data.length).toBeGreaterThan(0)

  const schema = (await call('GET', `uimanagement/schema/${view.schema}`)).data
  // A list row on a phone can hold several fields, so the rows are flattened into one list of
  // fields.
  const shown = view.mobile.list.rows.flatMap((row: { fields: { property: string }[] }) => row.fields)
  // Each field shown has to be described by the schema. The schema may describe more than that.
  expect(Object.keys(schema.properties)).toEqual(
    expect.arrayContaining(shown.map(({ property }: { property: string }) => property)),
  )
})

describe('every screen of the menu', () => {
  // The body of describe runs while tests are collected, before beforeEach. These cases therefore
  // share a service of their own, and what one of them saves is still there for the next.
  const call = callerOf(createService(), 'alice.novak')
  // What lists no records has none to open.
  const opensRecords = ({ section, view }: Card) => {
    // A view is built from the kinds, so it has to be called before its parts can be checked.
    const shown = view(rooms.kinds)
    return section && 'schema' in shown && 'details' in shown
  }

  it.each(rooms.cards.filter(opensRecords))('describes the fields and records of $name', async ({ name }) => {
    const { view } = (await call('GET', `uimanagement/cards/card-${name}`)).data.container.rows[0].columns[0]
    // A card either names its schema, which is then fetched, or carries the schema itself.
    const isNamed = typeof view.schema === 'string'
    const schema = isNamed ? (await call('GET', `uimanagement/schema/${view.schema}`)).data : view.schema
    const { properties } = schema
    // This is the name of the key field and not an id. The card's own key goes before the one in
    // the schema.
    const entityId = view.details.key ?? schema.entityId
    // Passing the property within an array makes Vitest take it as one name, even if it contains a
    // dot.
    for (const { fields } of view.mobile?.list.rows ?? []) {
      for (const { property } of fields) expect(properties).toHaveProperty([property])
    }

    // A record that is saved as its form shows it, without nested records and lists, stays as it is.
    const details = (await call('GET', `uimanagement/cards/view-${view.details.view}`)).data
    // Details without a schema have no form to save, so the checks end here.
    if (!details.schema) return
    const path = `${details.data.service}/${details.data.resource}`
    const [row] = (await call('GET', path)).data
    // Sets aside the two parts that describe the form or hold custom fields. What remains are the
    // values of the record.
    const { editMetadata, customFieldContent, ...shown } = (await call('GET', `${path}/${row[entityId]}/edit`)).data
    expect(editMetadata.length).toBeGreaterThan(0)
    // Drops nested records and lists, which are objects. Null stays, because it is not an instance
    // of Object, so empty fields are sent back as empty.
    const body = Object.fromEntries(Object.entries(shown).filter(([, value]) => !(value instanceof Object)))
    expect((await call('PUT', `${path}/${row[entityId]}/update`, { body })).status).toBe(200)
    // Asking for one row has to give the same first row as before, which shows that saving changed
    // neither its values nor its place.
    expect((await call('GET', path, { query: { amount: 1 } })).data).toEqual([row])
    expect(customFieldContent).toBeInstanceOf(Array)
  })
})

it('starts a record from a template, and hides what the template leaves out', async () => {
  const call = await as('alice.novak')
  const templates = (await call('GET', 'entities/templates')).data
  // Fails at once if no template has the name, because there is no id to read then.
  const idOf = (name: string) =>
    templates.find(({ templateName }: { templateName: string }) => templateName === name).templateId
  const blank = async (area: string, name: string) => (await call('GET', `${area}/default/${idOf(name)}`)).data

  // The id 0 marks a record that is not stored yet. The other values come with the template.
  expect(await blank('personnel/personnel', 'New Driver')).toMatchObject({
    personId: 0,
    templateId: idOf('New Driver'),
    jobTitle: 'Driver',
    isDriver: true,
  })
  const machine = await blank('assets/assets', 'Machine')
  const hidden = machine.editMetadata.filter(({ visible }: { visible: boolean }) => !visible)
  // An array has to match in length too, so exactly one field is hidden.
  expect(hidden).toMatchObject([{ fieldName: 'SecondaryAssetIdentifier' }])
})

it('refuses values that break the rules of their fields, with a message for each', async () => {
  const call = await as('alice.novak')
  const save = (body: object) => call('PUT', 'assets/vehicleintakes/1/update', { body })
  // Each of these values breaks a rule of its own field, and the object doubles as the list of
  // fields that must be reported.
  const broken = {
    intakeNumber: 'VI-1',
    modelName: '',
    licensePlate: 'TEMP',
    vehicleIdentificationNumber: '7BW',
    condition: 'Scrap',
    assetTypeId: 5,
    odometer: 1_000_000,
    engineHours: 1.25,
    built: '1989-12-31',
    dealerEmail: 'oakridge',
    titleDocument: 'title.doc',
    confirmation: 'no',
  }
  const refused = await save(broken)
  expect(refused.status).toBe(400)
  // Sorting both sides leaves the order of the messages open, while a missing or an additional
  // field still fails.
  expect(Object.keys(refused.data).toSorted()).toEqual(Object.keys(broken).toSorted())
  expect(refused.data.modelName).toEqual(['Model is required.'])
  // Only the fields that are sent are checked, so the other required ones may be left out. Half an
  // hour passes where 1.25 did not, and the address may be empty.
  expect((await save({ modelName: 'Badger 30', engineHours: 1.5, dealerEmail: null })).status).toBe(200)
})

it('finds an asset by its barcode', async () => {
  const call = await as('theo.lindqvist')
  // The value alone could also stand in another custom field, so the search is narrowed to
  // barcodes and to one kind of record.
  const filters = [
    { field: 'value', operator: 'eq', value: 'BWC-2203' },
    {
      field: 'customField.fieldType.dataType.dataTypeName',
      operator: 'eq',
      value: 'VantrelSystems.Vantrel.Data.Entities.IBarcode',
    },
    { field: 'customField.entity.entityId', operator: 'eq', value: 1 },
  ]
  const query = { filter: { logic: 'and', filters } }
  // What is found is the value of a custom field. It refers to its asset by id, which the next
  // request follows.
  const [found] = (await call('GET', 'entities/entitycustomfieldvalues', { query })).data
  const asset = (await call('GET', `assets/assets/${found.referencedEntityId}`)).data
  expect(asset.primaryAssetIdentifier).toBe('2203')
})

describe('a resource', () => {
  it('answers one page of what the query asks for, whatever its letter case', async () => {
    const call = await as('maya.okafor')
    // The path leads through a related record and differs in letter case from the real names.
    const filter = { filters: [{ field: 'WorkOrder.Asset_site.NAME', operator: 'isnotnull' }] }
    const query = {
      page: 2,
      amount: 3,
      filter,
      orderBy: [{ field: 'timeReported', dir: 'desc' }],
      expands: ['Asset.Site'],
    }
    // With 3 rows a page, page 2 leaves out the first three matches.
    const { data, total } = await call('GET', '/Maintenance/workRequests/list', { query })

    expect(data).toHaveLength(3)
    // The total comes as text and counts all matches, not just those on this page.
    expect(Number(total)).toBeGreaterThan(6)
    // Times in ISO format sort as text in the same order as in time, so comparing the strings is
    // enough.
    expect(data[0].timeReported > data[1].timeReported).toBe(true)
    expect(data[0].asset.site.name).toEqual(expect.any(String))
    // The filter goes through the work order, but only what is listed under expands comes back
    // with the rows.
    expect(data[0].workOrder).toBeUndefined()
  })

  it('groups with totals', async () => {
    const call = await as('maya.okafor')
    // The friendly name becomes the key under which the sum is found in each group.
    const aggregates = [{ operation: 'Sum(estimatedHours)', fieldName: 'estimatedHours', friendlyName: 'hours' }]
    const query = { groupBy: [{ field: 'disposition.status.name', dir: 'asc', aggregates }] }
    const { data } = await call('GET', 'maintenance/tasks', { query })

    // The key of a group takes the path without its dots and in lower case, so
    // 'disposition.status.name' becomes 'dispositionstatusname'.
    expect(data.map(({ key }: { key: object }) => key)).toEqual([
      { dispositionstatusname: 'Closed' },
      { dispositionstatusname: 'Open' },
    ])
    // Adds up the items of the group itself, so the expected total does not depend on particular
    // seeded numbers.
    const hours = data[0].items.map((task: { estimatedHours: number }) => task.estimatedHours)
    expect(data[0].aggregates.hours).toBe(hours.reduce((sum: number, one: number) => sum + one))
  })

  it('says which fields are missing, keeps what is sent and merges what changes', async () => {
    const call = await as('dana.reyes')
    // An empty text counts as missing, just like a field that is not sent at all.
    const refused = await call('POST', 'maintenance/workrequests/create', { body: { Description: '' } })
    expect(refused.status).toBe(400)
    // Messages stand under the service's own spelling of a field, even where the request wrote it
    // differently.
    expect(refused.data).toMatchObject({ description: ['Description is required.'], assetId: ['Asset is required.'] })

    const body = {
      Description: 'Rattles',
      ASSETID: '3',
      dispositionId: 1,
      priorityId: 2,
      timeReported: '2026-03-05T14:07:09.045',
    }
    const created = await call('POST', 'maintenance/workrequests/create', { body, query: { expands: 'Asset' } })
    // The asset id was sent as the text '3' under ASSETID and is kept as the number 3. The time
    // had no zone and comes back marked as UTC.
    expect(created.data).toMatchObject({ assetId: 3, asset: { assetId: 3 }, timeReported: '2026-03-05T14:07:09.045Z' })
    expect(created.data.workRequestName).toMatch(/^WR-\d+$/)

    const path = `maintenance/workrequests/${created.data.workRequestId}`
    // A driver may report a problem but not change the report afterwards.
    expect((await call('PUT', `${path}/update`, { body: { description: 'Quiet' } })).status).toBe(403)
    const manager = await as('maya.okafor')
    await manager('PUT', `${path}/update`, { body: { description: 'Quiet' } })
    // Only the description was sent, so the asset id has to survive the update.
    expect((await call('GET', path)).data).toMatchObject({ description: 'Quiet', assetId: 3 })
  })

  it('keeps a calendar day as it is where the person is, however often it is saved', async () => {
    const call = await as('maya.okafor')
    const save = async (purchaseDate: string) =>
      (await call('PUT', 'assets/assets/1/update', { body: { purchaseDate } })).data.purchaseDate

    // Midnight in Chicago, and one hour earlier.
    expect(await save('2026-03-05T06:00:00.000')).toBe('2026-03-05')
    // Chicago is six hours behind UTC on this day, so 05:00 on the 5th is still 23:00 on the 4th
    // there.
    expect(await save('2026-03-05T05:00:00.000')).toBe('2026-03-04')
    // A plain day carries no time and must not be converted. Otherwise each save of an unchanged
    // form would move it back by one day.
    expect(await save('2026-03-04')).toBe('2026-03-04')
  })

  it('lets people change their own settings, but nobody else’s', async () => {
    const call = await as('dana.reyes')
    // Type 2 is the one for users, and person 1 is the caller, so this is a setting of their own.
    const setting = { id: 0, key: 'dashboards', value: null, settingTypeId: 2, referencedEntityId: 1 }
    const { data } = await call('POST', 'settings/settings/create', { body: setting })
    const path = `settings/settings/${data.settingId}/update`
    const deletion = `settings/settings/${data.settingId}/delete`

    // The value true is stored as the text 'true'.
    expect((await call('PUT', path, { body: { value: true } })).data).toMatchObject({ value: 'true' })
    // Owning the setting is not enough: the caller may neither hand it to another person nor, as
    // the next request tries, lift it to the level of the customer.
    expect((await call('PUT', path, { body: { referencedEntityId: 2 } })).status).toBe(403)
    expect((await call('PUT', path, { body: { settingTypeId: 4 } })).status).toBe(403)
    const other = await as('maya.okafor')
    expect((await other('GET', 'settings/settings/summary')).data).not.toContainEqual(expect.objectContaining(data))
    // Another person's attempt comes before the owner's, as the setting has to exist for the
    // refusal to mean anything.
    expect((await other('DELETE', deletion)).status).toBe(403)
    expect((await call('DELETE', deletion)).status).toBe(200)
  })

  it('changes lists of records, whose keys come in any letter case', async () => {
    const call = await as('maya.okafor')
    const body = [
      { PersonId: 1, AssetId: 2 },
      { personId: 1, assetId: '3' },
    ]
    // Records come back in the order in which they were sent, and the text '3' is kept as a
    // number.
    const created = (await call('POST', 'personnel/personsassets/createcollection', { body })).data
    expect(created[1]).toMatchObject({ personId: 1, assetId: 3 })

    const [{ personsAssetsId }] = created
    // The key selects the record whatever its letter case, and the rest of the object holds the
    // changes.
    const changes = { body: [{ PersonsAssetsId: personsAssetsId, AssetId: 4 }], query: { expands: ['Asset'] } }
    const changed = (await call('POST', 'personnel/personsassets/updatecollection', changes)).data
    // The person was not sent again and stays, while the expanded asset already follows the new
    // id.
    expect(changed).toMatchObject([{ personsAssetsId, personId: 1, asset: { assetId: 4 } }])

    // The same list serves for deleting, and a later request for the record finds nothing.
    await call('POST', 'personnel/personsassets/deletecollection', { body: changes.body })
    expect((await call('GET', `personnel/personsassets/${personsAssetsId}`)).status).toBe(404)
  })

  it('keeps the custom fields of a record, which its form shows among the others', async () => {
    const call = await as('maya.okafor')
    const edited = (await call('GET', 'assets/assets/1/edit')).data
    const isCallSign = ({ customField }: { customField: { customFieldName: string } }) =>
      customField.customFieldName === 'Radio Call Sign'
    const content = edited.customFieldContent.find(isCallSign)
    expect(content).toMatchObject({ referencedEntityId: 1, value: 'P-1101' })
    // The form describes a custom field in the same list as the built-in ones, with a mark that
    // tells them apart.
    expect(edited.editMetadata).toContainEqual(
      expect.objectContaining({ fieldName: content.customField.customFieldName, custom: true }),
    )

    // Sends the whole content back with only the value exchanged, as a form does.
    const save = (value: string) =>
      call('POST', 'entities/entitycustomfieldvalues/updatelist?templateId=null', { body: [{ ...content, value }] })
    const { total } = await call('GET', 'entities/entitycustomfieldvalues')
    await save('Echo 1')
    // An equal total shows that the value was replaced and no second one was added beside it.
    expect((await call('GET', 'entities/entitycustomfieldvalues')).total).toBe(total)
    const stored = (await call('GET', 'assets/assets/1')).data
    expect(stored.customFieldContent.find(isCallSign)).toMatchObject({ value: 'Echo 1' })
    // A value appears twice on its asset: among the custom field contents, and as a property named
    // after the field with underscores for spaces. Both have to change together.
    expect(stored.Radio_Call_Sign).toBe('Echo 1')
    const blank = (await call('GET', 'assets/assets/add')).data
    // A new record already lists its custom fields, with the id 0 and no value.
    expect(blank.customFieldContent.find(isCallSign)).toMatchObject({ entityCustomFieldValueId: 0, value: null })

    // Saving through the asset works as well, and 'odometer_reading' reaches Odometer_Reading in
    // spite of its letter case.
    await call('PUT', 'assets/assets/1/update', { body: { Radio_Call_Sign: 'Echo 2', odometer_reading: 5 } })
    expect((await call('GET', 'assets/assets/1')).data).toMatchObject({
      Radio_Call_Sign: 'Echo 2',
      Odometer_Reading: 5,
    })
  })

  it('stores a single value of a custom field, also where lists look for it', async () => {
    const call = await as('maya.okafor')
    const path = 'entities/entitycustomfieldvalues'
    const read = async () => (await call('GET', 'assets/assets/1')).data
    // Splits off the id, so that what remains can later be sent to create the value anew.
    const { entityCustomFieldValueId, ...value } = (await read()).customFieldContent.find(
      ({ value }: { value: unknown }) => value === 'P-1101',
    )
    await call('PUT', `${path}/${entityCustomFieldValueId}/update`, { body: { value: 'Echo 1' } })
    expect((await read()).Radio_Call_Sign).toBe('Echo 1')
    await call('DELETE', `${path}/${entityCustomFieldValueId}/delete`)
    // After the deletion the property is still there, but it is null.
    expect((await read()).Radio_Call_Sign).toBe(null)

    // The remaining parts tie the new value to the same field and the same asset as the deleted
    // one.
    const { data: created } = await call('POST', `${path}/create`, { body: { ...value, value: 'Echo 2' } })
    const stored = await read()
    expect(stored.Radio_Call_Sign).toBe('Echo 2')
    expect(stored.customFieldContent).toContainEqual(expect.objectContaining({ ...created, value: 'Echo 2' }))
  })

  it('is not there for unknown paths', async () => {
    const call = await as('alice.novak')
    // The paths go wrong at different depths: no area, no resource, an unknown resource, record or
    // action. The last holds a lone percent sign, which cannot be decoded and must still lead to
    // an ordinary answer.
    for (const path of [
      '',
      'assets',
      'assets/unicorns',
      'assets/assets/999',
      'assets/assets/1/polish',
      'assets/assets/%',
    ]) {
      expect(await call('GET', path)).toMatchObject({ status: 404, data: { friendlyMessage: expect.any(String) } })
    }
  })
})

it('tells the subscribers of a kind of record what others do to it, and shows nobody the messages of others', async () => {
  const [manager, administrator] = [await as('maya.okafor'), await as('alice.novak')]
  // Takes two steps, because the subscription names the kind and the event, and a subscriber then
  // ties a person to it by its id.
  const subscribe = async (personId: number, subscriptionType: number | string) => {
    const body = { notificationSubscriptionId: 0, entityId: 123, subscriptionType }
    const { notificationSubscriptionId } = (
      await administrator('POST', 'notifications/notificationsubscriptions/create', { body })
    ).data
    const subscriber = { notificationSubscriberId: 0, notificationSubscriptionId, personId }
    await administrator('POST', 'notifications/notificationSubscribers/create', { body: subscriber })
  }
  // The type of event may be given as a number or by its name. Person 3 is the manager.
  for (const type of [1, 'Update', 4, 'Disposition']) await subscribe(3, type)
  // The administrator subscribes too but also makes all the changes below, so no message may
  // arrive there.
  await subscribe(5, 2)

  const path = 'maintenance/workorders'
  const order = { workOrderTypeId: 1, assetId: 1, siteId: 1 }
  const { workOrderId, workOrderIdentifier } = (await administrator('POST', `${path}/create`, { body: order })).data
  const change = (body: object) => administrator('PUT', `${path}/${workOrderId}/update`, { body })
  await change({ notes: 'Hurry' })
  // A filter may also be a single condition, without a list around it and without an operator.
  const scheduled = { filter: { field: 'dispositionName', value: 'Scheduled' } }
  const [{ dispositionId }] = (await administrator('GET', 'entities/dispositions', { query: scheduled })).data
  await change({ dispositionId })
  await administrator('DELETE', `${path}/${workOrderId}/delete`)

  const query = {
    filter: { filters: [{ field: 'notificationMessage.referenceId', operator: 'eq', value: workOrderId }] },
    expands: ['NotificationMessage'],
  }
  const messages = (await manager('GET', 'notifications/NotificationRecipients', { query })).data
  // Number and order both count. The change of disposition gives one message that names the new
  // state, with no 'was updated' beside it.
  expect(messages.map((one: { notificationMessage: object }) => one.notificationMessage)).toMatchObject([
    { title: `Work Order ${workOrderIdentifier} was created`, entityId: 123 },
    { title: `Work Order ${workOrderIdentifier} was updated` },
    { title: `Work Order ${workOrderIdentifier} is now Scheduled` },
    { title: `Work Order ${workOrderIdentifier} was deleted` },
  ])
  // Nobody is told of what they did themselves.
  expect((await administrator('GET', 'notifications/NotificationRecipients', { query })).total).toBe('0')
  const delivery = `notifications/notificationrecipients/${messages[0].notificationRecipientId}`
  expect((await manager('GET', delivery)).status).toBe(200)
  // A message to somebody else is answered as if it did not exist, and not as forbidden.
  expect((await administrator('GET', delivery)).status).toBe(404)
})

it('clocks a person out of one thing when they clock in to the next', async () => {
  const call = await as('theo.lindqvist')
  // Selects the time segments of person 2 that have no end yet, which are the ones still running.
  const open = {
    filter: {
      filters: [
        { field: 'timeManager.personId', operator: 'eq', value: 2 },
        { field: 'endTime', operator: 'isnull' },
      ],
    },
  }
  await call('POST', 'Personnel/TimeManagers/ClockIn/IndirectLabor/1')
  const task = await call('POST', 'Personnel/TimeManagers/ClockIn/Task/63')
  expect(task.data).toMatchObject({
    taskId: 63,
    endTime: null,
    task: { workRequest: { workOrder: expect.any(Object) } },
  })
  // Two clock-ins leave a single open segment, so the second one has ended the first.
  expect((await call('GET', 'personnel/timesegments', { query: open })).total).toBe('1')

  expect((await call('PUT', 'Personnel/TimeManagers/ClockOut')).data.endTime).toEqual(expect.any(String))
  // Nothing is running any more, so there is nothing to end.
  expect((await call('PUT', 'Personnel/TimeManagers/ClockOut')).status).toBe(400)
})

it('can book the time of somebody new', async () => {
  const call = await as('maya.okafor')
  const body = { firstName: 'Nora', lastName: 'Lind', siteId: 1 }
  const { personId } = (await call('POST', 'personnel/personnel/create', { body })).data
  const query = { filter: { filters: [{ field: 'personId', operator: 'eq', value: personId }] } }
  // The request creates only the person. The time manager that time is booked on has to come from
  // the service.
  expect((await call('GET', 'personnel/timemanagers', { query })).total).toBe('1')
})

it('keeps who has completed a to-do item first', async () => {
  const [theo, maya] = [await as('theo.lindqvist'), await as('maya.okafor')]
  // Picks an item that nobody has completed yet, since the test depends on who comes first.
  const query = { filter: { filters: [{ field: 'completedDate', operator: 'isnull' }] } }
  const [{ toDoItemId }] = (await theo('GET', 'maintenance/todoitems', { query })).data
  const complete = (call: typeof theo) => call('PUT', `maintenance/todoitems/${toDoItemId}/completetodoitem`)
  const { data } = await complete(theo)
  expect(data).toMatchObject({ completedByPersonId: expect.any(Number), completedDate: expect.any(String) })
  // The second person gets the stored answer back, so neither the name nor the time of the first
  // completion is overwritten.
  expect((await complete(maya)).data).toEqual(data)
})

it('counts what assets have cost, each month apart, and lets nobody change it', async () => {
  const call = await as('maya.okafor')
  // Rounds to whole amounts, because adding many fractions can differ slightly from a stored
  // total.
  const sumOf = (rows: { cost: number }[]) => Math.round(rows.reduce((sum, { cost }) => sum + cost, 0))
  // Borrows year, month and asset from an existing monthly row, so the single costs are sure to
  // have a counterpart.
  const { year, month, assetId } = (await call('GET', 'analytics/monthlycosts/1')).data
  const filters = Object.entries({ year, month, assetId }).map(([field, value]) => ({
    field,
    operator: 'eq',
    value,
  }))
  const costs = await call('GET', 'analytics/assetcosts', { query: { filter: { filters }, expands: 'Asset' } })
  const total = await call('GET', 'analytics/monthlycosts', { query: { filter: { filters } } })

  expect(costs.data[0].asset.customFieldContent).toBeInstanceOf(Array)
  // All rows belong to the same asset, so grouping by its name leaves one group to take apart.
  const query = { filter: { filters }, expands: 'Asset', groupBy: [{ field: 'asset.name' }] }
  const [{ items }] = (await call('GET', 'analytics/assetcosts', { query })).data
  // In the grouped answer the custom field of the asset stands directly on the cost row.
  expect(items[0].Asset_Tag).toBe(costs.data[0].asset.customFieldContent[0].value)
  expect(total.data).toHaveLength(1)
  expect(sumOf(costs.data)).toBe(sumOf(total.data))
  // The total covers all costs although a single row is asked for.
  expect((await call('GET', 'analytics/assetcosts', { query: { amount: 1 } })).total).toBe('50000')
  // The answer is 404 even to a manager, as if there were no such action.
  expect((await call('DELETE', 'analytics/assetcosts/1/delete')).status).toBe(404)
})

it('answers the saved filters for assets with their figures, too', async () => {
  const call = await as('maya.okafor')
  const { data } = await call('GET', 'entities/queries', {
    query: { filter: { field: 'entity.entityName', value: 'Vantrel.Asset' } },
  })
  const found = data.map(async ({ value }: { value: string }) => {
    // The amount comes after the saved operation and replaces any of its own, as only the total is
    // of interest.
    const { total } = await call('GET', 'analytics/assetcosts', {
      query: { ...JSON.parse(value).operation, amount: 1 },
    })
    return Number(total)
  })
  const totals: number[] = await Promise.all(found)
  expect(totals).toHaveLength(5)
  // Both limits matter. A total of 0 would mean that the conditions on assets match no costs, and
  // the full 50,000 that they were ignored.
  expect(totals.every((total) => total > 0 && total < 50_000)).toBe(true)
})

it('fails as a test asks, for that host alone, until told otherwise', async () => {
  const call = await as('dana.reyes')
  // The keys are beginnings of paths, so 'settings/' also covers the setting types asked for
  // below.
  await behave({ fail: { 'settings/': 503, 'sites/sites': 'html' }, refuseSignIn: true })

  expect((await call('GET', 'settings/settingtypes')).status).toBe(503)
  expect(await signIn('dana.reyes')).toEqual({ friendlyMessage: 'Your account is locked.' })
  // The other host complains about the missing token and not with 503, so the failure stays with
  // the host that asked for it.
  expect((await service(new Request('http://other.localhost/api/settings/settingtypes'))).status).toBe(401)

  await behave({})
  expect((await call('GET', 'settings/settingtypes')).status).toBe(200)
})

it('tells everybody whether a service is well, each as slowly, wrongly or silently as a test asks', async () => {
  await behave({ slow: { security: 50 }, fail: { 'assets/': 'unhealthy', sites: 'silent' } })
  // Collects the answers in the order in which they arrive, which is what the last check compares.
  const told: string[] = []
  const ask = async (name: string) => {
    const answer = await service(new Request(`${origin}/api/${name}/health`))
    told.push(`${name} ${await answer.text()}`)
  }
  // Not awaited, because a silent service gives no answer and the test would wait until it times
  // out.
  void ask('sites')
  await Promise.all(['security', 'assets', 'inventory'].map(ask))
  // Security was slowed down and therefore comes last although it was asked first. Sites is
  // absent, and the requests needed no token.
  expect(told).toEqual(['assets {"healthy":false}', 'inventory {"healthy":true}', 'security {"healthy":true}'])
})

it('makes reports of its own records alone, and keeps no tokens with those that it mails', async () => {
  const call = await as('maya.okafor')
  // Whatever is passed in replaces the defaults as a whole, so other configurations also remove
  // the recipients.
  const create = (more: object) => {
    const configurations = { DeliveryMethod: 'Email', Recipients: '["ana@fleet.example"]' }
    const asked = { reportName: 'Sites', reportFormat: 'Json', reportRequest: `${origin}/api/sites/sites` }
    return call('POST', 'reports/reportfiles/create', { body: { ...asked, configurations, ...more } })
  }
  const atOnce = { configurations: { DeliveryMethod: 'DirectReturn' } }
  // A direct report holds the same data as the list that it was asked to read.
  expect((await create(atOnce)).data).toEqual((await call('GET', 'sites/sites')).data)
  // Another host, a file and an address without a host are all refused, since none of them names
  // records of this service.
  for (const reportRequest of ['http://other.localhost/api/sites/sites', 'file:///etc/passwd', '/api/sites/sites']) {
    expect((await create({ ...atOnce, reportRequest })).status).toBe(400)
  }

  const weekly = { $type: 'VantrelSystems.Schedules.ScheduleTypes.WeekSchedule, Schedules', StartDate: '2027-01-04' }
  const scheduled = (scheduleData: object) =>
    create({ isScheduledReport: true, refreshToken: 'secret', scheduleData: JSON.stringify(scheduleData) })
  // The schedule lacks its interval and its days here. With both added, the same request is
  // accepted.
  expect((await scheduled(weekly)).status).toBe(400)
  expect((await scheduled({ ...weekly, Interval: 1, IncludedDays: 1 })).status).toBe(200)
  const { data: kept } = await call('GET', 'reports/reportfiles')
  // Just the accepted schedule is kept, so direct reports and refused requests leave nothing
  // behind.
  expect(kept).toHaveLength(1)
  expect(JSON.stringify(kept)).not.toContain('secret')
})

describe('related records', () => {
  // A card describes related records in two places, as blocks among its views and as a list of
  // relationships. Both are brought together, and views without a relationship add nothing.
  const relationshipsOf = async (call: Awaited<ReturnType<typeof as>>, card: string) => {
    const { data } = await call('GET', `uimanagement/cards/view-${card}`)
    const blocks = data.views.flatMap(({ relationship = [] }) => relationship)
    return [...blocks, ...Object.values<(typeof blocks)[0]>(data.relationships)]
  }

  it.each([
    ['work-order-details', 'workOrderId', 59],
    ['work-request-details', 'workRequestId', 59],
    ['work-estimate-details', 'workEstimateId', 1],
    ['checklist-details', 'interactiveListId', 1],
    ['task-details', 'taskId', 8],
    ['asset-details', 'assetId', 2],
  ])('of %s are found as the card describes them', async (card, key, id) => {
    const call = await as('maya.okafor')
    const relationships = await relationshipsOf(call, card)
    expect(relationships.length).toBeGreaterThan(0)
    for (const { title, model, foreignKey, defaults, details } of relationships) {
      const { service, resource } = (await call('GET', `uimanagement/schema/${model}`)).data
      const path = defaults.url?.slice(1).replace(`@${key}`, id) ?? `${service}/${resource}`
      const filter = { logic: 'and', filters: [{ field: foreignKey, operator: 'eq', value: id }] }
      // The filter and the amount come after the card's operation and replace what it says about
      // them.
      const { data } = await call('GET', path, { query: { ...defaults.operation, filter, amount: 50 } })
      // The title is shown when the check fails and tells which relationship was empty.
      expect(data.length, title).toBeGreaterThan(0)
      // The card that opens a related record has to exist too.
      expect((await call('GET', `uimanagement/cards/card-${details.view}`)).status).toBe(200)
    }
  })

  it('begin with a task when a work request joins a work order', async () => {
    const call = await as('theo.lindqvist')
    const body = {
      description: 'Horn is silent',
      assetId: 3,
      workOrderId: 1,
      dispositionId: 1,
      priorityId: 2,
      timeReported: '2026-03-05',
    }
    // Only the work request is created here, already with its work order.
    const { workRequestId } = (await call('POST', 'maintenance/workrequests/create', { body })).data
    const query = { filter: { filters: [{ field: 'workRequestId', operator: 'eq', value: workRequestId }] } }
    // Exactly one task has to be there, named after the description of the request.
    expect((await call('GET', 'maintenance/tasks', { query })).data).toMatchObject([{ name: 'Horn is silent' }])
  })
})

it('knows which parts a task can use, and which were fitted to its asset before', async () => {
  const call = await as('theo.lindqvist')
  const query = {
    amount: 100,
    filter: { logic: 'and', filters: [{ field: 'disposition.status.name', operator: 'eq', value: 'Active' }] },
    orderBy: [{ field: 'part.manufacturerIdentifier', dir: 'ASC' }],
    expands: [{ name: 'Part', expands: [{ name: 'Manufacturer' }, { name: 'Measure.MeasureType' }] }],
  }
  // This address takes the whole query as base64 of its JSON, next to the id of the task.
  const read = async (taskId: number, more = '') => {
    const operation = btoa(JSON.stringify(query))
    return (await call('GET', `maintenance/taskpartusages/usableparts?taskid=${taskId}${more}&operation=${operation}`))
      .data
  }
  // Starts from a part that was really used, so its task is known to have at least one fitted
  // part.
  const usage = (await call('GET', 'maintenance/taskpartusages')).data[0]
  const all = await read(usage.taskId)
  const fitted = await read(usage.taskId, '&fetchassetparts=true')
  // Shows that expands may be nested and may also use a path with a dot.
  expect(all[0]).toMatchObject({ partId: expect.any(Number), part: { measure: { measureType: expect.any(Object) } } })
  // Looking only at what the asset has had before must narrow the choice, and still include the
  // part just used.
  expect(fitted.length).toBeLessThan(all.length)
  expect(fitted).toContainEqual(expect.objectContaining({ partId: usage.partId }))
})

it('says which records can be filled in together with a new one, and which a template brings', async () => {
  const call = await as('alice.novak')
  const { templateApplicableProperties } = (await call('GET', 'entities/entities/gettemplatemetadata/1')).data
  // The assignments of people to an asset count as a property of the asset, with a collection as
  // its type.
  expect(templateApplicableProperties).toContainEqual(
    expect.objectContaining({
      entityPropertyName: 'PersonsAssets',
      fieldType: expect.objectContaining({ dataType: expect.objectContaining({ typeDescription: 'Collection' }) }),
    }),
  )
  const templates = (await call('GET', 'entities/templates')).data
  const { templateId } = templates.find(({ templateName = '' }) => templateName === 'Emergency Vehicle')
  const { personsAssets } = (await call('GET', `assets/assets/default/${templateId}`)).data
  // The template brings one assignment along. It is not stored yet, as its id 0 shows, and it
  // carries the metadata for its own fields.
  expect(personsAssets).toMatchObject([{ personsAssetsId: 0, editMetadata: expect.any(Array) }])
  // Without the schema of that name it would be lost.
  const schema = (await call('GET', 'uimanagement/schema/driver-assignment')).data
  expect(schema).toMatchObject({ service: 'personnel', resource: 'personsassets' })
})

it.each([
  ['personnel/timesegments', { timeManagerId: 1, startTime: '2026-03-05T10:00Z', endTime: '2026-03-05T09:00Z' }],
  // Somebody who is at work on something else.
  ['personnel/timesegments', { timeManagerId: 4, startTime: '2026-03-05T10:00Z' }],
  ['assets/assetassociations', { assetId: 3, parentAssetId: 3 }],
])('refuses what makes no sense: %s %o', async (resource, body) => {
  const call = await as('maya.okafor')
  // The first period ends an hour before it starts, and the last asset would be its own parent.
  expect((await call('POST', `${resource}/create`, { body })).status).toBe(400)
})

it('takes up a feature with all that it brings', async () => {
  // Brings a kind, a list and details for it, an action of its own and a first record, so that
  // each part of a feature is tried once.
  const reminders: Feature = {
    kinds: [
      kind('Reminder', 'maintenance', 'reminders', {
        schema: 'reminder-list-item',
        references: referTo('Asset', 'Person'),
        fields: { name: text('Name') },
      }),
    ],
    cards: [
      listCard({
        name: 'reminders-list',
        title: 'Reminders',
        for: everyone,
        lists: 'Reminder',
        orderBy: 'name',
        actions: [{ action: 'Postpone', entityId: 'assetId' }],
      }),
      detailsCard({
        for: everyone,
        shows: 'Reminder',
        steps: ['Waiting'],
        related: [{ lists: 'Reminder', by: 'assetId', orderBy: 'name', opens: 'personnel-details', key: 'personId' }],
        blocks: [{ name: 'Calendar', title: 'When' }],
        commands: [{ name: 'Dismiss' }],
        expands: ['Asset.Site'],
      }),
    ],
    actions: { 'GET maintenance/reminders/next': ({ fleet }) => fleet.records.all('Reminder')[0] },
    // Fills in after the rooms have added theirs, as it needs an asset to refer to.
    fill: ({ all, add }) => void add('Reminder', { name: 'Wash', assetId: all('Asset')[0].assetId }),
  }
  // Replaces the service from beforeEach. This has to happen before signing in, because the caller
  // is bound to the service that it is given.
  service = createService(join(rooms, reminders))
  const call = await as('dana.reyes')
  const schema = 'reminder-list-item'

  // The path would otherwise be read as a record with the id 'next'; the action registered for it
  // answers instead.
  expect((await call('GET', 'maintenance/reminders/next')).data).toMatchObject({ name: 'Wash', assetId: 1 })
  expect((await call('GET', `uimanagement/schema/${schema}`)).data.name).toBe(schema)
  // Actions of a list card arrive in the part of the view meant for phones.
  expect((await call('GET', 'uimanagement/cards/view-reminders-list')).data).toMatchObject({
    schema,
    mobile: { actions: [{ action: 'Postpone', entityId: 'assetId' }] },
  })
  // The steps become a stepper that stands before the feature's own block. The related list
  // appears under its title, with the card it opens as the view and its key as the content id.
  expect((await call('GET', 'uimanagement/cards/view-reminder-details')).data).toMatchObject({
    schema,
    data: { operation: { expands: [{ name: 'Asset.Site' }] } },
    views: [{ name: 'DispositionStepper', schema }, { name: 'Calendar' }],
    commands: [{ name: 'Dismiss' }],
    relationships: { Reminders: { model: schema, details: { view: 'personnel-details', contentId: 'personId' } } },
  })
})
