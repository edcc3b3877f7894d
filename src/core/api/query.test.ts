/*
 * Checks how queries are narrowed, cleared of a field and resolved for a record and a person.
 * Plain objects go through the helpers and the resulting operations are compared, so no service is
 * called. The expectations also settle ownership: addFilter hands back the very operation it
 * changed, while narrow and resolveOperation must leave theirs as it was.
 */
import { expect, it } from 'vitest'
import type { QueryOperation } from '../types'
import { addFilter, addFilters, asListed, narrow, removeFilter, resolveOperation, withExpands } from './query'
import { dataItemContains } from './recordFilter'

const is = (field: string, value: unknown) => ({ field, operator: 'eq', value })
/**
 * Several tests share this group, so a helper that changed it in place would spoil later ones too.
 */
const either = { logic: 'or', filters: [is('name', 'x'), is('code', 'x')] }

it('replaces the conditions on a field, and keeps groups', () => {
  const operation: QueryOperation = {}
  addFilter(operation, 'siteId', 'eq', 1)
  addFilters(operation, [is('assetId', 2)])
  // A group has no field of its own, so the next addFilter on siteId keeps it whole and drops only
  // the plain condition with the value 1.
  operation.filter?.filters.push(either)

  expect(addFilter(operation, 'siteId', 'eq', 3)).toBe(operation)
  expect(operation.filter).toEqual({ logic: 'and', filters: [is('assetId', 2), either, is('siteId', 3)] })
})

it('never widens an "or" filter by adding to it', () => {
  const shared: QueryOperation = { page: 2, filter: either }
  const narrowed = narrow(shared, [is('siteId', 1)])
  // The group already asks about name, yet it stays: only plain conditions at the top level are
  // replaced.
  const added = addFilter({ filter: either }, 'name', 'eq', 'y')

  expect(narrowed).toEqual({ page: 2, filter: { logic: 'and', filters: [either, is('siteId', 1)] } })
  expect(added.filter).toEqual({ logic: 'and', filters: [either, is('name', 'y')] })
  expect(shared).toEqual({ page: 2, filter: { logic: 'or', filters: [is('name', 'x'), is('code', 'x')] } })
})

// The "or" without entries must vanish, because as an entry beside siteId it would hold for no
// record.
it.each([undefined, {}, { filter: { logic: 'or', filters: [] } }])(
  'narrows %j, which asks for nothing yet',
  (query) => {
    expect(narrow(query, [is('siteId', 1)])).toEqual({ filter: { logic: 'and', filters: [is('siteId', 1)] } })
  },
)

it('removes a field at every depth, with the groups that are then empty', () => {
  // The inner "and" loses its only condition and goes, which empties the outer "or", so that goes
  // too.
  const onlyName = { logic: 'or', filters: [is('name', 'x'), { logic: 'and', filters: [is('name', 'y')] }] }
  const operation = { filter: { logic: 'and', filters: [onlyName, either, is('name', 'z')] } }
  expect(removeFilter(operation, 'name').filter).toEqual({
    logic: 'and',
    filters: [{ logic: 'or', filters: [is('code', 'x')] }],
  })
})

it('fills a query from the record and the person, and leaves the definition as it was', () => {
  const definition = {
    filter: {
      logic: 'and',
      filters: [
        { field: 'site_siteId', operator: 'eq', sourceValue: 'siteId' },
        { logic: 'or', filters: [is('work_order_assignedTo', '@personId'), is('name', 'a_b')] },
      ],
    },
  }
  const before = structuredClone(definition)

  // Only field names get dots in place of "_"; the value a_b stays.
  expect(resolveOperation(definition, { siteId: 4 }, null, { personId: 7 }).filter?.filters).toEqual([
    is('site.siteId', 4),
    { logic: 'or', filters: [is('work.order.assignedTo', 7), is('name', 'a_b')] },
  ])
  expect(definition).toEqual(before)
})

it('knows custom fields, whose names hold a "_", also when a saved query has made a path of them', () => {
  const schema = { properties: { 'site.name': {}, Tire_Size: {} } }
  // Both spellings are compared with "_" for ".", so Tire.Size finds Tire_Size. The schema doesn't
  // know asset.Fuel_Type, which stays because it has dots already.
  const definition = {
    filter: { filters: [is('site_name', 'a'), is('Tire.Size', 'b'), is('asset.Fuel_Type', 'c')] },
    orderBy: [{ field: 'site_name' }, { field: 'Tire_Size' }],
    groupBy: [{ field: 'Tire.Size' }],
  }
  const { filter, orderBy, groupBy } = resolveOperation(definition, null, null, null, schema)
  expect(filter?.filters).toEqual([is('site.name', 'a'), is('Tire_Size', 'b'), is('asset.Fuel_Type', 'c')])
  expect(orderBy).toEqual([{ field: 'site.name' }, { field: 'Tire_Size' }])
  expect(groupBy).toEqual([{ field: 'Tire_Size' }])
})

it('asks for nobody, not for everybody, when the person is unknown', () => {
  // An unknown person must replace the placeholder with null, and the condition must remain:
  // without it, the filter would match every record.
  const { filter } = resolveOperation({ filter: { filters: [is('personId', '@personId')] } }, {}, {}, null)
  expect(filter?.filters).toEqual([is('personId', null)])
  expect(filter && dataItemContains({ personId: 1 }, filter)).toBe(false)
})

it('brings the related records that a list shows, whatever else a stored query asks for', () => {
  const own = { expands: [{ name: 'Part' }, { name: 'Site' }] }
  const names = (query: QueryOperation) => withExpands(query, own).expands?.map(({ name }) => name)
  expect(names({})).toEqual(['Part', 'Site'])
  // Part is named by both and comes once; the query's own names stay in front.
  expect(names({ expands: [{ name: 'Manufacturer' }, { name: 'Part' }] })).toEqual(['Manufacturer', 'Part', 'Site'])
})

it('keeps the order of a list where a query has none', () => {
  const [byName, bySite] = ['name', 'site'].map((field) => [{ field, dir: 'asc' }])
  // An empty orderBy counts as none.
  expect(asListed({ orderBy: [] }, { orderBy: byName }).orderBy).toEqual(byName)
  expect(asListed({ orderBy: bySite }, { orderBy: byName }).orderBy).toEqual(bySite)
})
