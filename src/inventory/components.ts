import { registerComponents } from '../core/registry'

registerComponents({
  AddPartToPartstore: () => import('./wizard/AddPartToPartstore.vue'),
  InventoryLocations: () => import('./locations/InventoryLocations.vue'),
  NewStockSpecifications: () => import('./wizard/NewStockSpecifications.vue'),
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartInventory: () => import('./count/PartInventory.vue'),
  PartInventoryForStockingLevels: () => import('./levels/PartInventoryForStockingLevels.vue'),
  PartStockingLevelsForPartWizardWrapper: () => import('./levels/PartStockingLevelsForPartWizardWrapper.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
  Wizard: () => import('./wizard/Wizard.vue'),
})
