import { registerComponents } from '../core/registry'

registerComponents({
  GlManagement: () => import('./GlManagement.vue'),
  GlSpecifications: () => import('./GlSpecifications.vue'),
  GlSpecValuesForEntity: () => import('./GlSpecValuesForEntity.vue'),
})
