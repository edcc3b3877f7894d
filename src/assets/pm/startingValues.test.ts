/*
 * Checks which sets of entered intervals may be saved, and what the form of an association asks
 * for with each type of interval. The builders below make rows with just the fields that
 * `findFault`, `valueRules` and `typeText` read. The type is recognised by its key, so each
 * builder sets the key along with the nested record.
 */
import { expect, it } from 'vitest'
import { findFault, type PmIntervalRow, typeText, valueRules } from './startingValues'

const standard = (interval: number, measureName?: string) => ({
  pmIntervalTypeStandardId: 1,
  pmIntervalTypeStandard: {
    interval,
    measureId: measureName ? 4 : null,
    measure: measureName ? { measureName } : null,
  },
})
const annual = (annualDueTypeName: string) => ({
  pmIntervalTypeAnnualId: 1,
  pmIntervalTypeAnnual: { annualDueType: { annualDueTypeName } },
})
const flexDate = { pmIntervalTypeFlexDateId: 1, pmIntervalTypeFlexDate: { intervalDays: 90 } }

const row = (type: object, association: object = {}): PmIntervalRow => ({
  pmIntervalId: 1,
  name: 'Oil',
  ...type,
  pmIntervalAssociation: { assetId: 3, ...association },
})

const MISSING = 'Not all Metrics have been entered.'
const TWICE = 'Please double-check that all measures are filled in only once.'
const BOTH = 'Please double-check that all measures are filled in and only once.'

const [miles, days, yearly] = [standard(5000, 'Miles'), standard(180), annual('Specific Day')]

// Intervals are counted per measure, and everything without one counts as Days, the yearly one
// included. With all three entered, Miles has 1 and Days has 2, which is a repeat. Without the
// miles, Miles has 0 and Days 2, so both faults are reported together. The last two groups have no
// standard interval, so there each one must be entered.
it.each([
  { types: [miles, days, yearly], entered: [true, true, false], fault: undefined },
  { types: [miles, days, yearly], entered: [true, false, true], fault: undefined },
  { types: [miles, days, yearly], entered: [true, false, false], fault: MISSING },
  { types: [miles, days, yearly], entered: [true, true, true], fault: TWICE },
  { types: [miles, days, yearly], entered: [false, true, true], fault: BOTH },
  { types: [miles, standard(10, 'Hours')], entered: [true, false], fault: MISSING },
  { types: [yearly, flexDate], entered: [true, false], fault: MISSING },
  { types: [yearly, flexDate], entered: [true, true], fault: undefined },
])('is saved with one interval for each measure, or with all where none counts: $entered', (one) => {
  const rows = one.types.map((type, index) => row(type, { valid: one.entered[index] }))
  expect(findFault(rows)).toBe(one.fault)
})

/**
 * The filter joins its parts with `or`, so the conditions for asset and measure have to go around
 * it, not into it.
 */
const schema = {
  name: 'pm-interval-association',
  properties: {
    meterAssociationId: {
      resource: { operation: { filter: { filters: [{ field: 'a' }, { field: 'b' }], logic: 'or' } } },
    },
  },
}

it.each([
  { type: miles, text: 'Every 5000 Miles', asks: ['meterAssociationId', 'initialLastCompletionValue'] },
  { type: days, text: 'Every 180 Days', asks: [] },
  { type: flexDate, text: 'Every 90 Days (flex date)', asks: [] },
  { type: annual('Specific Month'), text: /chosen month$/, asks: ['dueMonth'] },
  { type: yearly, text: /chosen day each year$/, asks: ['dueMonth', 'dueDay'] },
  { type: annual('Month Last Completed'), text: /month last completed$/, asks: [] },
  { type: {}, text: 'Invalid PM Metric', asks: [] },
])('asks for what its type is counted from: $text', ({ type, text, asks }) => {
  const rules = valueRules(row(type), schema)
  expect(Object.keys(rules).filter((field) => rules[field].required)).toEqual(asks)
  expect(typeText(type)).toMatch(text)
})

it('offers the meters of the asset that count in the measure, and the days of the month', () => {
  const { filter } = valueRules(row(miles), schema).meterAssociationId.resource?.operation ?? {}
  // The 3 is the asset from `row`, the 4 the measure from `standard`.
  expect(filter).toMatchObject({ logic: 'and', filters: [{ logic: 'or' }, { value: 3 }, { value: 4 }] })
  const daysOf = (dueMonth?: number) => valueRules(row(yearly, { dueMonth }), schema).dueDay.data?.length
  // Without a month all 31 days are offered, and February has 28.
  expect([undefined, 2, 4].map(daysOf)).toEqual([31, 28, 30])
})
