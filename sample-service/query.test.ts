/*
 * Pins down how filter conditions are judged and how a query is read from its Base64 text.
 * Conditions run against a one-field row and a clock fixed at 22:00 on 31 December 2025 in
 * Chicago, a moment when the local day, month and year all differ from those in UTC. The tables
 * pair values that must pass with values that must not, so an operator that accepts or rejects
 * everything fails.
 */
import { describe, expect, it } from 'vitest'
import { createClock } from './conditions.ts'
import { matches, meant, readQuery, type Row } from './query.ts'

// Late on New Year's Eve in Chicago, when the new year has begun in UTC.
const clock = createClock('America/Chicago', new Date('2026-01-01T04:00:00Z'))
/**
 * Takes the whole path as one key, so these tests do not cover paths that lead to related records.
 */
const valuesAt = (row: Row, path: string) => [row[path]]
/**
 * The condition goes through meant before matches, so the wanted value is first interpreted by the
 * clock.
 */
const holds = (value: unknown, operator: string, wanted?: unknown) =>
  matches({ field: value }, meant({ field: 'field', operator, value: wanted }, clock), valuesAt, clock)

describe('a condition', () => {
  // Each row holds the operator, the stored value, a wanted value that fits and one that does not.
  // A wanted time without an offset is Chicago time: 20:00 UTC is 14:00 in December but 15:00 in
  // July. For the same reason 03:00 UTC on 1 January still counts as 31 December.
  it.each([
    ['eq', 5, '5', '6'],
    ['eq', 'Open', 'open', 'Opened'],
    ['eq', null, undefined, ''],
    ['eq', 0, '0', ''],
    ['eq', '2025-12-31T20:00:00.000Z', '2025-12-31T14:00:00', '2025-12-31T20:00:00'],
    ['eq', '2025-07-04T20:00:00.000Z', '2025-07-04T15:00', '2025-07-04T14:00'],
    ['gte', '2025-12-31T20:00:00.000Z', '2025-12-31T20:00:00Z', '2025-12-31T20:00:00-06:00'],
    ['neq', null, true, null],
    ['contains', 'Oil Filter', 'filter', 'air'],
    ['contains', null, '', 'a'],
    ['doesnotcontain', 'Oil Filter', 'air', 'oil'],
    ['startswith', 'Oil Filter', 'oil', 'filter'],
    ['endswith', 'Oil Filter', 'FILTER', 'oil'],
    ['in', 2, '1, 2,3', '12'],
    ['gt', 10, '9', '10'],
    ['gte', 'b', 'B', 'c'],
    ['lt', '2025-12-31', '2026-01-01', '2025-12-31'],
    ['lte', '2026-01-01T03:00:00Z', '2025-12-31', '2025-12-30'],
    ['asofdate', '2026-01-01T03:00:00Z', '2025-12-31', '2025-12-30'],
    ['asofmonth', '2025-06-30', 6, 5],
    ['asofyear', '2024-06-30', 2024, 2023],
    ['year', '2024-06-30', 2024, 2023],
    ['month', '2025-06-30', 6, 7],
  ])('%s holds for %j and %j, not for %j', (operator, value, right, wrong) => {
    expect(holds(value, operator, right)).toBe(true)
    expect(holds(value, operator, wrong)).toBe(false)
  })

  // These operators need no wanted value, so both columns are stored values. For asoftoday, 06:30
  // UTC is already 00:30 on 1 January in Chicago and falls outside.
  it.each([
    ['isnull', null, ''],
    ['isNotNull', '', null],
    ['isempty', '', 0],
    ['isnotempty', 0, null],
    ['asoftoday', '2026-01-01T03:00:00Z', '2026-01-01T06:30:00Z'],
    ['asoflastmonth', '2025-11-30', '2025-12-01'],
    ['asoflastyear', '2024-12-31', '2025-01-01'],
    ['ytd', '2025-01-01', '2026-01-01'],
    ['mtd', '2025-12-01', '2025-11-30'],
    ['currentyear', '2025-01-01', '2024-12-31'],
    ['currentmonth', '2025-12-31', '2024-12-31'],
    ['currentyearnumber', 2025, 2026],
    ['currentmonthnumber', 12, 1],
    ['lastyear', '2024-12-31', '2025-01-01'],
    ['lastmonth', '2025-11-30', '2025-12-01'],
    // Weeks begin on Sunday; New Year's Eve is a Wednesday.
    ['lastweek', '2025-12-27', '2025-12-28'],
  ])('%s holds for %j, not for %j', (operator, right, wrong) => {
    expect(holds(right, operator)).toBe(true)
    expect(holds(wrong, operator)).toBe(false)
  })

  it.each(['eq', 'contains', 'doesnotcontain', 'startswith', 'in', 'gt', 'lte', 'asofdate', 'year', 'month'])(
    '%s without a value lets nothing through',
    (operator) => {
      // This holds even for the negative doesnotcontain. The stored value matters for eq: the
      // first table shows that null does equal a missing value.
      expect(holds('2025-12-31', operator)).toBe(false)
    },
  )

  it.each(['gt', 'gte', 'lt', 'lte', 'asofmonth', 'year'])(
    '%s lets nothing through for an emptied value',
    (operator) => {
      // Plain JavaScript would find 5 > '' true, because it turns the empty string into 0.
      expect(holds(5, operator, '')).toBe(false)
      expect(holds('2025-12-31', operator, '')).toBe(false)
    },
  )

  it('is refused when nobody knows its operator', () => {
    // The error is thrown while matching, so the call is wrapped in a function; its message has to
    // name the operator.
    expect(() => holds(1, 'resembles', 1)).toThrow('resembles')
  })
})

it('joins conditions with "and" unless told otherwise; an empty group holds for everything', () => {
  const yes = { field: 'field', operator: 'eq', value: 1 }
  const no = { field: 'field', operator: 'eq', value: 2 }
  const check = (filter: object) => matches({ field: 1 }, filter, valuesAt, clock)

  expect(check({ filters: [yes, no] })).toBe(false)
  expect(check({ logic: 'or', filters: [no, { filters: [yes] }] })).toBe(true)
  // With "or" alone, an empty list would hold for nothing, since some() is false for it; matches
  // therefore falls through to every().
  expect(check({ logic: 'or', filters: [] })).toBe(true)
  expect(check({})).toBe(true)
  // Rows of the filter editor that nobody has filled in.
  expect(check({ logic: 'or', filters: [no, { field: null }, { filters: [] }] })).toBe(false)
})

it('reads a query whose "+" arrived as a blank', () => {
  const query = { filter: { filters: [{ field: 'name', value: 'a>>>b’s ~~~' }] } }
  const text = Buffer.from(JSON.stringify(query)).toString('base64')

  // Makes sure that the sample really yields a "+"; otherwise the replacement below would change
  // nothing and prove nothing.
  expect(text).toContain('+')
  expect(readQuery(text.replaceAll('+', ' '))).toEqual(query)
  expect(readQuery(null)).toEqual({})
})
