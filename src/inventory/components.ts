import { registerChildForm, registerComponents } from '../core/registry'

registerComponents({
  AddPartToPartstore: () => import('./wizard/AddPartToPartstore.vue'),
  CreatePartsPurchaseReceipt: () => import('./receipts/CreatePartsPurchaseReceipt.vue'),
  CreatePurchaseOrder: () => import('./orders/CreatePurchaseOrder.vue'),
  CreateServicesPurchaseReceipt: () => import('./receipts/CreateServicesPurchaseReceipt.vue'),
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
  PartSpecifications: () => import('./parts/PartSpecifications.vue'),
  PartStockingLevelsForPartWizardWrapper: () => import('./levels/PartStockingLevelsForPartWizardWrapper.vue'),
  PartStoreLocations: () => import('./parts/PartStoreLocations.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
  PurchaseOrderReport: () => import('./orders/PurchaseOrderReport.vue'),
  PurchaseOrderSpecifications: () => import('./orders/PurchaseOrderSpecifications.vue'),
  PurchaseReceiptSpecifications: () => import('./receipts/PurchaseReceiptSpecifications.vue'),
  PurchaseRequisitionItemDetails: () => import('./requisitions/PurchaseRequisitionItemDetails.vue'),
  PurchaseRequisitionSpecifications: () => import('./requisitions/PurchaseRequisitionSpecifications.vue'),
  PurchaseReturnSpecifications: () => import('./returns/PurchaseReturnSpecifications.vue'),
  Wizard: () => import('./wizard/Wizard.vue'),
})

// Quantity, price and total of a line follow from each other wherever it is entered.
registerChildForm('purchaserequisitionitems', 'PurchaseRequisitionItemDetails')
