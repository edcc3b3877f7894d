/*
 * Answers what the client asks about itself and its user: schemas, cards, menus and permissions
 * from the definitions, and entities, custom values and settings from the fleet's records. A key
 * is a method and a path, whose ":name" or ":id" arrives in place. Both settings actions start
 * from one list sorted by scope: the summary filters it, the other takes its first match.
 */
import { asRecords, type Call } from '../call.ts'
import { keepCustomValue } from '../customFields.ts'
import { cardDefinition, detailsName } from '../definitions/card.ts'
import { schemaOf } from '../definitions/describe.ts'
import { kebab, type Kind } from '../definitions/kind.ts'
import { cards, cardsFor, kinds, menuEntries, permissionsOf } from '../definitions/rooms.ts'
import { Refusal } from '../http.ts'
import type { Row } from '../query.ts'
import { list } from '../resources.ts'

/**
 * Turns a missing definition into a 404 and narrows the type, so the caller can use the result
 * straight away.
 */
const found = <Thing>(thing: Thing | undefined, name: string) => {
  if (!thing) throw new Refusal(404, `The service knows no "${name}".`)
  return thing
}

/** The scopes of settings, the most particular first. */
const scopes = ['User', 'Site', 'Organizational Unit', 'Customer', 'Vantrel']

const settingsByScope = ({ fleet: { records } }: Call) => {
  const scopeOf = (setting: Row) => String(records.find('SettingType', setting.settingTypeId)?.type)
  // User ranks 0 and Site 1, so sorting upwards puts the more particular setting first;
  // getapplicable relies on that.
  const rank = (setting: Row) => scopes.indexOf(scopeOf(setting))
  return records
    .all('Setting')
    .toSorted((one, other) => rank(one) - rank(other))
    .map((setting) => ({ setting, scope: scopeOf(setting) }))
}

export const systemActions: Record<string, (call: Call) => unknown> = {
  'GET uimanagement/schema/:name': ({ place: { name } }) => {
    // A kind with neither fields nor columns has nothing to describe and counts as unknown, which
    // gives a 404.
    const isWanted = (kind: Kind) =>
      kebab(kind.name) === name && Object.keys({ ...kind.fields, ...kind.columns }).length > 0
    return schemaOf(found(kinds.find(isWanted), name), kinds)
  },
  // "card-" and a card's name give the whole card, "view-" only what it shows.
  'GET uimanagement/cards/:name': ({ place }) => {
    // "card-assets" and "view-assets" both look for "assets"; the full name is read again below to
    // choose the form.
    const name = place.name.replace(/^(card|view)-/, '')
    const card = found(
      cards.find((card) => card.name === name),
      name,
    )
    return place.name.startsWith('view-') ? card.view(kinds) : cardDefinition(card, kinds)
  },
  'GET uimanagement/navigation': () => menuEntries,
  'GET uimanagement/navigationpermissions': () =>
    cards.map(({ name }) => ({ name, card: [name], action: [], object: [] })),

  // A message about a record leads to its details: it is no use to those who can't open them.
  'GET entities/entities': (call) => {
    // Entities are copied with the flag narrowed for this role, so the stored ones keep their own
    // value for other callers.
    const opened = cardsFor(call.account.role)
    const entities = call.fleet.records.all('Entity').map((entity) => ({
      ...entity,
      isNotificationAllowed: entity.isNotificationAllowed && opened.includes(detailsName(String(entity.friendlyName))),
    }))
    return list('Entity', call, entities)
  },
  'GET entities/entities/gettemplatemetadata/:id': ({ fleet: { records }, place }) => ({
    templateApplicableProperties: records
      .all('EntityProperty')
      .filter(({ entityId }) => String(entityId) === place.id)
      .map((property) => records.present('EntityProperty', property, 'FieldType.DataType')),
  }),
  'POST entities/entitycustomfieldvalues/updatelist': (call) => {
    const { records } = call.fleet
    return asRecords(call.body).map(({ customFieldId, referencedEntityId, value }) => {
      const kept = keepCustomValue(records, customFieldId, referencedEntityId, value)
      if (!kept) throw new Refusal(400, 'There is no such record or custom field.')
      return records.present('EntityCustomFieldValue', kept, 'CustomField.FieldType.DataType')
    })
  },

  'GET security/users/currentuserandperson': ({ account: { role, user, person } }) => ({
    person,
    user,
    permissions: permissionsOf(role),
  }),

  // Screens take the first setting of a key: another person's must not be among them.
  'GET settings/settings/summary': (call) =>
    list(
      'Setting',
      call,
      settingsByScope(call)
        .filter(({ setting, scope }) => scope !== 'User' || setting.referencedEntityId === call.account.personId)
        .map(({ setting }) => setting),
    ),
  'GET settings/settings/getapplicable': (call) => {
    const { searchParams } = call.url
    const owner: Record<string, string | null> = {
      Site: searchParams.get('siteId'),
      'Organizational Unit': searchParams.get('ouId'),
    }
    // A Site setting applies just to the site in the query: with siteId=7, one for site 8 is
    // passed over, and without siteId they all are, as no text equals null. Units work the same
    // way. User settings never apply here; the wider scopes hold for everybody.
    const applies = ({ setting, scope }: { setting: Row; scope: string }) =>
      setting.key === searchParams.get('key') &&
      (scope in owner ? String(setting.referencedEntityId) === owner[scope] : scope !== 'User')
    // The first match is the most particular: a Site setting wins over an Organizational Unit's
    // with the same key.
    return settingsByScope(call).find(applies)?.setting
  },

  'POST documentation/session': ({ url }) => ({ url: `${url.origin}/sample/documentation` }),
}
