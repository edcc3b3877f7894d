import { join } from '../../definitions/feature.ts'
import { corrections } from './corrections.ts'
import { fillPurchases } from './firstPurchases.ts'
import { newStock } from './newStock.ts'
import { parts } from './parts.ts'
import { stockFigures } from './partsInStoreroom.ts'
import { partUsage } from './partUsage.ts'
import { purchaseDocuments } from './purchaseDocuments.ts'
import { purchaseOrderReport } from './purchaseOrderReport.ts'
import { purchaseOrders } from './purchaseOrders.ts'
import { purchaseReceipts } from './purchaseReceipts.ts'
import { purchaseRequisitions } from './purchaseRequisitions.ts'
import { purchaseReturns } from './purchaseReturns.ts'
import { purchaseTotals } from './purchaseTotals.ts'
import { smallParts } from './smallParts.ts'
import { stocking } from './stocking.ts'
import { stockMovements } from './stockMovements.ts'
import { partStock } from './storerooms.ts'
import { vendors } from './vendors.ts'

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
