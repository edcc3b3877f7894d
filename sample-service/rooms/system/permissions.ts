import { cardsFor } from '../../definitions/card.ts'
import { type Change, isAllowed, type Kind, type Role, spaced, upperFirst } from '../../definitions/kind.ts'
import type { Fleet } from '../../fleet.ts'
import type { Row } from '../../query.ts'
import { rightTo } from '../../rights.ts'

/** Screens ask for some rights by names of their own. */
const otherNames: Record<string, string> = {
  'DocumentObjects-Delete': 'Documents-Delete',
  'SettingObjects-Create': 'SiteSettings-Create',
  'SettingObjects-Update': 'SiteSettings-Update',
}

/** What people may do beside changing records and opening cards. */
const actionPermissions: Record<string, Role[]> = {
  PrintBarcodes: ['technician', 'clerk', 'manager', 'administrator'],
  VantrelWebApiDocumentation: ['administrator'],
  AllowModificationOfVsnsEntries: ['administrator'],
  AccessFuelImports: ['clerk', 'manager', 'administrator'],
}

const changes: Change[] = ['create', 'update', 'delete']
const uses = ['read', ...changes] as const

type Described = Pick<Fleet, 'cards'> & { records: Pick<Fleet['records'], 'kinds'> }

/** The names of the rights that the definitions give to people in this role. */
export const rightsOfRole = (role: Role, { cards, records: { kinds } }: Described) => {
  const objects = kinds.flatMap((kind) => {
    const allowed = changes.filter((change) => isAllowed(kind, change, role))
    return [...(kind.readers.includes(role) ? ['read' as const] : []), ...allowed].map((use) => rightTo(use, kind))
  })
  const actions = Object.keys(actionPermissions).filter((name) => actionPermissions[name].includes(role))
  return [...objects, ...actions, ...cardsFor(role, cards)]
}

/** The rights that somebody has, as screens ask for them. */
export const permissionsOf = (rights: Set<string>, { cards, records: { kinds } }: Fleet) => {
  const held = (permissionTypeId: number, names: string[]) =>
    names.filter((name) => rights.has(name)).map((name) => ({ name, permissionTypeId }))
  const objects = held(
    1,
    kinds.flatMap((kind) => uses.map((use) => rightTo(use, kind))),
  )
  const renamed = objects.flatMap(({ name, ...type }) =>
    otherNames[name] ? [{ name: otherNames[name], ...type }] : [],
  )
  const cardNames = cards.map(({ name }) => name)
  return [...objects, ...renamed, ...held(2, Object.keys(actionPermissions)), ...held(3, cardNames)]
}

const statusOf = (isGranted: boolean) => (isGranted ? 'Granted' : 'NotGranted')

/** Some things share a title: those also show their names. */
const namesFor = <Thing extends { name: string; title: string }>(things: Thing[]) => {
  const titles = things.map(({ title }) => title)
  const isShared = (title: string) => titles.indexOf(title) !== titles.lastIndexOf(title)
  return things.map((thing) => ({
    thing,
    friendlyName: isShared(thing.title) ? `${thing.title} (${spaced(thing.name)})` : thing.title,
  }))
}

/** Records that no form shows, and that nobody but administrators may change, are none of people's concern. */
const isKnown = ({ fields, may }: Kind) => Object.keys({ ...fields, ...may }).length > 0

/** Everything that a security group can allow, each with whether this one does. */
export const permissionRows = (rights: Set<string>, { cards, records: { kinds } }: Fleet) => {
  const objects = namesFor(kinds.filter(isKnown)).map(({ thing: kind, friendlyName }) => {
    const statuses = uses.map((use) => {
      const exists = use === 'read' || !kind.figures
      return [`${use}AssignmentStatus`, exists ? statusOf(rights.has(rightTo(use, kind))) : 'DoesntExist']
    })
    const updateDescription = kind.isOwn ? 'Everybody may change their own.' : ''
    const described = { name: kind.name, friendlyName, permissionType: { name: 'Object' }, updateDescription }
    return { ...described, ...Object.fromEntries(statuses) }
  })
  const row = (type: string, name: string, friendlyName: string) => ({
    name,
    friendlyName,
    permissionType: { name: type },
    assignmentStatus: statusOf(rights.has(name)),
  })
  return [
    ...objects,
    ...Object.keys(actionPermissions).map((name) => row('Action', name, spaced(name))),
    ...namesFor(cards).map(({ thing: { name }, friendlyName }) => row('Card', name, friendlyName)),
  ]
}

/** Each right that rows of permissions tell of, with whether they allow it. */
export const rightsIn = (rows: Row[]) => {
  const statuses = rows.flatMap((row): [string, unknown][] =>
    'assignmentStatus' in row
      ? [[String(row.name), row.assignmentStatus]]
      : uses.map((use) => [`${row.name}Objects-${upperFirst(use)}`, row[`${use}AssignmentStatus`]]),
  )
  return new Map(statuses.map(([name, status]) => [name, status === 'Granted']))
}
