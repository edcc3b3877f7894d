/*
 * Checks how a filter is judged against a record on the device, and how conditions get their
 * values from records. The two tables try single conditions on one shared item. The tests after
 * them cover nested groups and the filling of sourceValue.
 */
import { expect, it, vi } from 'vitest'
import { dataItemContains, FilterHelper } from './recordFilter'

const item = {
  count: 5,
  name: 'Oil change',
  none: null,
  asset: { id: 1 },
  due: new Date('2024-01-01T00:00:00Z'),
  later: new Date('2999-01-01T00:00:00Z'),
  lines: [{ part: { type: 'Fuel' } }, { part: { type: 'Fuel' } }],
}

// Null and absent are kept apart: only a member that is there and null passes isnull, so a path
// that leads on through null fails it. Equality is strict, so 5 is not '5'. An operator that the
// switch doesn't know never holds.
it.each([
  ['none', 'isnull', undefined, true],
  ['absent', 'isnull', undefined, false],
  ['none.name', 'isnull', undefined, false],
  ['absent', 'isnotnull', undefined, true],
  ['none', 'isnotnull', undefined, false],
  ['count', 'eq', 5, true],
  ['count', 'eq', '5', false],
  ['asset.id', 'neq', 2, true],
  ['due', 'isbeforetoday', undefined, true],
  ['later', 'isbeforetoday', undefined, false],
  ['absent', 'isbeforetoday', undefined, false],
  ['name', 'contains', 'change', true],
  ['name', 'contains', 'Change', false],
  ['count', 'contains', 5, false],
  ['count', 'unheard-of', 5, false],
])('%s %s %s: %s', (field, operator, value, holds) => {
  expect(dataItemContains(item, { filters: [{ field, operator, value }] })).toBe(holds)
})

// The value at the end of property must equal the given one in each element. The asset is an
// object and no list, so it fails whatever the value.
it.each([
  ['lines', 'Fuel', true],
  ['lines', 'Part', false],
  ['asset', 'Fuel', false],
])('looks at each element of %s for %s: %s', (field, value, holds) => {
  const condition = { field, operator: 'eacharrayitemcontains', property: 'part.type', value }
  expect(dataItemContains(item, { filters: [condition] })).toBe(holds)
})

it('joins conditions and groups by the logic', () => {
  const right = { field: 'count', operator: 'eq', value: 5 }
  const wrong = { field: 'count', operator: 'eq', value: 6 }
  // With no entries, every gives true and some gives false, so an empty "and" holds and an empty
  // "or" does not.
  expect(dataItemContains(item, { logic: 'and', filters: [] })).toBe(true)
  expect(dataItemContains(item, { logic: 'or', filters: [] })).toBe(false)
  // The outer filter names no logic and so joins by "and"; the inner "or" holds through its second
  // entry.
  expect(dataItemContains(item, { filters: [right, { logic: 'or', filters: [wrong, right] }] })).toBe(true)
  expect(dataItemContains(item, { filters: [right, wrong] })).toBe(false)
})

it('fills conditions from the record, else from the related record, else leaves them', () => {
  const from = (sourceValue: string) => ({ field: 'id', operator: 'eq', sourceValue })
  // The record gives siteId as 1. It has no assetId, so the related record gives 2. The 0 found
  // for zero counts as empty, and that condition keeps its sourceValue.
  const filter = { logic: 'and', filters: [from('siteId'), { logic: 'or', filters: [from('assetId'), from('zero')] }] }

  expect(FilterHelper.updateFilterSourceValues(filter, { siteId: 1, zero: 0 }, { assetId: 2 })).toEqual({
    logic: 'and',
    filters: [
      { field: 'id', operator: 'eq', value: 1 },
      { logic: 'or', filters: [{ field: 'id', operator: 'eq', value: 2 }, from('zero')] },
    ],
  })
  // Values are filled into a deep copy, so the same filter can serve for another record.
  expect(filter.filters[0]).toEqual(from('siteId'))
})

it('leaves the filter alone without a record', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const filter = { filters: [{ field: 'id', operator: 'eq', sourceValue: 'siteId' }] }
  expect(FilterHelper.updateFilterSourceValues(filter, null)).toBe(filter)
  expect(log).toHaveBeenCalledWith('TypeError: Cannot update sourceValues of null')
})
