/*
 * Registers both workboards by name, with their code loaded on demand.
 */
import { registerComponents } from '../core/registry'

registerComponents({
  PurchaseOrderWorkboard: () => import('./purchasing/PurchaseOrderWorkboard.vue'),
  WorkOrderWorkboard: () => import('./workOrders/WorkOrderWorkboard.vue'),
})
