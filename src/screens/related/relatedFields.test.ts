/*
 * Checks what fillFromParent copies into a blank, and which field it links to the parent.
 */
import { expect, it } from 'vitest'
import { fillFromParent } from './relatedFields'

const order = { workOrderId: 9, siteId: 2, site: { name: 'North' }, disposition: { dispositionName: 'Open' } }

it.each([
  ['the field that holds its key', 'workOrderId', { workOrderId: 9, workOrder: order }],
  ['no field, where another record holds its key', 'workRequest.workOrderId', {}],
])('links a blank to its parent by %s', (_, relationshipEntityIdName, link) => {
  const task = { taskId: 0, siteId: null, disposition: null }
  fillFromParent(task, 'taskId', { relatedItem: order, relationshipEntityId: 9, relationshipEntityIdName })
  // siteId was null in the blank and becomes 2, bringing site along. The disposition exists on
  // both sides but is never copied.
  expect(task).toEqual({ taskId: 0, siteId: 2, site: order.site, disposition: null, ...link })
})

it('ties nothing to itself', () => {
  const association = { assetAssociationId: 0, assetId: null, parentAssetId: null }
  const parameters = { relatedItem: { assetId: 3 }, relationshipEntityId: 3, relationshipEntityIdName: 'parentAssetId' }
  fillFromParent(association, 'assetAssociationId', parameters)
  // "parentAssetId" ends with "AssetId", so assetId means another asset and stays null while the
  // parent's key 3 goes into parentAssetId.
  expect(association).toMatchObject({ assetId: null, parentAssetId: 3 })
})
