/*
 * Checks how field values are turned from stored text into values and back. The data types live in
 * a store, so each test gets a fresh Pinia.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { getObjectValueFromApi, setStringValueForApi } from './fieldValues'
import { useDataTypes } from './stores/dataTypes'

beforeEach(() => setActivePinia(createPinia()))

const text = { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' }
const number = { dataTypeId: 2, dataTypeName: 'System.Double', typeDescription: 'Numeric' }

// A type comes as an id or as a whole record; the same "12" stays text for type 1 and becomes a
// number for type 2.
it.each([
  ['12', 1, '12'],
  ['12', text, '12'],
  ['12', 2, 12],
  ['["a"]', 2, ['a']],
  ['no JSON', 2, 'no JSON'],
  ['true', null, true],
  [null, 2, null],
])('reads the stored value %s of type %j as %j', (stored, type, value) => {
  useDataTypes().items = [text, number]
  expect(getObjectValueFromApi(stored, type)).toEqual(value)
})

// An empty list becomes empty text, while 0 and null stay as they are.
it.each([
  ['12', '12'],
  [12, '12'],
  [['a'], '["a"]'],
  [[], ''],
  [0, 0],
  [null, null],
])('stores %j as %j', (value, stored) => {
  expect(setStringValueForApi(value)).toBe(stored)
})
