import { registerComponents } from '../core/registry'

registerComponents({
  EntitySettings: () => import('./entitySettings/EntitySettings.vue'),
  Settings: () => import('./Settings.vue'),
})
