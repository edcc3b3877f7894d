import { registerComponents } from '../core/registry'

registerComponents({
  InventoryLocations: () => import('./locations/InventoryLocations.vue'),
  PartInventoryForStockingLevels: () => import('./levels/PartInventoryForStockingLevels.vue'),
})
