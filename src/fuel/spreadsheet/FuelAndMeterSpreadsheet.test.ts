/*
 * Mounts the page with different permissions to create records, and counts the columns that its
 * grid is given.
 */
import { shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useEntities } from '../../core/stores/entities'
import { useSecurity } from '../../core/stores/security'
import FuelAndMeterSpreadsheet from './FuelAndMeterSpreadsheet.vue'

/**
 * Declares `columns` as a prop so that the test can read what the page hands over.
 */
const DataGrid = { props: ['columns'], methods: { enterLastRow() {} }, template: '<i />' }

it.each([
  ['fuel and readings', ['fluidusages', 'meterreadings'], 12],
  ['readings', ['meterreadings'], 5],
  ['fuel', ['fluidusages'], 10],
  ['nothing', [], undefined],
])('offers fields to whoever may enter %s', (_, kinds, columns) => {
  // A fresh store for each case keeps permissions from leaking into the next.
  setActivePinia(createPinia())
  const entities = useEntities()
  vi.spyOn(entities, 'fetchEntity').mockResolvedValue(null)
  vi.spyOn(entities, 'entity').mockImplementation(({ resource = '' }) => {
    const names = { entityName: '', friendlyName: '', service: '', resource, primaryKey: '' }
    // Has to match the names given to setUserPermissions below, such as 'Create fluidusages'.
    return { entityId: 1, ...names, createPermissionName: `Create ${resource}` }
  })
  useSecurity().setUserPermissions(kinds.map((kind) => ({ name: `Create ${kind}`, permissionTypeId: 1 })))
  const page = shallowMount(FuelAndMeterSpreadsheet, { global: { stubs: { DataGrid } } })
  const grid = page.findComponent(DataGrid)
  // Without any permission there must be no grid at all, which is not the same as a grid without
  // columns.
  expect(grid.exists() ? grid.props('columns').length : undefined).toBe(columns)
})
