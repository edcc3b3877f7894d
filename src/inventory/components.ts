import { registerComponents } from '../core/registry'

registerComponents({
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartInventory: () => import('./count/PartInventory.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
})
