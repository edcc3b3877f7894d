import { registerComponents } from '../core/registry'

registerComponents({
  ContentDetails: () => import('./details/ContentDetails.vue'),
  CreateEntity: () => import('./creation/CreateEntity.vue'),
  CreateTemplatedEntity: () => import('./creation/CreateTemplatedEntity.vue'),
  SelectEntity: () => import('./creation/SelectEntity.vue'),
})
