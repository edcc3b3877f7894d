import { registerComponents } from '../core/registry'

registerComponents({
  InventoryLocations: () => import('./locations/InventoryLocations.vue'),
  PartInventoryForStockingLevels: () => import('./levels/PartInventoryForStockingLevels.vue'),
  PartStockingLevelsForPartWizardWrapper: () => import('./levels/PartStockingLevelsForPartWizardWrapper.vue'),
})
