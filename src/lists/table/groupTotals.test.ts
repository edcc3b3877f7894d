/*
 * Runs one group through `groupTitle` and `groupTotals`, with finished and unfinished totals side
 * by side, and compares the texts that come out.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import type { Schema } from '../../core/schema'
import { groupTitle } from '../../screens/rows/groupTitle'
import { groupTotals } from './groupTotals'

const schema: Schema = {
  name: 'cost',
  properties: {
    'asset.name': { title: 'Asset' },
    year: { title: 'Year', type: 'number', format: 'n' },
    cost: { title: 'Cost', type: 'number', format: 'n2' },
  },
}

it('says what the rows of a group have in common, and what they add up to', () => {
  setActivePinia(createPinia())
  // The last three yield nothing: one lacks its aggregate, one is a sum without a field, one has
  // no column.
  const aggregates = [
    { title: null, aggregate: 'sum', field: 'cost', column: 'cost' },
    { title: 'Highest', aggregate: 'max', field: 'cost', column: 'cost' },
    { title: null, aggregate: 'count', field: null, column: 'asset_name' },
    { title: null, aggregate: null, field: 'cost', column: 'year' },
    { title: null, aggregate: 'sum', field: null, column: 'year' },
    { title: null, aggregate: 'sum', field: 'cost', column: null },
  ]
  const groupBy = [{ field: 'asset_name', aggregates }, { field: 'year' }]
  // A figure stands under the title of its total, or under its column where it has no title.
  const group = {
    key: { assetname: 'Truck 7', Year: 2026 },
    aggregates: { cost: 1234.5, Highest: 900, asset_name: 12, year: 25 },
    items: [],
  }
  expect(groupTitle(group.key, groupBy, schema)).toBe('Asset: Truck 7, Year: 2026')
  // Both figures of `cost` share one place. The count has no field and so no format, which leaves
  // 12 plain.
  expect(groupTotals(group, groupBy, schema)).toEqual({ cost: '1,234.50, Highest 900.00', asset_name: 'count 12' })
})
