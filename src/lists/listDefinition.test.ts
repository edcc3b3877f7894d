/*
 * Checks which fields a list searches and which parameters open a row, both against one small
 * schema.
 */
import { expect, it } from 'vitest'
import type { Schema } from '../core/schema'
import { getDetailsCardParameters, searchedFields } from './listDefinition'

/**
 * The underscore in Tire_Size belongs to the name: the search must still find the property by it.
 */
const schema: Schema = {
  name: 'task',
  entityId: 'taskId',
  properties: { due: { type: 'date' }, Tire_Size: { type: 'string' } },
}

it('searches the texts among what a row shows', () => {
  const lines = [{ fields: [{ property: 'due' }, { property: 'Tire_Size' }] }]
  expect(searchedFields(lines, schema)).toEqual(['Tire_Size'])
})

// A key of 0 counts as none, so that the template opens instead; the 0 is handed over all the
// same.
it.each([
  ['its key', {}, { taskId: 5 }, { templateId: null, contentId: 5 }],
  [
    'a field of its own choice',
    { key: 'asset.id' },
    { taskId: 5, asset: { id: 9 } },
    { templateId: null, contentId: 9 },
  ],
  ['its template, while it has no key', {}, { taskId: 0, templateId: 3 }, { templateId: 3, contentId: 0 }],
])('opens a row by %s', (_, details, opened, parameters) => {
  const view = { details: { view: 'task-details', ...details } }
  expect(getDetailsCardParameters(opened, view, schema)).toEqual(parameters)
})
