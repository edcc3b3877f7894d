/*
 * Checks which permissions open an entity, for a person whose permissions the test puts into the
 * security store.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { canCreate, canDelete, canUpdate } from './permissions'
import { useSecurity } from './stores/security'
import type { Entity } from './types'

const workOrder: Entity = {
  entityId: 1,
  entityName: 'Vantrel.WorkOrder',
  service: 'maintenance',
  resource: 'workorders',
  friendlyName: 'Work Order',
  primaryKey: 'workOrderId',
}

it.each([
  ['WorkOrderObjects-Create', true],
  ['WorkOrders-Create', true],
  ['EditOrders', false],
])('lets who holds %s create work orders: %s', (name, allowed) => {
  setActivePinia(createPinia())
  useSecurity().setUserPermissions([{ name, permissionTypeId: 1 }])
  // No create permission is named, so only names built from "WorkOrder", without its prefix, can
  // grant it.
  const entity = { ...workOrder, readPermissionName: 'ReadOrders', updatePermissionName: 'EditOrders' }

  expect(canCreate(entity)).toBe(allowed)
  expect(canUpdate(entity)).toBe(name === 'EditOrders')
  // Naming some permissions closes the entity, and nothing held here grants deletion.
  expect(canDelete(entity)).toBe(false)
})

// An empty name counts as none.
it('opens an entity that names no permission to everybody', () => {
  setActivePinia(createPinia())
  expect(canDelete({ ...workOrder, deletePermissionName: '' })).toBe(true)
})
