/*
 * Holds the fields, line kinds and list blocks that several purchase documents share, along with
 * the purchase types themselves. A document's name is the thread through it: from 'PurchaseOrder'
 * come the item kind, the key field and the sort field by adding a suffix or lowering the first
 * letter. The type then decides which list a document shows, parts or work requests, and its
 * status whether that list can grow.
 */
import type { Feature } from '../../../definitions/feature.ts'
import {
  type Condition,
  hasStatus,
  is,
  kind,
  type Kind,
  lookUp,
  lowerFirst,
  number,
  price,
  type Role,
  spaced,
} from '../../../definitions/kind.ts'
import { type Related, relatedBlock } from '../../../definitions/related.ts'
import type { Row } from '../../../query.ts'
import { requestRows } from '../../maintenance/workRequests.ts'

/** What requisitions, orders, receipts and returns have in common. */

/** By their names. Screens know these ids. */
export const purchaseTypes = { Parts: 1, Services: 2 }

/** Services are bought as work requests, everything else as parts. */
export const isForServices = ({ purchaseTypeId, purchaseReturnTypeId }: Row) =>
  (purchaseTypeId ?? purchaseReturnTypeId) === purchaseTypes.Services

export const buyers: Role[] = ['clerk', 'manager']

export const numbered = { readonly: true, column: true, control: { placeholder: 'Numbered when saved' } }
export const purchaseTypeId = lookUp('Type', 'PurchaseType', {
  required: true,
  column: true,
  // Matches the `Parts` id that `partsBlock` tests for, so a document that keeps this value shows
  // the parts list.
  initially: () => purchaseTypes.Parts,
})
export const workOrderId = lookUp('Work Order', 'WorkOrder', { column: true, opens: 'work-order-details' })
/**
 * What is passed in is spread last, so it can add options such as `required` and also replace
 * `opens`.
 */
export const partStoreId = (more: object = {}) =>
  lookUp('Storeroom', 'PartStore', { opens: 'part-store-details', ...more })

/**
 * The limit is given twice, to the input control and as a rule of the field. Zero passes both.
 */
export const notNegative = { control: { min: 0 }, rules: { NumericMinimum: 0 } }

/** The kind of the parts that stand on a document, each with its quantity and price. */
export const lineKind = (document: string, { fields, ...more }: Partial<Kind>) =>
  kind(`${document}Item`, 'procurement', `${lowerFirst(document)}Items`, {
    title: `${spaced(document)} Part`,
    shownBy: ['part.manufacturerIdentifier', 'part.description'],
    may: { create: buyers, update: buyers, delete: buyers },
    fields: {
      [`${lowerFirst(document)}Id`]: lookUp(spaced(document), document, {
        required: true,
        control: { readonly: true },
      }),
      partId: lookUp('Part', 'Part', { required: true, column: true, opens: 'part-details' }),
      quantity: number('Quantity', { required: true, column: true, initially: () => 1, ...notNegative }),
      price: price('Price', { column: true, ...notNegative }),
      ...fields,
    },
    ...more,
  })

/** A list below a document that only those of one type have. Once that is closed, nothing is added. */
const blockFor = (type: Condition, related: Related, more: object) => (kinds: Kind[]) => {
  // `relationship` is taken out so that it can be rebuilt with the condition for adding, while the
  // rest of the block stays as it is.
  const { relationship, ...block } = relatedBlock(related)(kinds)
  const only = (condition: Condition) => ({ operation: { filter: { logic: 'and', filters: [condition] } } })
  // Two separate conditions: the type governs whether the block is visible, the open status
  // whether it can be added to. `more` comes after `canAdd` and can therefore replace it.
  return { ...block, visible: only(type), relationship: { ...relationship, canAdd: only(hasStatus('Open')), ...more } }
}

/**
 * For 'PurchaseOrder' this lists 'PurchaseOrderItem' by `purchaseOrderId`, sorted by
 * `purchaseOrderItemId`. Pass `typeId` for a document that keeps its type in another field.
 */
export const partsBlock = (document: string, typeId = 'purchaseTypeId') =>
  blockFor(
    is(typeId, purchaseTypes.Parts),
    {
      lists: `${document}Item`,
      title: 'Parts',
      by: `${lowerFirst(document)}Id`,
      rows: [['part.manufacturerIdentifier'], ['part.description'], ['Quantity: quantity', 'Price: price']],
      orderBy: `${lowerFirst(document)}ItemId`,
    },
    {},
  )

/**
 * The counterpart for services. It expects work requests to carry the document's key, such as
 * `purchaseOrderId`, and hands `more` to the relationship of the block.
 */
export const requestsBlock = (document: string, more = {}) =>
  blockFor(
    is('purchaseTypeId', purchaseTypes.Services),
    {
      lists: 'WorkRequest',
      by: `${lowerFirst(document)}Id`,
      rows: requestRows,
      orderBy: 'workRequestId',
    },
    more,
  )

export const purchaseDocuments: Feature = {
  kinds: [kind('PurchaseType', 'procurement', 'purchaseTypes', { shownBy: ['purchaseTypeName'] })],
  // String keys keep the order they were written in, so 'Parts' is added before 'Services', in
  // line with the ids 1 and 2.
  fill: ({ add }) =>
    Object.keys(purchaseTypes).forEach((purchaseTypeName) => add('PurchaseType', { purchaseTypeName })),
}
