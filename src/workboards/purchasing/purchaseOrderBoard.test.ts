import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { constants } from '../../core/constants'
import { useSettings } from '../../core/stores/settings'
import { requestOf } from '../board/drop.fixture'
import { purchaseOrderBoard } from './purchaseOrderBoard'

beforeEach(() => setActivePinia(createPinia()))

const fromRequisition = 'POST CreatePurchaseOrderFromPurchaseRequisition?purchaseRequisitionId=1'
const ontoTile = true

it.each([
  ['toOrder', 'awaitingApproval', 'POST CreatePurchaseRequisitionFromPart?partId=1&partStoreId=12'],
  ['toOrder', 'awaitingApproval', 'PUT UpdatePurchaseRequisitionFromPart?partId=1&purchaseRequisitionId=2', ontoTile],
  ['toOrder', 'approved', 'POST CreatePurchaseRequisitionFromPart?partId=1&partStoreId=12'],
  ['awaitingApproval', 'approved', 'PUT UpdatePurchaseRequisitionToApproved?purchaseRequisitionId=1'],
  ['toOrder', 'approved', 'PUT UpdatePurchaseRequisitionFromPart?partId=1&purchaseRequisitionId=2', ontoTile],
  ['toOrder', 'inProcess', 'POST CreatePurchaseOrderFromPart?partId=1&partStoreId=12'],
  ['awaitingApproval', 'inProcess', fromRequisition],
  ['approved', 'inProcess', fromRequisition],
  ['toOrder', 'inProcess', 'PUT UpdatePurchaseOrderFromPart?partId=1&purchaseOrderId=2', ontoTile],
  [
    'awaitingApproval',
    'inProcess',
    'PUT UpdatePurchaseOrderFromPart?purchaseRequisitionId=1&purchaseOrderId=2',
    ontoTile,
  ],
  ['toOrder', 'receipt', 'POST CreatePurchaseReceiptFromPart?partId=1&partStoreId=12'],
  ['inProcess', 'receipt', 'POST createPurchaseReceiptFromPurchaseOrder?purchaseOrderId=1'],
  ['toOrder', 'receipt', 'PUT UpdatePurchaseReceiptFromPart?partId=1&purchaseReceiptId=2', ontoTile],
  ['receipt', 'receiptApproved', 'PUT UpdatePurchaseReceiptToApproved?purchaseReceiptId=1'],
  ['receipt', 'okToPay', 'PUT UpdatePurchaseReceiptToOkToPay?purchaseReceiptId=1'],
  ['receiptApproved', 'okToPay', 'PUT UpdatePurchaseReceiptToOkToPay?purchaseReceiptId=1', ontoTile],
  ['receipt', 'closed', 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=1'],
  ['receiptApproved', 'closed', 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=1'],
  ['okToPay', 'closed', 'PUT UpdatePurchaseReceiptToClosed?purchaseReceiptId=1'],
  // Nobody receives what was not ordered, and no order joins a receipt.
  ['awaitingApproval', 'receipt', undefined],
  ['inProcess', 'receipt', undefined, ontoTile],
  ['inProcess', 'awaitingApproval', undefined],
  ['okToPay', 'receipt', undefined],
  ['receipt', 'receipt', undefined],
])('a drop from %s into %s asks for %s', async (from, to, request, isOntoTile = false) => {
  expect(await requestOf(purchaseOrderBoard, from, to, isOntoTile)).toBe(request)
})

const [parts, services] = [1, 2]
it.each([
  [parts, [{}], 'asks first'],
  [parts, [], fromRequisition],
  [services, [{}], fromRequisition],
])('lets people choose only where there are parts: type %i with %j', async (purchaseTypeId, lines, request) => {
  const requisition = { purchaseTypeId, purchaseRequisitionItems: lines }
  expect(await requestOf(purchaseOrderBoard, 'awaitingApproval', 'inProcess', false, requisition)).toBe(request)
})

const always = ['name', 'siteName', 'inProcess', 'receipt', 'receiptApproved', 'okToPay', 'closed']
it.each([
  ['True', ['name', 'siteName', 'awaitingApproval', ...always.slice(2)]],
  ['false', always],
  [undefined, always],
])('shows its columns by the setting for approvals: %s', (value, fields) => {
  const key = constants.Procurement.APPROVAL_PROCESS_ENABLED
  useSettings().items = value ? [{ settingId: 1, key, value, settingTypeId: 1 }] : []
  const shown = purchaseOrderBoard.columns.filter(({ isShown }) => !isShown || isShown())
  expect(shown.map(({ field }) => field)).toEqual(fields)
})
