/*
 * Declares returns to a vendor, with their types, lines, cards and routes. There is little logic
 * of its own: lines go through the shared lineActions without an extra check, and a change to the
 * return itself goes through updateWithParts, as it does for receipts. The types of return are
 * rows that fill adds, named after the keys of purchaseTypes.
 */
import { detailsCard, listCard } from '../../../definitions/card.ts'
import type { Feature } from '../../../definitions/feature.ts'
import { day, disposition, kind, lookUp, managers, notes, now, text, workshop } from '../../../definitions/kind.ts'
import { buyers, lineKind, numbered, partsBlock, partStoreId, purchaseTypes, workOrderId } from './documents.ts'
import { lineActions, updateWithParts } from './lines.ts'

/** What goes back to the vendor. */
export const purchaseReturns: Feature = {
  kinds: [
    kind('PurchaseReturnType', 'procurement', 'purchaseReturnTypes', { shownBy: ['purchaseReturnTypeName'] }),
    kind('PurchaseReturn', 'procurement', 'purchaseReturns', {
      entityId: 205,
      shownBy: ['purchaseReturnIdentifier'],
      numbered: { field: 'purchaseReturnIdentifier', prefix: 'RT-', after: 600 },
      dispositions: { Requested: 'Open', Returned: 'Closed' },
      may: { create: buyers, update: buyers },
      fields: {
        purchaseReturnIdentifier: text('Purchase Return', numbered),
        dispositionId: disposition(),
        purchaseReturnTypeId: lookUp('Type', 'PurchaseReturnType', {
          required: true,
          column: true,
          // Uses a number from purchaseTypes as the id of a PurchaseReturnType. That works only as
          // long as the rows added by fill get the same ids as the purchase types of the same
          // name.
          initially: () => purchaseTypes.Parts,
        }),
        vendorStoreId: lookUp('Vendor Store', 'VendorStore', { required: true, column: true }),
        partStoreId: partStoreId({ column: true }),
        workOrderId,
        returnedDate: day('Date', { column: true, initially: now }),
        notes: notes('Notes'),
      },
    }),
    lineKind('PurchaseReturn', { entityId: 209 }),
  ],
  cards: [
    listCard({
      name: 'purchase-returns-list',
      title: 'Purchase Returns',
      for: ['clerk', ...managers],
      icon: 'parts',
      lists: 'PurchaseReturn',
      rows: [['purchaseReturnIdentifier'], ['vendorStore.name'], ['returnedDate', 'disposition.dispositionName']],
      orderBy: 'returnedDate',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseReturn',
      steps: ['Requested', 'Returned'],
      first: [partsBlock('PurchaseReturn', 'purchaseReturnTypeId')],
      expands: ['Disposition.Status'],
      more: { specificationsView: 'PurchaseReturnSpecifications' },
    }),
    detailsCard({ for: workshop, shows: 'PurchaseReturnItem', title: 'Purchase Return Part' }),
  ],
  actions: {
    ...lineActions('PurchaseReturn'),
    'PUT procurement/purchasereturns/:id/update': (call) => updateWithParts('PurchaseReturn', call),
  },
  // Adds one row per purchase type, in the order of the keys. No id is given here, so the default
  // type above depends on this order: sorting or extending the keys can make it point to another
  // row.
  fill: ({ add }) =>
    Object.keys(purchaseTypes).forEach((purchaseReturnTypeName) =>
      add('PurchaseReturnType', { purchaseReturnTypeName }),
    ),
}
