import { useSecurity } from './stores/security'
import type { Entity } from './types'

export const Permission = { READ: 'Read', CREATE: 'Create', UPDATE: 'Update', DELETE: 'Delete' } as const
type Kind = (typeof Permission)[keyof typeof Permission]

const permissionNames = (entity: Entity) => ({
  Read: entity.readPermissionName,
  Create: entity.createPermissionName,
  Update: entity.updatePermissionName,
  Delete: entity.deletePermissionName,
})

/** Whether the person holds the permission that the entity names, or one of those that go by the entity's own name. */
export function hasPermission(entity: Entity, kind: Kind) {
  const name = entity.entityName?.replace(/^Vantrel\./, '')
  const granting = [permissionNames(entity)[kind], `${name}Objects-${kind}`, `${name}s-${kind}`]
  return granting.some((permission) => !!permission && useSecurity().hasPermission(permission))
}

/** An entity that names no permission at all is open to everybody. */
const may = (kind: Kind) => (entity: Entity) =>
  Object.values(permissionNames(entity)).every((name) => !name) || hasPermission(entity, kind)

export const canCreate = may(Permission.CREATE)
export const canRead = may(Permission.READ)
export const canUpdate = may(Permission.UPDATE)
export const canDelete = may(Permission.DELETE)

/** Whether the person may save what a form shows: changes of a stored record, or a new one. */
export const canSave = (entity: Entity, isStored: boolean) => (isStored ? canUpdate : canCreate)(entity)
