import { registerComponents } from '../core/registry'

registerComponents({
  PartAdjustment: () => import('./adjusting/PartAdjustment.vue'),
  PartAdjustmentForm: () => import('./adjusting/PartAdjustmentForm.vue'),
  PartTransfer: () => import('./transfers/PartTransfer.vue'),
})
