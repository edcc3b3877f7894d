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

const objectRow = (kind: Kind, rights: Set<string>) => {
  const statuses = uses.map((use) => {
    const exists = use === 'read' || !kind.figures
    return [`${use}AssignmentStatus`, exists ? statusOf(rights.has(rightTo(use, kind))) : 'DoesntExist']
  })
  const description = kind.isOwn && 'Everybody may change their own.'
  return {
    name: kind.name,
    friendlyName: kind.title,
    permissionType: { name: 'Object' },
    updateDescription: description,
    ...Object.fromEntries(statuses),
  }
}

/** Everything that a security group can allow, each with whether this one does. */
export const permissionRows = (rights: Set<string>, { cards, records: { kinds } }: Fleet) => {
  const row = (type: string, name: string, friendlyName: string) => ({
    name,
    friendlyName,
    permissionType: { name: type },
    assignmentStatus: statusOf(rights.has(name)),
  })
  return [
    ...kinds.map((kind) => objectRow(kind, rights)),
    ...Object.keys(actionPermissions).map((name) => row('Action', name, spaced(name))),
    ...cards.map(({ name, title }) => row('Card', name, title)),
  ]
}

/** The names of the rights that such rows allow. */
export const rightsIn = (rows: Row[]) =>
  rows.flatMap((row) => {
    if (row.assignmentStatus) return row.assignmentStatus === 'Granted' ? [String(row.name)] : []
    const granted = uses.filter((use) => row[`${use}AssignmentStatus`] === 'Granted')
    return granted.map((use) => `${row.name}Objects-${upperFirst(use)}`)
  })
