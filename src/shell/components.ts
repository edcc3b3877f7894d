import { registerComponents } from '../core/registry'

registerComponents({
  CreateNewMessage: () => import('./messages/CreateNewMessage.vue'),
  NotificationSettings: () => import('./messages/NotificationSettings.vue'),
})
