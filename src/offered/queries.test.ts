/*
 * Checks that sorting and prefixing change the very operation or filter passed in, including
 * conditions in nested groups.
 */
import { expect, it } from 'vitest'
import { equals } from '../core/api/query'
import type { QueryOperation } from '../core/types'
import { addPrefix, addSort } from './queries'

it('sorts by a field once', () => {
  const operation: QueryOperation = {}
  addSort(operation, 'name', 'asc')
  addSort(operation, 'code', 'asc')
  // Sorting by name again removes its earlier entry and appends the new one, so code moves to the
  // front.
  expect(addSort(operation, 'name', 'desc').orderBy).toEqual([
    { field: 'code', dir: 'asc' },
    { field: 'name', dir: 'desc' },
  ])
})

it('puts a prefix before the fields at every depth', () => {
  const filter = { logic: 'and', filters: [equals('name', 1), { logic: 'or', filters: [equals('site.name', 2)] }] }
  addPrefix(filter, 'asset')
  expect(filter.filters).toEqual([equals('asset.name', 1), { logic: 'or', filters: [equals('asset.site.name', 2)] }])
})
