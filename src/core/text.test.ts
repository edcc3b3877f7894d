/*
 * Runs the name converters through a table of examples, then the two functions that take a count.
 */
import { expect, it } from 'vitest'
import {
  camelCase,
  customFieldColumn,
  kebabCase,
  pascalCase,
  pluralize,
  pluralizeIfPlural,
  singularize,
  snakeCase,
  wordCase,
  words,
} from './text'

// Some results follow from the patterns: '123' has no run of letters, so nothing is left;
// 'companies' loses its "s", then "ie" after a consonant becomes "y"; 'taxes' is an exception, as
// it would otherwise end as 'taxe'. In column names each replaced sign gives its own underscore,
// so " / " becomes three, while brackets stay.
it.each([
  [camelCase, 'Work Order', 'workOrder'],
  [camelCase, 'part_id', 'partId'],
  [camelCase, 'Asset.Site-Name', 'assetSiteName'],
  [pascalCase, 'work order', 'WorkOrder'],
  [kebabCase, 'WorkOrder', 'work-order'],
  [kebabCase, 'Work Orders', 'work-orders'],
  [kebabCase, '123', ''],
  [snakeCase, 'WorkOrder', 'Work_Order'],
  [wordCase, 'CompletedOnTime', 'Completed On Time'],
  [pluralize, 'Day', 'Days'],
  [pluralize, 'Category', 'Categories'],
  [pluralize, 'Box', 'Boxes'],
  [pluralize, 'Part', 'Parts'],
  [pluralize, '', 's'],
  [singularize, 'taxes', 'tax'],
  [singularize, 'Assets', 'Asset'],
  [singularize, 'companies', 'company'],
  [customFieldColumn, 'Tire size (in) / 50% @ 2:1', 'Tire_size_(in)___50____2_1'],
])('%o turns %j into %j', (convert: (text?: string) => string, text, result) => {
  expect(convert(text)).toBe(result)
})

it('cuts a text after so many words', () => {
  expect(words('one two three', 2)).toBe('one two ...')
  // A text with exactly as many words as allowed is not cut and gets no dots.
  expect(words('one two three', 3)).toBe('one two three')
})

it('says "Tasks" for none and for several, "Task" for one', () => {
  expect([0, 1, 2].map((count) => pluralizeIfPlural('Task', count))).toEqual(['Tasks', 'Task', 'Tasks'])
})
