/*
 * Checks the helpers that copy, strip, search, fill and flatten loosely typed records. They treat
 * a date as a plain value and pass on the same object, so the cases share one. Tables of inputs
 * cover the lookups and templates, where most edge cases lie.
 */
import { expect, it, vi } from 'vitest'
import {
  convertObjectProperties,
  destroyFieldFrom,
  empty,
  flattenArrayItems,
  getInterpolationValue,
  getObjectProperty,
  isEmpty,
  deepCopy,
  rowValue,
  removeNestedObjects,
  stringToType,
  sum,
} from './values'

const day = new Date('2024-03-05T14:07:00Z')

it('copies deeply, and keeps dates as they are, also inside lists', () => {
  const original = { asset: { tags: ['a'] }, due: day, days: [day], none: null, gone: undefined, act: () => {} }
  const copy = deepCopy(original)
  original.asset.tags.push('b')

  // The strict comparison tells a missing member from one that is undefined, so "gone" and "act"
  // must really be absent.
  expect(copy).toStrictEqual({ asset: { tags: ['a'] }, due: day, days: [day], none: null })
  expect(copy.days[0]).toBe(day)
})

it('says which member could not be copied, and passes the failure on', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = Object.defineProperty({}, 'photo', {
    enumerable: true,
    get: () => {
      throw new Error('gone')
    },
  })
  expect(() => deepCopy({ asset: broken })).toThrow('gone')
  // Each level logs its own member and throws again, so the innermost name comes first.
  expect(log.mock.calls.map(([text]) => text)).toEqual(['Problem with photo:', 'Problem with asset:'])
})

it('tells empty records and lists from others, and refuses plain values', () => {
  expect([isEmpty([]), isEmpty({}), isEmpty(null), isEmpty([0])]).toEqual([true, true, true, false])
  expect(() => isEmpty('text')).toThrow(new TypeError('Cannot perform on type string'))
})

it('empties records and removes fields in place', () => {
  const record = { id: 1, lines: [{ id: 2, part: { id: 3, name: 'Filter' } }], due: day }
  destroyFieldFrom(record, 'id')
  expect(record).toEqual({ lines: [{ part: { name: 'Filter' } }], due: day })
  empty(record)
  expect(record).toEqual({})
})

it('keeps only plain values and dates', () => {
  // An empty list counts as nested too, so "lines" goes although it holds nothing.
  expect(removeNestedObjects({ id: 1, due: day, none: null, site: { id: 2 }, lines: [] })).toEqual({
    id: 1,
    due: day,
    none: null,
  })
})

it('renames members, or gives the record back when renaming fails', () => {
  expect(convertObjectProperties({ a: 1 }, (name) => name.toUpperCase())).toEqual({ A: 1 })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const record = { a: 1 }
  const rename = () => {
    throw new Error('no name')
  }
  expect(convertObjectProperties(record, rename)).toBe(record)
})

const task = {
  asset: { site: { name: 'North' }, tags: ['new'], due: day, none: null },
  'part.name': 'Filter',
  list: [],
}

// An empty list is found as a value, while a record with members is not. "part.name" is one member
// whose name holds a dot, and "toString" finds nothing because only own members are searched.
it.each([
  ['asset.site.name', 'North'],
  ['asset.tags.0', 'new'],
  ['asset.due', day],
  ['asset.none', null],
  ['list', []],
  ['part.name', 'Filter'],
  ['asset.site', undefined],
  ['asset.none.name', undefined],
  ['toString', undefined],
])('finds at %s: %s', (path, value) => {
  expect(getObjectProperty(task, path)).toEqual(value)
})

const order = { item: { number: 17, none: null }, a: 'and {b}', b: 'B', self: 'me {self}', one: '{two}', two: '{one}' }

// Placeholders are filled from the last one backwards, and filled values are filled in turn. A
// name may recur, as b does, but not inside its own value: "{one}" leads to "{two}" and back to
// "{one}", which gives null. A missing last member becomes empty text; a missing one before it
// fails the whole template.
it.each([
  ['Order', 'Order'],
  ['Order {item.number}', 'Order 17'],
  ['{b} {a}, {b}', 'B and B, B'],
  ['[{item.none}{item.absent}]', '[]'],
  ['{gone.number}', null],
  ['Order {item.number', null],
  ['{self}', null],
  ['{one}', null],
])('fills %j: %j', (template, text) => {
  expect(getInterpolationValue(template, order)).toBe(text)
})

it.each([
  ['12.5', 'Number', 12.5],
  ['TRUE', 'boolean', true],
  ['yes', 'boolean', false],
  ['12', undefined, '12'],
])('reads %s as %s', (text, type, value) => {
  expect(stringToType(text, type)).toBe(value)
})

// Rows in a list start without a prefix, hence "part_id" and not "lines_part_id".
it('flattens rows, but not dates, and the rows inside a list on their own', () => {
  const row = { asset: { site: { name: 'X' }, due: day }, lines: [{ part: { id: 1 } }, 'text', null], none: null }
  expect(flattenArrayItems([row])).toEqual([
    { asset_site_name: 'X', asset_due: day, lines: [{ part_id: 1 }, 'text', null], none: null },
  ])
  expect(flattenArrayItems([{ a: { b: 1 } }], '.')).toEqual([{ 'a.b': 1 }])
})

// A member with the field's full name wins, so "Tire_Size" gives 12 and is not split. A field with
// a dot is split at dots alone, which keeps "Tire_Size" whole under "asset" and gives 14. "lines"
// finds nothing because one of its elements is a record.
it.each([
  ['asset.site.name', 'X'],
  ['asset_site_name', 'X'],
  ['Tire_Size', 12],
  ['asset.Tire_Size', 14],
  ['asset.due', day],
  ['asset.site', undefined],
  ['driver.name', undefined],
  ['lines', undefined],
])('finds %s in a row', (field, value) => {
  const row = {
    asset: { site: { name: 'X' }, due: day, Tire_Size: 14 },
    driver: null,
    Tire_Size: 12,
    lines: ['a', { b: 1 }],
  }
  expect(rowValue(row, field)).toBe(value)
})

it('adds numbers up', () => {
  expect([sum([1, 2.5]), sum([]), sum(undefined)]).toEqual([3.5, 0, 0])
})
