/*
 * Takes sort orders from columns to a query and back, with and without groups.
 */
import { expect, it } from 'vitest'
import type { Schema } from '../../core/schema'
import { sortingOf, withSorting } from './tableSorting'

/**
 * `Tire_Size` has an underscore of its own, so an underscore alone does not mark a related field.
 */
const schema: Schema = { name: 'cost', properties: { year: {}, 'asset.name': {}, Tire_Size: {} } }

it('names related fields and custom fields as the service knows them', () => {
  const sorting = [
    { id: 'asset_name', desc: true },
    { id: 'Tire_Size', desc: false },
  ]
  const query = withSorting({}, sorting, schema)
  expect(query.orderBy).toEqual([
    { field: 'asset.name', dir: 'desc' },
    { field: 'Tire_Size', dir: 'asc' },
  ])
  expect(sortingOf(query)).toEqual(sorting)
})

it('keeps groups first, and turns them round with their own column', () => {
  const grouped = { groupBy: [{ field: 'asset_name', dir: 'asc' }] }
  const byYear = withSorting(grouped, [{ id: 'year', desc: true }], schema)
  expect(sortingOf(byYear)).toEqual([
    { id: 'asset_name', desc: false },
    { id: 'year', desc: true },
  ])
  // The new order replaces the one by year. It names the column of the group, which therefore
  // turns and is listed once.
  expect(sortingOf(withSorting(byYear, [{ id: 'asset_name', desc: true }], schema))).toEqual([
    { id: 'asset_name', desc: true },
  ])
})
