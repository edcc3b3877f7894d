/*
 * Makes the inventory components known to the registry by name, each with a function that imports
 * it. Nothing of a component is loaded until its function is called, which keeps these screens out
 * of the code that is loaded at the start. Two of the names are used again further down, for a
 * child form and for a first read.
 */
import { registerChildForm, registerComponents, registerFirstRead } from '../core/registry'
import { fetchCore } from './parts/fetchCore'

registerComponents({
  AddPartToPartstore: () => import('./wizard/AddPartToPartstore.vue'),
  CreatePartsPurchaseReceipt: () => import('./purchasing/receipts/CreatePartsPurchaseReceipt.vue'),
  CreatePurchaseOrder: () => import('./purchasing/orders/CreatePurchaseOrder.vue'),
  CreateServicesPurchaseReceipt: () => import('./purchasing/receipts/CreateServicesPurchaseReceipt.vue'),
  EquivalentPartDetails: () => import('./equivalents/EquivalentPartDetails.vue'),
  InventoryLocations: () => import('./locations/InventoryLocations.vue'),
  NewStockSpecifications: () => import('./wizard/NewStockSpecifications.vue'),
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartCostBreakdown: () => import('./parts/PartCostBreakdown.vue'),
  PartEquivalentsDataTable: () => import('./equivalents/PartEquivalentsDataTable.vue'),
  PartInventory: () => import('./count/PartInventory.vue'),
  PartInventoryForStockingLevels: () => import('./levels/PartInventoryForStockingLevels.vue'),
  PartInventorySpecifications: () => import('./parts/PartInventorySpecifications.vue'),
  // `registerFirstRead` below repeats this name as a string, so the two must be changed together.
  PartSpecifications: () => import('./parts/PartSpecifications.vue'),
  PartStockingLevelsForPartWizardWrapper: () => import('./levels/PartStockingLevelsForPartWizardWrapper.vue'),
  PartStoreLocations: () => import('./parts/PartStoreLocations.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
  PurchaseOrderReport: () => import('./purchasing/orders/PurchaseOrderReport.vue'),
  PurchaseOrderSpecifications: () => import('./purchasing/orders/PurchaseOrderSpecifications.vue'),
  PurchaseReceiptSpecifications: () => import('./purchasing/receipts/PurchaseReceiptSpecifications.vue'),
  // This key is also the name given to `registerChildForm`, and must stay the same as there.
  PurchaseRequisitionItemDetails: () => import('./purchasing/requisitions/PurchaseRequisitionItemDetails.vue'),
  PurchaseRequisitionSpecifications: () => import('./purchasing/requisitions/PurchaseRequisitionSpecifications.vue'),
  PurchaseReturnSpecifications: () => import('./purchasing/returns/PurchaseReturnSpecifications.vue'),
  Wizard: () => import('./wizard/Wizard.vue'),
})

// Quantity, price and total of a line follow from each other wherever it is entered.
registerChildForm('purchaserequisitionitems', 'PurchaseRequisitionItemDetails')

// `fetchCore` is imported directly, unlike the components, so it is at hand before
// PartSpecifications.vue has been loaded.
registerFirstRead('PartSpecifications', fetchCore)
