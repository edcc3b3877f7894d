import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, disposition, kind, lookUp, managers, notes, now, text, workshop } from '../../definitions/kind.ts'
import {
  buyers,
  lineKind,
  numbered,
  partsBlock,
  partStoreId,
  purchaseTypeId,
  requestsBlock,
  workOrderId,
} from './purchaseDocuments.ts'

/** What has arrived, or has been done. */
export const purchaseReceipts: Feature = {
  kinds: [
    kind('PurchaseReceipt', 'procurement', 'purchaseReceipts', {
      entityId: 204,
      shownBy: ['purchaseReceiptIdentifier'],
      numbered: { field: 'purchaseReceiptIdentifier', prefix: 'RC-', after: 5200 },
      // Its parts can be filled in together with it.
      templates: { 'Purchase Receipt': {} },
      collections: { purchaseReceiptItems: 'PurchaseReceiptItem' },
      dispositions: { Received: 'Open', Approved: 'Open', 'OK to Pay': 'Open', Closed: 'Closed' },
      may: { create: buyers, update: buyers },
      fields: {
        purchaseReceiptIdentifier: text('Purchase Receipt', numbered),
        dispositionId: disposition(),
        purchaseTypeId,
        purchaseOrderId: lookUp('Purchase Order', 'PurchaseOrder', { column: true, opens: 'purchase-order-details' }),
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        partStoreId: partStoreId({ within: 'siteId' }),
        // Only services are received for one.
        workOrderId: { ...workOrderId, control: { readonly: true } },
        receivedDate: day('Date', { column: true, initially: now }),
        notes: notes('Notes'),
      },
    }),
    lineKind('PurchaseReceipt', { entityId: 208, title: 'Purchase Receipt Item' }),
  ],
  cards: [
    listCard({
      name: 'purchase-receipts-list',
      title: 'Purchase Receipts',
      for: ['clerk', ...managers],
      icon: 'parts_receipt',
      lists: 'PurchaseReceipt',
      rows: [
        ['purchaseReceiptIdentifier'],
        ['purchaseOrder.purchaseOrderIdentifier', 'site.name'],
        ['receivedDate', 'disposition.dispositionName'],
      ],
      orderBy: 'receivedDate',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseReceipt',
      steps: ['Received', 'Approved', 'OK to Pay', 'Closed'],
      blocks: [partsBlock('PurchaseReceipt'), requestsBlock('PurchaseReceipt')],
      expands: ['Disposition.Status', 'PurchaseOrder.PartStore'],
    }),
    detailsCard({ for: workshop, shows: 'PurchaseReceiptItem', title: 'Purchase Receipt Item' }),
  ],
}
