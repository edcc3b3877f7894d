/*
 * Declares what a purchase requisition and its lines hold, who may create and change them, which
 * templates they start from and how they are shown. The only calculation is priced, which
 * lineActions gets as its complete step so that the price and the total of a line agree. The
 * templates under the plain one differ in what they fill in beforehand: a note, a first line with
 * a quantity of 10, or the type for services. The purchaseOrderId field is set from orders.ts once
 * the requisition is ordered, and keeps it from being ordered again.
 */
import { detailsCard, listCard } from '../../../definitions/card.ts'
import type { Feature } from '../../../definitions/feature.ts'
import { day, disposition, kind, lookUp, money, notes, text, workshop } from '../../../definitions/kind.ts'
import type { Row } from '../../../query.ts'
import {
  buyers,
  lineKind,
  notNegative,
  numbered,
  partsBlock,
  partStoreId,
  purchaseTypeId,
  purchaseTypes,
  requestsBlock,
  workOrderId,
} from './documents.ts'
import { lineActions } from './lines.ts'

/** Whoever says only what all of it costs, or only what one costs, has said both. */
const priced = ({ quantity, price, totalPrice, ...line }: Row): Row => {
  // The price wins if there is one; otherwise it is worked out from the total. A total of 20 for 4
  // pieces gives 5 each. With neither of them, the division yields NaN or 0, and the last operand
  // turns that into a price of 0. A price of 0 counts as not given, so a total beside it is still
  // used.
  const each = Number(price) || Number(totalPrice) / Number(quantity) || 0
  // Worked out anew even if a total was sent: 4 pieces at 5 with a total of 30 come out at 20.
  const total = Number(quantity) * each
  // The quantity goes back just as it came in, and all other fields of the line pass through
  // untouched.
  return { ...line, quantity, price: each, totalPrice: total }
}

/** What people ask to have bought. */
export const purchaseRequisitions: Feature = {
  kinds: [
    kind('PurchaseRequisition', 'procurement', 'purchaseRequisitions', {
      entityId: 73,
      shownBy: ['purchaseRequisitionIdentifier'],
      numbered: { field: 'purchaseRequisitionIdentifier', prefix: 'PR-', after: 3100 },
      templates: {
        'Purchase Requisition': {},
        'Rush Requisition': {
          under: 'Purchase Requisition',
          presets: { notes: 'Needed today: please call the vendor.' },
        },
        Restock: {
          under: 'Purchase Requisition',
          presets: { notes: 'Up to the usual levels, please.' },
          brings: { purchaseRequisitionItems: [{ quantity: 10 }] },
        },
        'Services Requisition': {
          under: 'Purchase Requisition',
          presets: { purchaseTypeId: purchaseTypes.Services },
        },
      },
      collections: { purchaseRequisitionItems: 'PurchaseRequisitionItem' },
      dispositions: { Requested: 'Open', Approved: 'Open', Rejected: 'Closed' },
      may: { create: workshop, update: buyers },
      fields: {
        purchaseRequisitionIdentifier: text('Purchase Requisition', numbered),
        dispositionId: disposition(),
        requestedByPersonId: lookUp('Requested By', 'Person', {
          column: true,
          // A function, because the value differs from one requisition to the next and can't be
          // known when this declaration is loaded. It is taken from the record handed in, as the
          // site is further down.
          initially: ({ personId }) => personId,
        }),
        // Screens choose a type where nobody has.
        purchaseTypeId: { ...purchaseTypeId, initially: undefined },
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        partStoreId: partStoreId({ within: 'siteId' }),
        vendorStoreId: lookUp('Vendor Store', 'VendorStore', { column: true }),
        taskId: lookUp('Task', 'Task', { column: true, opens: 'task-details' }),
        workOrderId,
        purchaseOrderId: lookUp('Purchase Order', 'PurchaseOrder', { column: true, opens: 'purchase-order-details' }),
        closedByPersonId: lookUp('Closed By', 'Person'),
        closedDate: day('Closed'),
        notes: notes('Notes'),
      },
    }),
    lineKind('PurchaseRequisition', {
      entityId: 74,
      may: { create: workshop, update: buyers, delete: buyers },
      fields: { totalPrice: money('Total', { column: true, ...notNegative }) },
    }),
  ],
  cards: [
    listCard({
      name: 'purchase-requisitions-list',
      title: 'Purchase Requisitions',
      for: workshop,
      icon: 'purchase_order',
      lists: 'PurchaseRequisitionWithTotal',
      of: 'PurchaseRequisition',
      rows: [
        ['purchaseRequisitionIdentifier'],
        ['requestedByPerson.firstName', 'requestedByPerson.lastName', 'totalCost'],
        ['site.name', 'disposition.dispositionName'],
      ],
      orderBy: 'purchaseRequisitionId',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseRequisition',
      steps: ['Requested', 'Approved'],
      first: [partsBlock('PurchaseRequisition'), requestsBlock('PurchaseRequisition')],
      commands: [{ name: 'CreatePurchaseOrder' }],
      expands: ['Disposition.Status'],
      more: { specificationsView: { name: 'PurchaseRequisitionSpecifications', customSave: { postSave: 'postSave' } } },
    }),
    detailsCard({
      for: workshop,
      shows: 'PurchaseRequisitionItem',
      title: 'Purchase Requisition Part',
      more: { specificationsView: 'PurchaseRequisitionItemDetails' },
    }),
  ],
  actions: lineActions('PurchaseRequisition', { complete: priced }),
}
