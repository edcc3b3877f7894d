import { registerComponents } from '../core/registry'

registerComponents({
  EquivalentPartDetails: () => import('./equivalents/EquivalentPartDetails.vue'),
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartCostBreakdown: () => import('./parts/PartCostBreakdown.vue'),
  PartEquivalentsDataTable: () => import('./equivalents/PartEquivalentsDataTable.vue'),
  PartInventorySpecifications: () => import('./parts/PartInventorySpecifications.vue'),
  PartSpecifications: () => import('./parts/PartSpecifications.vue'),
  PartStoreLocations: () => import('./parts/PartStoreLocations.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
})
