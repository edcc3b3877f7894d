import { registerComponents } from '../core/registry'

registerComponents({
  Settings: () => import('./Settings.vue'),
})
