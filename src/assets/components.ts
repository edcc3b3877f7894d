import { registerComponents } from '../core/registry'

registerComponents({
  AddMeterReading: () => import('./meters/AddMeterReading.vue'),
  AssetDriverHistory: () => import('./drivers/AssetDriverHistory.vue'),
  AssetPmAssignmentDetails: () => import('./pm/AssetPmAssignmentDetails.vue'),
  AssetPmCheckpoint: () => import('./pm/AssetPmCheckpoint.vue'),
  AssetPmSummary: () => import('./pm/AssetPmSummary.vue'),
  AssetSpecifications: () => import('./AssetSpecifications.vue'),
  DriverAssignmentSpecifications: () => import('./drivers/DriverAssignmentSpecifications.vue'),
  MeterAssociationDetails: () => import('./meters/MeterAssociationDetails.vue'),
  MeterDetails: () => import('./meters/MeterDetails.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
  OperationalHourDetails: () => import('./hours/OperationalHourDetails.vue'),
  PmIntervalAssociations: () => import('./pm/PmIntervalAssociations.vue'),
  PmMetricSpecifications: () => import('./pm/PmMetricSpecifications.vue'),
  PmMetricTypeDetails: () => import('./pm/PmMetricTypeDetails.vue'),
  PmTree: () => import('./pm/PmTree.vue'),
  StandardRepairPmIntervalGroupMapping: () => import('./pm/StandardRepairPmIntervalGroupMapping.vue'),
})
