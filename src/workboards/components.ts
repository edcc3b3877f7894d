import { registerComponents } from '../core/registry'

registerComponents({
  WorkOrderWorkboard: () => import('./workOrders/WorkOrderWorkboard.vue'),
})
