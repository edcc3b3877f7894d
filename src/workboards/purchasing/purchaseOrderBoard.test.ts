/*
 * Tests the description of the purchasing board without drawing it: which request each drop sends,
 * which drops ask something first, and which columns show. The drops are tried through a shared
 * fixture that turns them into readable lines, while the other tests call the functions in the
 * description directly.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { constants } from '../../core/constants'
import { useSettings } from '../../core/stores/settings'
import { tryDrops } from '../board/tryDrops.fixture'
import { purchaseOrderBoard } from './purchaseOrderBoard'

// A fresh Pinia for each test, so that no setting of one case reaches the next.
beforeEach(() => setActivePinia(createPinia()))

it('takes each purchase along by one request, and nothing anywhere else', async () => {
  // Compared as a whole, so a drop that is added or lost fails here as well. The ids differ by
  // tile: storeroom 1, part 2, requisitions 3 and 4, order 5, receipts 6 to 8. A request that
  // takes the wrong record thus shows a wrong number. A rule with several columns in `from` gives
  // a line for each.
  expect(await tryDrops(purchaseOrderBoard)).toEqual({
    'toOrder > awaitingApproval': 'POST CreatePurchaseRequisitionFromPart?partId=2&partStoreId=1',
    'toOrder > a tile in awaitingApproval': 'PUT UpdatePurchaseRequisitionFromPart?partId=2&purchaseRequisitionId=3',
    'toOrder > approved': 'POST CreatePurchaseRequisitionFromPart?partId=2&partStoreId=1',
    'toOrder > a tile in approved': 'PUT UpdatePurchaseRequisitionFromPart?partId=2&purchaseRequisitionId=4',
    'awaitingApproval > approved': 'PUT UpdatePurchaseRequisitionToApproved?purchaseRequisitionId=3',
    'toOrder > inProcess': 'POST CreatePurchaseOrderFromPart?partId=2&partStoreId=1',
    'toOrder > a tile in inProcess': 'PUT UpdatePurchaseOrderFromPart?partId=2&purchaseOrderId=5',
    'awaitingApproval > inProcess': 'POST CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=3',
    'awaitingApproval > a tile in inProcess':
      'PUT UpdatePurchaseOrderFromPart?purchaseRequisitionId=3&purchaseOrderId=5',
    'approved > inProcess': 'POST CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=4',
    'approved > a tile in inProcess': 'PUT UpdatePurchaseOrderFromPart?purchaseRequisitionId=4&purchaseOrderId=5',
    'toOrder > receipt': 'POST CreatePurchaseReceiptFromPart?partId=2&partStoreId=1',
    'toOrder > a tile in receipt': 'PUT UpdatePurchaseReceiptFromPart?partId=2&purchaseReceiptId=6',
    'inProcess > receipt': 'POST createPurchaseReceiptFromPurchaseOrder?purchaseOrderId=5',
    'receipt > receiptApproved': 'PUT UpdatePurchaseReceiptToApproved?purchaseReceiptId=6',
    'receipt > okToPay': 'PUT UpdatePurchaseReceiptToOkToPay?purchaseReceiptId=6',
    'receiptApproved > okToPay': 'PUT UpdatePurchaseReceiptToOkToPay?purchaseReceiptId=7',
    'receipt > closed': 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=6',
    'receiptApproved > closed': 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=7',
    'okToPay > closed': 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=8',
  })
})

const [parts, services] = [1, 2]
// Both conditions must hold: a requisition of parts without lines has nothing to choose from, and
// one of services is ordered as it is.
it.each([
  [parts, [{}], true],
  [parts, [], false],
  [services, [{}], false],
])('asks what to order only where there are parts: type %i with %j', (purchaseTypeId, lines, isAsked) => {
  const asking = purchaseOrderBoard.drops.filter(({ asksFirst }) =>
    asksFirst?.({ purchaseTypeId, purchaseRequisitionItems: lines }),
  )
  // Exactly one drop may ask. The one onto an order's tile has the same columns, but no
  // `asksFirst`.
  const drop = expect.objectContaining({ to: 'inProcess', from: ['awaitingApproval', 'approved'] })
  expect(asking).toEqual(isAsked ? [drop] : [])
})

const always = ['On Order/In Process', 'Receipt', 'Receipt Approved', 'OK to Pay', 'Closed']
it.each([
  ['True', ['Awaiting Approval', ...always]],
  ['false', always],
  [undefined, always],
])('shows what awaits approval where that is needed: %s', (value, titles) => {
  const key = constants.Procurement.APPROVAL_PROCESS_ENABLED
  // Without a value there is no setting at all, which must hide the column just as 'false' does.
  useSettings().items = value ? [{ settingId: 1, key, value, settingTypeId: 1 }] : []
  // A column without `isShown` shows. 'To Order' and 'Approved' are in the description, but in
  // none of the cases here.
  const shown = purchaseOrderBoard.columns.filter(({ isShown }) => !isShown || isShown())
  expect(shown.map(({ title }) => title)).toEqual(['Part Storeroom', 'Site', ...titles])
})
