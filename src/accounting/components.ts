/*
 * Hands the core registry a loader for each accounting component under a fixed name, as a side
 * effect of importing this module. The imports sit inside functions, so a component's code is not
 * fetched until its loader is called.
 */
import { registerComponents } from '../core/registry'

// The keys are plain strings to whoever looks a component up, so renaming one can break a lookup
// without a type error here. A file can move freely as long as its path follows.
registerComponents({
  AccountingMonthEnd: () => import('./months/AccountingMonthEnd.vue'),
  AssetCostSummary: () => import('./costSummary/AssetCostSummary.vue'),
  AssetCostSummaryDetailsSpecifications: () => import('./costSummary/AssetCostSummaryDetailsSpecifications.vue'),
  Chart: () => import('./charts/Chart.vue'),
  ConfigurationPanel: () => import('./costSummary/ConfigurationPanel.vue'),
  CostSummaryMaintenanceCodeDetails: () => import('./costSummary/CostSummaryMaintenanceCodeDetails.vue'),
  // The name differs from that of the file behind it, DemoLineChart.
  DemoChart: () => import('./charts/DemoLineChart.vue'),
  FinancialTransactionDetails: () => import('./transactions/FinancialTransactionDetails.vue'),
  FleetCostSummary: () => import('./costSummary/FleetCostSummary.vue'),
  GlManagement: () => import('./GlManagement.vue'),
  GlSpecifications: () => import('./GlSpecifications.vue'),
  GlSpecValuesForEntity: () => import('./GlSpecValuesForEntity.vue'),
  MultiYearLineChart: () => import('./charts/MultiYearLineChart.vue'),
  PmCompliance: () => import('./pmCompliance/PmCompliance.vue'),
  PmComplianceAnalytics: () => import('./pmCompliance/PmComplianceAnalytics.vue'),
  PmStatusChart: () => import('./charts/PmStatusChart.vue'),
  PostRecurringCosts: () => import('./recurringCosts/PostRecurringCosts.vue'),
  SiteGlSpecs: () => import('./SiteGlSpecs.vue'),
  TopSummaryDetail: () => import('./costSummary/TopSummaryDetail.vue'),
})
