import { registerComponents } from '../core/registry'

registerComponents({
  ContentDetails: () => import('./details/ContentDetails.vue'),
})
