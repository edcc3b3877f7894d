/*
 * Checks the plain functions that turn a relation, meaning a parent and the definition of what
 * belongs to it, into a query, an address or the parameters of a card. They work on the objects
 * passed in, without mounting a component. The common thread is that the parent's key always
 * limits what is found, while the records themselves travel unchanged.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { equals } from '../../core/api/query'
import { recordParameters, relatedPath, relatedQuery } from './relation'

const schema = { name: 'task', entityId: 'taskId', properties: {} }
const item = { workOrderId: 9, siteId: 2 }
const relationship = { foreignKey: 'workOrderId', defaults: { operation: {} } }
const ofParent = equals('workOrderId', 9)

beforeEach(() => setActivePinia(createPinia()))

// The third case has no foreign key, so parentKeyName takes its place.
it.each([
  ['the foreign key', {}, [ofParent]],
  ['a path', { foreignKey: 'request_orderId' }, [equals('request.orderId', 9)]],
  ['another field without one', { foreignKey: '' }, [equals('parentId', 9)]],
])('finds the records of the parent by %s', (_, changes, filters) => {
  const relation = { item, parentKey: 9, parentKeyName: 'parentId' }
  // Underscores in field names become dots, and the definition's amount of 10 gives way to
  // ROWS_PER_PAGE, which is 50.
  const operation = { orderBy: [{ field: 'asset_name' }], amount: 10 }
  const related = { ...relationship, ...changes, defaults: { operation } }
  expect(relatedQuery({ ...relation, relationship: related }, schema, {})).toEqual({
    orderBy: [{ field: 'asset.name' }],
    amount: 50,
    filter: { logic: 'and', filters },
  })
})

it('never shows records of other parents, whatever else the definition lets in', () => {
  const choice = {
    logic: 'or',
    filters: [
      { field: 'site_siteId', operator: 'eq', sourceValue: 'siteId' },
      { field: 'personId', operator: 'eq', value: '@personId' },
    ],
  }
  const defaults = { operation: { filter: choice } }
  const relation = { item, relationship: { ...relationship, defaults }, parentKey: 9 }
  // The definition's "or" is nested within an "and". If the parent's condition were simply added
  // to the "or", any record of site 2 would match.
  expect(relatedQuery(relation, schema, { personId: 3 }).filter).toEqual({
    logic: 'and',
    filters: [{ logic: 'or', filters: [equals('site.siteId', 2), equals('personId', 3)] }, ofParent],
  })
})

it('reads from the address that the parent fills', () => {
  const path = (url: string, parent = {}) => relatedPath(url, { assetId: 7, code: 'A/1', ...parent })
  expect(path('/assets/assets/@assetId/Rollups?isFueling=true')).toBe('/assets/assets/7/Rollups?isFueling=true')
  // The slash in "A/1" is encoded so that it stays one segment. The missing field leaves an empty
  // segment, and the double slash is then reduced to one.
  expect(path('/assets/@code/@missing/list')).toBe('/assets/A%2F1/list')
  // A segment of ".." would lead to a different address, so it is refused.
  expect(() => path('/assets/@code/list', { code: '..' })).toThrow()
})

it('hands over the row as the service sent it, and the parent without what is read anew', () => {
  const parent = { ...item, site: { siteId: 2, name: 'Depot', editMetadata: [] }, customFieldContent: [] }
  const record = { taskId: 4, cost: 1234.5, asset: { assetId: 7 } }
  const parameters = (details?: object) =>
    recordParameters(
      record,
      { item: parent, relationship: { ...relationship, details: { view: '', ...details } } },
      schema,
    )

  expect(parameters()).toMatchObject({ contentId: 4, templateId: null, dataItem: record })
  // editMetadata is removed from the nested site as well, not just from the top level.
  expect(parameters().relatedItem).toEqual({ ...item, site: { siteId: 2, name: 'Depot' } })
  // A path in the details takes precedence over the record's own key: asset 7 opens instead of
  // task 4.
  expect(parameters({ contentId: 'asset.assetId' }).contentId).toBe(7)
})
