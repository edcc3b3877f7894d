import { registerComponents } from '../core/registry'

registerComponents({
  EquivalentPartDetails: () => import('./equivalents/EquivalentPartDetails.vue'),
  PartEquivalentsDataTable: () => import('./equivalents/PartEquivalentsDataTable.vue'),
  PartSpecifications: () => import('./parts/PartSpecifications.vue'),
})
