/*
 * Checks permission lookups with one held permission of each type, 1, 2 and 3, and a navigation
 * entry “people” that lists an object and a card permission.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useSecurity } from './security'

beforeEach(() => {
  setActivePinia(createPinia())
  useSecurity().setUserPermissions([
    { name: 'PersonObjects-Read', permissionTypeId: 1 },
    { name: 'PrintBarcodes', permissionTypeId: 2 },
    { name: 'asset-cost-summary', permissionTypeId: 3 },
  ])
  useSecurity().navigationPermissions = [{ name: 'people', object: ['PersonObjects-Read'], card: ['people-card'] }]
})

it('tells the types of permission apart', () => {
  const security = useSecurity()
  expect(security.hasPermission('PrintBarcodes')).toBe(true)
  expect(security.hasActionPermission('PrintBarcodes')).toBe(true)
  expect(security.hasObjectPermission('PrintBarcodes')).toBe(false)
  expect(security.hasCardPermission('printbarcodes')).toBe(false)
})

// “people” stays shut by card because `people-card` is not held. `asset-cost-summary` has no entry
// and opens all the same, as a held card permission of that very name is enough. For objects and
// actions the permission's own name opens nothing.
it.each([
  ['object', 'people', true],
  ['card', 'people', false],
  ['object', 'PersonObjects-Read', false],
  ['card', 'asset-cost-summary', true],
  ['action', 'PrintBarcodes', false],
] as const)('opens by %s permission the entry %s: %s', (type, name, opens) => {
  const security = useSecurity()
  const held = {
    object: security.objectPermissions,
    action: security.actionPermissions,
    card: security.cardPermissions,
  }
  expect(security.permissionsMatch(type, held[type], name)).toBe(opens)
})
