/*
 * Offers purchase orders for reading, as a list whose entries open a report card with the parts
 * and the work requests of the order. The list finds that card through its name,
 * 'purchase-order-report', so both have to change together.
 */
import { listCard, plainCard } from '../../../definitions/card.ts'
import type { Feature } from '../../../definitions/feature.ts'
import { managers, type Role } from '../../../definitions/kind.ts'
import { relatedBlock } from '../../../definitions/related.ts'
import { partsBlock } from './documents.ts'

const readers: Role[] = ['clerk', ...managers]

/**
 * Finds the requests by the `purchaseOrderId` they carry, and still needs the kinds before it is a
 * finished block.
 */
const workRequests = relatedBlock({
  title: 'Work Requests',
  lists: 'WorkRequest',
  by: 'purchaseOrderId',
  rows: [['workRequestName', 'asset.primaryAssetIdentifier', 'asset.name', 'description']],
  orderBy: 'workRequestId',
})

/** A purchase order as its vendor gets it. */
export const purchaseOrderReport: Feature = {
  cards: [
    listCard({
      name: 'purchase-order-reports-list',
      title: 'Purchase Order Reports',
      for: readers,
      icon: 'purchase_order',
      lists: 'PurchaseOrder',
      details: 'purchase-order-report',
      canAdd: false,
      rows: [['purchaseOrderIdentifier'], ['vendorStore.name'], ['purchaseOrderDate', 'purchaseType.purchaseTypeName']],
      orderBy: 'purchaseOrderDate',
      dir: 'desc',
    }),
    plainCard('purchase-order-report', 'Purchase Order', 'PurchaseOrderReport', {
      for: readers,
      // The parts block shows only for orders of type Parts, while the work requests have no such
      // condition here.
      view: (kinds) => ({
        name: 'PurchaseOrderReport',
        title: 'Purchase Order',
        type: 'NONE',
        views: [partsBlock('PurchaseOrder')(kinds), workRequests(kinds)],
      }),
    }),
  ],
}
