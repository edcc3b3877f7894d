/*
 * Checks when a query may be asked, and which field of the record holds it up.
 */
import { expect, it } from 'vitest'
import { isOkayToFetch, missingSource } from './optionQuery'

/**
 * It has no `value` key at all, which the lenient mode forgives. A `value` that is there but empty
 * fails in both modes.
 */
const missing = { field: 'siteId', operator: 'eq', sourceValue: 'siteId' }

it.each([
  ['no query', undefined, true, true],
  ['a value', { field: 'a', operator: 'eq', value: 1 }, true, true],
  ['an empty value', { field: 'a', operator: 'neq', value: 0 }, false, false],
  ['a value that is still missing', missing, false, true],
  ['another comparison', { field: 'a', operator: 'gt', value: 0 }, true, true],
  ['a group', { logic: 'or', filters: [missing] }, true, true],
])('tests whether a query with %s can be asked', (_, entry, strictly, leniently) => {
  const operation = entry && { filter: { logic: 'and', filters: [entry] } }
  expect(isOkayToFetch(operation)).toBe(strictly)
  expect(isOkayToFetch(operation, true)).toBe(leniently)
})

// The path "asset.partTypeId" waits for "assetId". With `assetId` 5 that field is filled, so the
// result is undefined although the asset has no part type.
it.each([
  ['siteId', {}, 'siteId'],
  ['asset.partTypeId', {}, 'assetId'],
  // Another asset wouldn't help.
  ['asset.partTypeId', { assetId: 5, asset: {} }, undefined],
])('names the field that a query for %s of %o waits for: %s', (sourceValue, record, expected) => {
  const filter = { logic: 'and', filters: [{ field: 'a', operator: 'eq', sourceValue }] }
  expect(missingSource({ filter }, record)).toBe(expected)
})
