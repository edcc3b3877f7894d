import { registerComponents } from '../core/registry'

registerComponents({
  AssetSpecifications: () => import('./AssetSpecifications.vue'),
})
