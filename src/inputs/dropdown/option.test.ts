/*
 * Checks how options are shown, searched, recognised from typed text and put in order, with plain
 * records and no service. Most tests pass in a label definition, because the same parts decide
 * both what a field displays and which fields a search looks at. A change to those parts therefore
 * moves the expectations of both.
 */
import { expect, it } from 'vitest'
import type { InputResource } from '../../core/schema'
import { arrangeOptions, likeliest, matches, optionColumns, optionText, searchedFields } from './option'

const part = { partId: 3, description: 'OIL Filter', manufacturer: { name: 'Corvane' } }
const labelled: InputResource = {
  labels: { selected: { fields: [{ field: 'description' }, { text: ', ' }, { field: 'manufacturer.name' }] } },
}

// A fixed text is printed even where the fields beside it are empty, so an empty record still
// gives ", ".
it('shows an option by its composed label, else by its label field', () => {
  expect(optionText(part, labelled, 'partId')).toBe('OIL Filter, Corvane')
  expect(optionText(part, {}, 'description')).toBe('OIL Filter')
  expect(optionText({}, labelled)).toBe(', ')
  expect(
    optionColumns(
      part,
      { secondaryDisplayValues: ['partId', { field: 'manufacturer.name', label: 'By ' }] },
      'description',
    ),
  ).toMatchObject([{ text: 'OIL Filter' }, { text: '3' }, { text: 'By Corvane' }])
})

// With lines but no label field, the composed label is left out as well. It becomes the heading
// only where there are no lines.
it.each([
  ['shown by a line', [{ columns: [{ field: 'description' }] }], 'description', []],
  ['shown by no line', [{ columns: [{ field: 'partId' }] }], 'description', ['OIL Filter']],
  ['the lines alone', [{ columns: [{ field: 'partId' }] }], undefined, []],
  ['only composed', undefined, undefined, ['OIL Filter, Corvane']],
])('shows a label once in the list: %s', (_, rows, label, expected) => {
  const columns = optionColumns(part, { labels: { ...labelled.labels, rows } }, label)
  expect(columns.map(({ text }) => text)).toEqual(expected)
})

// Each word may sit in another field, so order and spacing don't count, but one unknown word fails
// the whole text. "3" finds nothing because `partId` is no part of the label.
it.each([
  ['oil f', labelled, true],
  ['CORVANE', labelled, true],
  ['OIL Filter, Corvane', labelled, true],
  ['corvane  oil', labelled, true],
  ['corvane fuel', labelled, false],
  ['3', labelled, false],
  ['corvane', {}, false],
  ['', {}, true],
])('searches for "%s" in what the label shows, in any case', (text, resource, found) => {
  expect(matches(part, text, searchedFields(resource, 'description'))).toBe(found)
})

it('offers each value once, and unnamed persons last', () => {
  const people = [
    { personId: 1, lastName: 'Unspecified' },
    { personId: 2, lastName: 'Reyes' },
    { personId: 2, lastName: 'Again' },
    { personId: 4, lastName: 'Ames' },
  ]
  const ids = (resource?: InputResource) => arrangeOptions(people, 'personId', resource).map(({ personId }) => personId)
  expect(ids()).toEqual([1, 2, 4])
  expect(ids({ resource: 'personnel' })).toEqual([2, 4, 1])
})

// "20" means "020 Cab", which counts as 20. "U20" is first compared as a whole and doesn't
// compete. "1040" matches no whole word, so the second pass compares bare digits and finds
// "TRK1040".
it.each([
  ['hours', 2],
  // Nobody can tell which of them.
  ['hour', -1],
  ['hours l', 1],
  ['read', 0],
  ['miles', -1],
  ['2202', 4],
  ['220', -1],
  ['400', 5],
  ['40', -1],
  ['00', -1],
  ['20', 6],
  ['u20', 7],
  ['u2', -1],
  ['1040', 8],
  ['104', -1],
])('%s means the option at place %i', (text, place) => {
  const vehicles = ['2201 Van', '2202 Van', '400 Van', '020 Cab', 'U20 Plow', 'TRK1040 Truck']
  const names = ['Reading of Hours', 'Hours Left', 'Hours', ...vehicles]
  const options = names.map((name) => ({ name }))
  expect(likeliest(options, text, undefined, 'name')).toBe(place)
})

it('takes a text as the field shows it for the whole name', () => {
  const selected = { fields: [{ field: 'firstName' }, { text: ' ' }, { field: 'lastName' }] }
  const people = [
    { firstName: 'Ines', lastName: 'Duarte Silva' },
    { firstName: 'Ines', lastName: 'Duarte' },
  ]
  // In full, "Ines Duarte Silva" doesn't count, since the text only begins it. Without that limit,
  // words are enough in whatever order.
  expect(likeliest(people, 'ines duarte', { labels: { selected } }, undefined, true)).toBe(1)
  expect(likeliest(people, 'silva ines', { labels: { selected } })).toBe(0)
  // Which of them, nobody can tell.
  expect(likeliest(people, 'ines', { labels: { selected } }, undefined, true)).toBe(-1)
})
