import { cardsFor } from '../../definitions/card.ts'
import { isAllowed, type Role, upperFirst } from '../../definitions/kind.ts'
import type { Fleet } from '../../fleet.ts'

/** Screens ask for some rights by names of their own. */
const otherNames: Record<string, string> = { 'DocumentObjects-Delete': 'Documents-Delete' }

/** What people may do beside changing records and opening cards. */
const actionPermissions: Record<string, Role[]> = {
  PrintBarcodes: ['technician', 'clerk', 'manager', 'administrator'],
  VantrelWebApiDocumentation: ['administrator'],
  AllowModificationOfVsnsEntries: ['administrator'],
  AccessFuelImports: ['clerk', 'manager', 'administrator'],
}

const permission = (permissionTypeId: number) => (name: string) => ({ name, permissionTypeId })

export const permissionsOf = (role: Role, { cards, records: { kinds } }: Fleet) => {
  const rights = kinds.flatMap((kind) => {
    const changes = (['create', 'update', 'delete'] as const).filter((change) => isAllowed(kind, change, role))
    const allowed = kind.readers.includes(role) ? ['read', ...changes] : changes
    return allowed.map((change) => `${kind.name}Objects-${upperFirst(change)}`)
  })
  const actions = Object.keys(actionPermissions).filter((name) => actionPermissions[name].includes(role))
  const objects = rights.flatMap((name) => [name, otherNames[name] ?? []].flat())
  return [...objects.map(permission(1)), ...actions.map(permission(2)), ...cardsFor(role, cards).map(permission(3))]
}
