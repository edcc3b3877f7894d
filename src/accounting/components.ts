import { registerComponents } from '../core/registry'

registerComponents({
  Chart: () => import('./charts/Chart.vue'),
  DemoChart: () => import('./charts/DemoLineChart.vue'),
  GlManagement: () => import('./GlManagement.vue'),
  GlSpecifications: () => import('./GlSpecifications.vue'),
  GlSpecValuesForEntity: () => import('./GlSpecValuesForEntity.vue'),
  MultiYearLineChart: () => import('./charts/MultiYearLineChart.vue'),
  PmStatusChart: () => import('./charts/PmStatusChart.vue'),
})
