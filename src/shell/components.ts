import { registerComponents } from '../core/registry'

registerComponents({
  CreateNewMessage: () => import('./messages/CreateNewMessage.vue'),
})
