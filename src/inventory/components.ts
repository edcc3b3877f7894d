import { registerComponents } from '../core/registry'

registerComponents({
  InventoryLocations: () => import('./locations/InventoryLocations.vue'),
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartInventory: () => import('./count/PartInventory.vue'),
  PartInventoryForStockingLevels: () => import('./levels/PartInventoryForStockingLevels.vue'),
  PartStockingLevelsForPartWizardWrapper: () => import('./levels/PartStockingLevelsForPartWizardWrapper.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
})
