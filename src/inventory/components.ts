import { registerComponents } from '../core/registry'

registerComponents({
  PartInventory: () => import('./count/PartInventory.vue'),
})
