/*
 * Ties names to the components of the asset area, each through a function that imports the
 * component's file when it is called. Both registrations run as a side effect of importing this
 * module, which exports nothing. The second one builds on the first by using one of its names
 * again.
 */
import { registerComponents, registerCreations } from '../core/registry'

// The values are functions and not promises: writing import() without the arrow would load every
// one of these files at startup. The names are plain text to whoever looks a component up, so the
// compiler does not notice when one is renamed here alone.
registerComponents({
  AddMeterReading: () => import('./meters/AddMeterReading.vue'),
  AssetAssociationDetails: () => import('./AssetAssociationDetails.vue'),
  AssetDriverHistory: () => import('./drivers/AssetDriverHistory.vue'),
  AssetPmAssignmentDetails: () => import('./pm/AssetPmAssignmentDetails.vue'),
  AssetPmCheckpoint: () => import('./pm/AssetPmCheckpoint.vue'),
  AssetPmSummary: () => import('./pm/AssetPmSummary.vue'),
  AssetReportingAndAnalytics: () => import('./costs/AssetReportingAndAnalytics.vue'),
  AssetSpecifications: () => import('./AssetSpecifications.vue'),
  AssetWarrantyDetails: () => import('./warranties/AssetWarrantyDetails.vue'),
  AssetWarrantyInitialMetric: () => import('./warranties/AssetWarrantyInitialMetric.vue'),
  AssetWorkHistory: () => import('./history/AssetWorkHistory.vue'),
  AssetWorkHistoryDetails: () => import('./history/AssetWorkHistoryDetails.vue'),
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
  RecurringCosts: () => import('./costs/RecurringCosts.vue'),
  StandardRepairPmIntervalGroupMapping: () => import('./pm/StandardRepairPmIntervalGroupMapping.vue'),
  WorkHistoryDetailsPanel: () => import('./history/WorkHistoryDetailsPanel.vue'),
})

// The key repeats a name registered above, so the two have to change together. The value is
// spelled like the resource under which the service keeps meter readings.
registerCreations({ AddMeterReading: 'meterreadings' })
