import { registerComponents } from '../core/registry'

registerComponents({
  AssetDriverHistory: () => import('./drivers/AssetDriverHistory.vue'),
  AssetSpecifications: () => import('./AssetSpecifications.vue'),
  DriverAssignmentSpecifications: () => import('./drivers/DriverAssignmentSpecifications.vue'),
  OperationalHourDetails: () => import('./hours/OperationalHourDetails.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
  PmMetricSpecifications: () => import('./pm/PmMetricSpecifications.vue'),
  PmMetricTypeDetails: () => import('./pm/PmMetricTypeDetails.vue'),
  PmTree: () => import('./pm/PmTree.vue'),
})
