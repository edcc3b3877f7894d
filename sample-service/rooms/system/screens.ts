/*
 * Tells the client what its screens consist of: the schema of a kind, a card, the menu and what
 * the signed-in person may do. The answers are worked out on request from the fleet's records and
 * cards and from the caller's rights. Names of schemas and cards that lead nowhere end in a 404
 * through one shared helper.
 */
import { cardDefinition, plainCard } from '../../definitions/card.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import type { Kind, Sources } from '../../definitions/kind.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { menuOf } from './menu.ts'
import { permissionsOf } from './permissions.ts'

const found = <Thing>(thing: Thing | undefined, name: string) => {
  if (!thing) throw new Refusal(404, `The service knows no "${name}".`)
  return thing
}

/**
 * Writes into the schema it is given and hands the same one back. A property with the bare format
 * "c" gets the decimal places from the setting: with the value 2 it becomes "c2", while other
 * formats stay as they are.
 */
const withDecimals = (schema: ReturnType<typeof schemaOf>, { all }: Sources) => {
  const { value } = all('Setting').find(({ key }) => key === 'Vantrel.Inventory.PartPricingDecimalPlaces') ?? {}
  for (const property of Object.values<Row>(schema.properties))
    if (property.format === 'c') property.format = `c${value}`
  return schema
}

/** How the client learns what it shows, and to whom. */
export const screens: Feature = {
  cards: [plainCard('entity-creation', 'New Record', 'CreateTemplatedEntity')],
  actions: {
    'GET uimanagement/schema/:name': ({ fleet, place: { name } }) => {
      const { kinds } = fleet.records
      // A kind with neither fields nor columns has nothing to describe, so its schema name is
      // answered with a 404 like an unknown one.
      const isWanted = ({ schema, fields, columns }: Kind) =>
        schema === name && Object.keys({ ...fields, ...columns }).length > 0
      return withDecimals(schemaOf(found(kinds.find(isWanted), name), kinds), fleet.records)
    },
    // "card-" and a card's name give the whole card, "view-" only what it shows.
    'GET uimanagement/cards/:name': ({ fleet, place }) => {
      const { kinds } = fleet.records
      // Takes off one leading prefix: "view-parts-list" becomes "parts-list". The name as it was
      // sent is still needed below to tell a view from a whole card.
      const name = place.name.replace(/^(card|view)-/, '')
      const card = found(
        fleet.cards.find((card) => card.name === name),
        name,
      )
      return place.name.startsWith('view-') ? card.view(kinds) : cardDefinition(card, kinds)
    },
    'GET uimanagement/navigation': ({ fleet }) => menuOf(fleet.cards),
    'GET uimanagement/navigationpermissions': ({ fleet }) =>
      fleet.cards.map(({ name }) => ({ name, card: [name], action: [], object: [] })),

    'GET security/users/currentuserandperson': ({ fleet, account: { rights, user, person } }) => ({
      person,
      user,
      permissions: permissionsOf(rights, fleet),
    }),
    'POST documentation/session': ({ url }) => ({ url: `${url.origin}/sample/documentation` }),
  },
}
