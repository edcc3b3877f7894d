/*
 * Registers components of the shell by name, with loaders that import them only when called.
 */
import { registerComponents } from '../core/registry'

registerComponents({
  CreateNewMessage: () => import('./notifications/CreateNewMessage.vue'),
  NavigationSettings: () => import('./menu/NavigationSettings.vue'),
  NotificationSettings: () => import('./notifications/NotificationSettings.vue'),
})
