/*
 * Checks how a row is laid out and written: which fields make up its lines, what text each gives,
 * what heads the columns, and what else fits on a wide screen. The cases share one schema and one
 * row, and copy them where they need other properties or values. Widths are counted in letters, so
 * the expected fields follow from the lengths of titles and values.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import type { Schema } from '../../core/schema'
import { useCurrency } from '../../core/stores/currency'
import type { Entity } from '../../core/types'
import { fieldText, furtherFields, listText, relatedText, rowColumns, rowLines, stripColor } from './rowLayout'

/**
 * Just name and hours are visible in lists, which makes them the fallback where nothing names the
 * record.
 */
const schema: Schema = {
  name: 'task',
  entityId: 'taskId',
  properties: {
    name: { type: 'string', listVisible: true },
    due: { type: 'date', format: 'd' },
    'asset.seen': { type: 'date', format: 'g' },
    cost: { type: 'number', format: 'c2' },
    hours: { type: 'number', listVisible: true },
    year: { type: 'number', format: 'n' },
    rate: { type: 'number', format: 'p' },
    Tire_Size: { type: 'string' },
  },
}
const row = {
  taskId: 5,
  name: 'Brakes',
  due: '2026-03-05',
  asset: { seen: '2026-03-05T20:07:00' },
  cost: 1234,
  hours: 2,
  year: 2026,
  rate: 0.06875,
  Tire_Size: '12 / R',
  disposition: { dispositionName: 'Blocked' },
}
const entity = (displayValue: string | null) => ({ displayValue }) as Entity

beforeEach(() => setActivePinia(createPinia()))

// Hours stay a number, as no format applies, until the class marks them as money. A field without
// a property has no value, even if it has a text.
it.each([
  [{ property: 'name' }, 'Brakes'],
  [{ property: 'due' }, '3/5/2026'],
  [{ property: 'asset.seen' }, '3/5/2026 2:07 PM'],
  [{ property: 'cost' }, '$1234'],
  [{ property: 'hours' }, 2],
  [{ property: 'rate' }, '6.875 %'],
  [{ property: 'hours', class: 'currency' }, '$2'],
  [{ property: 'Tire_Size' }, '12 / R'],
  [{ property: 'unknown' }, undefined],
  [{ text: 'Due' }, undefined],
])('writes %o', (field, text) => {
  Object.assign(useCurrency(), { baseCurrencyCodeSymbol: '$' })
  expect(fieldText(row, field, schema)).toBe(text)
})

// The same cost reads "$1234" in a row but "$1,234.00" here, since the value is written as in
// tables. The currency class counts among several, and the fixed text comes before the value.
it.each([
  [{ text: 'For', property: 'cost' }, 'For $1,234.00'],
  [{ property: 'hours', class: 'title currency' }, '$2'],
  [{ property: 'year' }, '2026'],
  [{ text: 'Due' }, 'Due'],
])('writes %o as %s in a list of related records', (field, text) => {
  Object.assign(useCurrency(), { baseCurrencyCodeSymbol: '$' })
  expect(relatedText(row, field, schema)).toBe(text)
})

// "Spent: " ends in a colon, so it heads the column and is left out of the cells. "hours" has
// none: it follows each value, and its column gets no heading. The lone comma is a joint and makes
// no column.
it('heads a column with what the row calls its values, else with the title of the field', () => {
  const fields = [{ text: 'Spent: ', property: 'cost' }, { property: 'year' }, { text: 'hours', property: 'hours' }]
  const titled = { ...schema, properties: { ...schema.properties, year: { type: 'number', title: 'Year' } } }
  const columns = rowColumns([{ fields: [...fields, { text: ',' }] }], titled, [row], listText)
  expect(columns.map(({ title }) => title)).toEqual(['Spent', 'Year', ''])
  expect(fields.map((field) => listText(row, field, titled))).toEqual(['$1234', '2026', '2 hours'])
})

it('fills a wide screen with what the rows have to show besides, where they stand first', () => {
  const column = (title: string) => ({ type: 'string', title, listVisible: true })
  const properties = {
    hours: column('Hours'),
    'asset.name': column('Asset'),
    'disposition.dispositionName': column(''),
  }
  const rows = [{ ...row, asset: { name: 'Loader' } }]
  const further = (room: number) =>
    furtherFields([{ fields: [{ property: 'name' }] }], { ...schema, properties }, rows, room).map(
      ({ property }) => property,
    )
  // The disposition moves to the front, and the others keep the order of the schema.
  expect(further(200)).toEqual(['disposition.dispositionName', 'hours', 'asset.name'])
  // Each column takes its longest text or title, plus 2, plus a gap of 4. The name takes 12 of the
  // 45, the disposition 13 and the hours 11, which leaves 9 where the asset needs 12.
  expect(further(45)).toEqual(['disposition.dispositionName', 'hours'])
  expect(further(20)).toEqual([])
  // A field that is empty in all rows is dropped, however much room there is.
  rows[0].asset.name = ''
  expect(further(200)).toHaveLength(2)
})

it('shows further fields up to the first that has no room, and none that says the same as another', () => {
  const column = { type: 'string', listVisible: true }
  // The complaint repeats the name in one row and is empty in the other, so it adds nothing. The
  // notes equal a name too, but that of another row, so they stay.
  const rows = [
    { name: 'Leaks oil', complaint: 'Leaks oil', notes: 'Since it was washed', site: 'Harbor' },
    { name: 'Tire is worn', complaint: null, notes: 'Leaks oil', site: 'Harbor' },
  ]
  const properties = { complaint: column, notes: column, site: column }
  const further = (room: number) =>
    furtherFields([{ fields: [{ property: 'name' }] }], { ...schema, properties }, rows, room).map(
      ({ property }) => property,
    )
  expect(further(64)).toEqual(['notes', 'site'])
  // After the name (18) there are 22 letters left and the notes need 25. The site would fit with
  // its 12, but nothing is shown past the first field that doesn't.
  expect(further(40)).toEqual([])
})

it('lays out rows without a definition by what names the record', () => {
  const paths = (displayValue: string | null) =>
    rowLines(undefined, schema, entity(displayValue)).flatMap(({ fields }) => fields.map(({ property }) => property))
  expect(paths('["due","name"]')).toEqual(['due', 'name'])
  // Without display paths, up to three visible columns of the schema stand in.
  expect(paths(null)).toEqual(['name', 'hours'])
})

it('shows the two names of a person as one', () => {
  const person = { person: { firstName: 'Theo', lastName: 'Lindqvist' } }
  const fields = ['name', 'person.firstName', 'person.lastName', 'due'].map((property) => ({ property }))
  const [line] = rowLines({ list: { rows: [{ fields }] } }, schema, null)
  expect(line.fields.map((field) => listText({ ...row, ...person }, field, schema))).toEqual([
    'Brakes',
    'Theo Lindqvist',
    '3/5/2026',
  ])
  // The names are joined before each field gets its own line, so the pair makes one line instead
  // of two.
  expect(rowLines(undefined, schema, entity('["person.firstName","person.lastName"]'))).toHaveLength(1)
})

it('marks the disposition only where the list asks for it', () => {
  const showColoredDisposition = true
  expect(stripColor(row, schema, { showColoredDisposition })).toBe('state-red')
  expect(stripColor(row, schema, {})).toBeUndefined()
  // With a prefix the disposition is looked up under "task.disposition", which this row doesn't
  // have.
  expect(stripColor(row, { ...schema, entityPrefix: 'task' }, { showColoredDisposition })).toBeUndefined()
})
