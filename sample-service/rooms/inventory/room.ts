/*
 * Joins the features of parts, storerooms, stock movements and purchases into the single
 * `inventory` value.
 */
import { join } from '../../definitions/feature.ts'
import { corrections } from './corrections.ts'
import { fillPurchases } from './purchasing/firstPurchases.ts'
import { newStock } from './newStock.ts'
import { parts } from './parts.ts'
import { stockFigures } from './partsInStoreroom.ts'
import { partUsage } from './partUsage.ts'
import { purchaseDocuments } from './purchasing/documents.ts'
import { purchaseOrderReport } from './purchasing/orderReport.ts'
import { purchaseOrders } from './purchasing/orders.ts'
import { purchaseReceipts } from './purchasing/receipts.ts'
import { purchaseRequisitions } from './purchasing/requisitions.ts'
import { purchaseReturns } from './purchasing/returns.ts'
import { purchaseTotals } from './purchasing/totals.ts'
import { smallParts } from './smallParts.ts'
import { stocking } from './stocking.ts'
import { stockMovements } from './stockMovements.ts'
import { partStock } from './storerooms.ts'
import { vendors } from './vendors.ts'

/**
 * Some of these fill in records that others read: `partStock` stocks the parts it finds, and
 * `smallParts` adds parts with a storeroom of their own, so small parts added before it would land
 * in the ordinary storerooms too. The object at the end only brings in the filling of purchases.
 */
export const inventory = join(
  vendors,
  parts,
  partStock,
  partUsage,
  smallParts,
  stocking,
  stockMovements,
  corrections,
  newStock,
  stockFigures,
  purchaseDocuments,
  purchaseOrders,
  purchaseOrderReport,
  purchaseRequisitions,
  purchaseReceipts,
  purchaseReturns,
  purchaseTotals,
  { fillLast: fillPurchases },
)
