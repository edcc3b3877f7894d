import { registerComponents } from '../core/registry'

registerComponents({
  AccountingMonthEnd: () => import('./months/AccountingMonthEnd.vue'),
  AllocatedCostAssets: () => import('./allocatedCosts/AllocatedCostAssets.vue'),
  AllocatedCostSpecifications: () => import('./allocatedCosts/AllocatedCostSpecifications.vue'),
  Chart: () => import('./charts/Chart.vue'),
  DemoChart: () => import('./charts/DemoLineChart.vue'),
  FinancialTransactionDetails: () => import('./transactions/FinancialTransactionDetails.vue'),
  GlManagement: () => import('./GlManagement.vue'),
  GlSpecifications: () => import('./GlSpecifications.vue'),
  GlSpecValuesForEntity: () => import('./GlSpecValuesForEntity.vue'),
  MultiYearLineChart: () => import('./charts/MultiYearLineChart.vue'),
  PmStatusChart: () => import('./charts/PmStatusChart.vue'),
  PostRecurringCosts: () => import('./recurringCosts/PostRecurringCosts.vue'),
  SiteGlSpecs: () => import('./SiteGlSpecs.vue'),
})
