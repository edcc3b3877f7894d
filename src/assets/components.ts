import { registerComponents } from '../core/registry'

registerComponents({
  PmMetricSpecifications: () => import('./pm/PmMetricSpecifications.vue'),
  PmMetricTypeDetails: () => import('./pm/PmMetricTypeDetails.vue'),
  PmTree: () => import('./pm/PmTree.vue'),
})
