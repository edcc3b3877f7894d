/*
 * Pins down the conversions between stored values and what forms edit, along with the date, list
 * and comparison helpers. The tables hold the edge cases that a change is most likely to upset,
 * such as empty input and members that only one side has.
 */
import { describe, expect, it, vi } from 'vitest'
import {
  addMinutes,
  createNewItemFromSchema,
  isEqual,
  removeItemsByField,
  resolveValueFromInputType,
  stringToEntityDataType,
} from './values'

it('adds minutes without touching the date given', () => {
  // Ten minutes before midnight, so that adding twenty has to carry into the next day.
  const start = new Date('2024-03-05T23:50:00Z')
  expect(addMinutes(20, start).toISOString()).toBe('2024-03-06T00:10:00.000Z')
  expect(start.toISOString()).toBe('2024-03-05T23:50:00.000Z')
})

// The stored time names no zone, and the expected date takes it as UTC.
it.each([
  ['System.Boolean', 'True', true],
  ['System.Decimal', '1.5', 1.5],
  ['System.DateTime', '2024-03-05T14:07:00', new Date('2024-03-05T14:07:00Z')],
  ['System.String', '1', '1'],
])('reads a %s from %s', (type, value, result) => {
  expect(stringToEntityDataType(value, type)).toEqual(result)
})

describe('createNewItemFromSchema', () => {
  it('gives every field the blank value of its control', () => {
    // The blank value of a date control is the current time, which equals the expected date only
    // while the clock stands still.
    vi.useFakeTimers({ now: new Date('2024-03-05T14:07:00Z') })
    const properties = {
      name: { inputType: 'InputText' },
      orderedOn: { inputType: 'InputDate' },
      sites: { inputType: 'InputMultiSelect' },
    }
    expect(createNewItemFromSchema({ name: 'part', properties })).toEqual({
      name: null,
      orderedOn: new Date('2024-03-05T14:07:00Z'),
      sites: [],
    })
    vi.useRealTimers()
  })

  // Parsing the schemas from text lets a missing and a null `properties` past the type check; each
  // has its own message.
  it.each([
    ['{ "name": "part" }', 'Schema properties are undefined'],
    ['{ "name": "part", "properties": null }', 'Schema properties are not defined'],
  ])('fails on %s', (schema, message) => {
    expect(() => createNewItemFromSchema(JSON.parse(schema))).toThrow(message)
  })
})

// Empty input stays as it is for a number control, where Number would make 0 of both null and ''.
// The nine-digit control takes either one id or a list of ids.
it.each([
  [12, 'InputText', '12'],
  [null, 'InputText', null],
  ['4.5', 'InputNumber', 4.5],
  [null, 'InputNumber', null],
  ['', 'InputNumber', ''],
  ['false', 'InputBoolean', true],
  [0, 'InputBoolean', false],
  ['[3,5]', 'InputCustomSpecDropDown', [3, 5]],
  ['12', 'InputNineDigitOptional', 12],
  ['[1,null,null]', 'InputNineDigitOptional', [1, null, null]],
  ['2024-03-05', 'InputDate', '2024-03-05'],
])('turns the stored %o into what %s edits', (stored, inputType, value) => {
  expect(resolveValueFromInputType(stored, inputType)).toEqual(value)
})

it('leaves rows out', () => {
  expect(removeItemsByField([{ id: 1 }, { id: 2 }], 'id', 1)).toEqual([{ id: 2 }])
})

// The order of the two values matters: an extra `b` in the second is ignored, while one in the
// first makes them differ. Shallow comparison accepts the nested 1 and 2 because both sides hold a
// record.
it.each([
  [{ due: new Date(1) }, { due: new Date(0) }, false, true],
  [{ a: 1 }, { a: 1, b: 2 }, false, true],
  [{ a: 1, b: 2 }, { a: 1 }, false, false],
  [{ a: { b: [1, 2] } }, { a: { b: [1, 3] } }, false, false],
  [{ a: { b: 1 } }, { a: { b: 2 } }, true, true],
  [{ a: { b: 1 } }, { a: null }, false, false],
  [{ a: 1 }, { a: '1' }, false, false],
])('compares %j with %j, shallow %s: %s', (first, second, shallow, equal) => {
  expect(isEqual(first, second, shallow)).toBe(equal)
})
