import { registerComponents } from '../core/registry'

registerComponents({
  AssetAssociationDetails: () => import('./AssetAssociationDetails.vue'),
  AssetDriverHistory: () => import('./drivers/AssetDriverHistory.vue'),
  AssetReportingAndAnalytics: () => import('./costs/AssetReportingAndAnalytics.vue'),
  AssetSpecifications: () => import('./AssetSpecifications.vue'),
  AssetWarrantyDetails: () => import('./warranties/AssetWarrantyDetails.vue'),
  AssetWarrantyInitialMetric: () => import('./warranties/AssetWarrantyInitialMetric.vue'),
  AssetWorkHistory: () => import('./history/AssetWorkHistory.vue'),
  AssetWorkHistoryDetails: () => import('./history/AssetWorkHistoryDetails.vue'),
  DriverAssignmentSpecifications: () => import('./drivers/DriverAssignmentSpecifications.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
  OperationalHourDetails: () => import('./hours/OperationalHourDetails.vue'),
  RecurringCosts: () => import('./costs/RecurringCosts.vue'),
  WorkHistoryDetailsPanel: () => import('./history/WorkHistoryDetailsPanel.vue'),
})
