import { registerComponents } from '../core/registry'

registerComponents({
  CreateNewMessage: () => import('./messages/CreateNewMessage.vue'),
  NavigationSettings: () => import('./menu/NavigationSettings.vue'),
  NotificationSettings: () => import('./messages/NotificationSettings.vue'),
})
