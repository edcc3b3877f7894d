import { cardsFor } from '../../definitions/card.ts'
import { isAllowed, type Role, upperFirst } from '../../definitions/kind.ts'
import type { Fleet } from '../../fleet.ts'

/** What people may do beside changing records and opening cards. */
const actionPermissions: Record<string, Role[]> = {
  PrintBarcodes: ['technician', 'clerk', 'manager', 'administrator'],
  VantrelWebApiDocumentation: ['administrator'],
  AllowModificationOfVsnsEntries: ['administrator'],
}

const permission = (permissionTypeId: number) => (name: string) => ({ name, permissionTypeId })

export const permissionsOf = (role: Role, { cards, records: { kinds } }: Fleet) => {
  const objects = kinds.flatMap((kind) => {
    const changes = (['create', 'update', 'delete'] as const).filter((change) => isAllowed(kind, change, role))
    const rights = kind.readers.includes(role) ? ['read', ...changes] : changes
    return rights.map((change) => `${kind.name}Objects-${upperFirst(change)}`)
  })
  const actions = Object.keys(actionPermissions).filter((name) => actionPermissions[name].includes(role))
  return [...objects.map(permission(1)), ...actions.map(permission(2)), ...cardsFor(role, cards).map(permission(3))]
}
