/*
 * Joins the kinds and cards of the rooms and derives from them the menu and the permissions of a
 * role. permissionsOf draws on three sources: the rights that each kind grants, the named actions,
 * and the cards that cardsFor finds. A new kind or card therefore needs no permission entry of its
 * own.
 */
import { assetCards, assetKinds } from './assets.ts'
import { costCards, costKinds } from './costs.ts'
import { intakeCards, intakeKinds } from './intake.ts'
import { inventoryCards, inventoryKinds } from './inventory.ts'
import { isAllowed, type Role, upperFirst } from './kind.ts'
import { locationKinds } from './locations.ts'
import { maintenanceCards, maintenanceKinds } from './maintenance.ts'
import { maintenanceCodeKinds } from './maintenanceCodes.ts'
import { measureKinds } from './measures.ts'
import { peopleCards, peopleKinds } from './people.ts'
import { queryCards, queryKinds } from './queries.ts'
import { actionPermissions, systemCards, systemKinds } from './system.ts'
import { todayCards } from './today.ts'

/** Each room adds its kinds and cards here, its actions in `api.ts` and its sample records in `fleet.ts`. */
export const kinds = [
  ...systemKinds,
  ...queryKinds,
  ...locationKinds,
  ...peopleKinds,
  ...assetKinds,
  ...intakeKinds,
  ...maintenanceCodeKinds,
  ...measureKinds,
  ...inventoryKinds,
  ...maintenanceKinds,
  ...costKinds,
]
export const cards = [
  ...maintenanceCards,
  ...assetCards,
  ...inventoryCards,
  ...peopleCards,
  ...intakeCards,
  ...costCards,
  ...todayCards,
  ...queryCards,
  ...systemCards,
]

/**
 * Ordinals are given after the filter, so cards without a section leave no gaps, and the order of
 * the cards above is the order of the menu.
 */
export const menuEntries = cards
  .filter(({ section }) => section)
  .map(({ name, title, icon, section, favorite = false }, index) => {
    const entry = { id: name, name, title, icon, section, favorite }
    return { ...entry, mobile: true, browser: true, ordinal: index + 1 }
  })

/** The names of the cards that open for people in this role. */
export const cardsFor = (role: Role) => cards.filter((card) => card.for.includes(role)).map(({ name }) => name)

/**
 * The type comes first, so that each group of names can be mapped with its own: 1 for records, 2
 * for actions, 3 for cards.
 */
const permission = (permissionTypeId: number) => (name: string) => ({ name, permissionTypeId })

export const permissionsOf = (role: Role) => {
  // Reading depends on readers, apart from the three changes. A role that may read and update a
  // Person yields PersonObjects-Read and PersonObjects-Update.
  const objects = kinds.flatMap((kind) => {
    const changes = (['create', 'update', 'delete'] as const).filter((change) => isAllowed(kind, change, role))
    const rights = kind.readers.includes(role) ? ['read', ...changes] : changes
    return rights.map((change) => `${kind.name}Objects-${upperFirst(change)}`)
  })
  const actions = Object.keys(actionPermissions).filter((name) => actionPermissions[name].includes(role))
  return [...objects.map(permission(1)), ...actions.map(permission(2)), ...cardsFor(role).map(permission(3))]
}
