import { registerComponents } from '../core/registry'

registerComponents({
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
  PmMetricSpecifications: () => import('./pm/PmMetricSpecifications.vue'),
  PmMetricTypeDetails: () => import('./pm/PmMetricTypeDetails.vue'),
  PmTree: () => import('./pm/PmTree.vue'),
})
