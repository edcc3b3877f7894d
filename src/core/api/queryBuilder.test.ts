/*
 * Checks the two directions between stored queries and the filter editor, and the short notation
 * from which code builds operations. collapseFilters turns conditions into rows with lists of
 * values, and formatOperationForApi turns rows back into conditions and puts the sorting in order.
 * The central rule is that a query which passes through both must still mean the same.
 */
import { expect, it, vi } from 'vitest'
import type { QueryFilter, QueryOperation } from '../types'
import { deepCopy } from '../values'
import { QueryBuilder } from './queryBuilder'

const is = (field: string, value: unknown) => ({ field, operator: 'eq', value })

// The text is split at blanks and everything after the operator is joined again, so "Oil change"
// stays one value and then loses its quotation marks. Without a type, the value is read as a
// string.
it.each([
  ['assetId eq 12', 'Number', is('assetId', 12)],
  ['isActive eq TRUE', 'boolean', is('isActive', true)],
  ['name eq "Oil change"', undefined, is('name', 'Oil change')],
  ['disposition.status.name eq Open', undefined, is('disposition.status.name', 'Open')],
])('reads the condition %s', (text, type, condition) => {
  expect(QueryBuilder.buildFilter(text, type)).toEqual(condition)
})

it('gives a condition without a value as nulls, and says so in the log', () => {
  // The empty implementation keeps the expected message out of the test output.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(QueryBuilder.buildFilter('assetId eq')).toEqual({ field: null, operator: null, value: null })
  expect(log).toHaveBeenCalledWith('Filter string must contain a field, operator, and value')
})

it('builds whole operations', () => {
  const either: QueryFilter = { logic: 'or', filters: [is('a', 1)] }
  expect(
    QueryBuilder.build({
      filter: { logic: 'or', filters: [{ number: 'assetId eq 12' }, either] },
      groupBy: [['name'], ['code', 'desc']],
      expands: ['Asset.Site'],
    }),
  ).toEqual({
    page: 1,
    amount: 1000,
    filter: { logic: 'or', filters: [is('assetId', 12), either] },
    groupBy: [
      { field: 'name', dir: 'asc' },
      { field: 'code', dir: 'desc' },
    ],
    expands: [{ name: 'Asset.Site' }],
  })
  // A bare list of entries is joined by "and"; another logic needs the object form used above.
  expect(QueryBuilder.build({ filter: [{ string: 'name eq x' }] }).filter).toEqual({
    logic: 'and',
    filters: [is('name', 'x')],
  })
  expect(QueryBuilder.buildFilterFromProp('id', [1, 2])).toEqual({ logic: 'or', filters: [is('id', 1), is('id', 2)] })
})

/**
 * The editor's form of a condition: a logic beside a list of values is what tells a row from a
 * plain condition.
 */
const row = (field: string, value: unknown[]) => ({ ...is(field, value), logic: 'or' })

// Two values become a group, one value a plain condition, and none nothing at all. A group left
// without entries, like the "or" that holds only an empty row, goes as well. Alternate values are
// paired by position: North with 4, South with 5.
it('turns the rows of the editor into conditions at every depth', () => {
  const operation: QueryOperation = {
    filter: {
      logic: 'and',
      filters: [
        row('a', [1, 2]),
        { logic: 'and', filters: [row('b', [3]), row('c', [])] },
        { logic: 'or', filters: [row('c', [])] },
        { ...row('site', ['North', 'South']), alternateField: 'siteId', alternateValue: [4, 5] },
        row('d', []),
        row('e', [6]),
      ],
    },
  }
  const before = deepCopy(operation)

  expect(QueryBuilder.formatOperationForApi(operation).filter?.filters).toEqual([
    { logic: 'or', filters: [is('a', 1), is('a', 2)] },
    { logic: 'and', filters: [is('b', 3)] },
    {
      logic: 'or',
      filters: [
        { ...is('site', 'North'), alternateField: 'siteId', alternateValue: 4 },
        { ...is('site', 'South'), alternateField: 'siteId', alternateValue: 5 },
      ],
    },
    is('e', 6),
  ])
  // Formatting works on a copy, so the editor can go on with its rows.
  expect(operation).toEqual(before)
})

it('sorts by the groups first, under the names that the service knows', () => {
  const { orderBy } = QueryBuilder.formatOperationForApi(
    {
      filter: { logic: 'and', filters: [] },
      groupBy: [{ field: 'site_name', dir: 'asc' }],
      orderBy: [
        { field: 'site_name', dir: 'desc' },
        { field: 'assetNumber', dir: 'asc' },
        { field: 'Service_Area', dir: 'asc' },
      ],
    },
    { properties: { 'site.name': {}, assetNumber: {}, Service_Area: {} } },
  )
  // The group's ascending sort wins and the descending one on the same field is dropped. That
  // works because both names become site.name before they are compared.
  expect(orderBy).toEqual([
    { title: null, field: 'site.name', dir: 'asc' },
    { field: 'assetNumber', dir: 'asc' },
    { field: 'Service_Area', dir: 'asc' },
  ])
})

const from = (field: string, sourceValue: string) => ({ field, operator: 'eq', sourceValue })
const not = (field: string, value: unknown) => ({ field, operator: 'neq', value })

// Groups fit into a row only if their conditions share field, operator, alternate field and
// source, and their logic is the one that the operator implies: "and" for neq, "or" for eq. The
// others must pass through untouched. Merging siteId and homeSiteId, for example, would keep only
// the first source.
it.each<[string, QueryFilter['filters']]>([
  ['plain conditions', [is('a_b', 1), { field: 'c', operator: 'isnull', value: null }]],
  ['one of several values', [{ logic: 'or', filters: [is('a', 1), is('a', 2)] }]],
  ['an alternate field', [{ ...is('site', 'North'), alternateField: 'siteId', alternateValue: 4 }]],
  ['either of two fields', [{ logic: 'or', filters: [is('a.b', 1), is('c', 1)] }, is('d', 2)]],
  ['values that come from the record', [{ logic: 'or', filters: [from('a', 'siteId'), from('a', 'homeSiteId')] }]],
  ['none of several values', [{ logic: 'and', filters: [not('a', 1), not('a', 2)] }]],
  ['any value but one of several', [{ logic: 'or', filters: [not('a', 1), not('a', 2)] }]],
  ['groups in groups', [{ logic: 'or', filters: [is('a', 1), { logic: 'and', filters: [is('a', 2)] }] }]],
])('keeps the meaning of %s on the way through the editor', (_, filters) => {
  const operation: QueryOperation = { filter: { logic: 'and', filters: deepCopy(filters) } }
  // This changes the operation in place and returns nothing, so the next line formats the rows
  // just made.
  QueryBuilder.collapseFilters(operation)
  expect(QueryBuilder.formatOperationForApi(operation).filter).toEqual({ logic: 'and', filters })
})

it('shows one field with several values as one row', () => {
  const operation: QueryOperation = {
    filter: {
      filters: [
        is('site.name', 'x'),
        { logic: 'or', filters: [is('a.b', 1), is('a.b', 2)] },
        { logic: 'and', filters: [not('c', 1), not('c', 2)] },
        row('stored as a row', [1, 2]),
      ],
    },
  }
  QueryBuilder.collapseFilters(operation)
  // A row says "or" even when it excludes values. On the way back the logic comes from the
  // operator, so neq with 1 and 2 becomes an "and" again.
  const excluded = { ...row('c', [1, 2]), operator: 'neq' }
  // The entry stored as a row comes back as it is; wrapping it again would give a list within a
  // list.
  const rows = [row('site.name', ['x']), row('a.b', [1, 2]), excluded, row('stored as a row', [1, 2])]
  expect(operation.filter).toEqual({ logic: 'and', filters: rows })
})
