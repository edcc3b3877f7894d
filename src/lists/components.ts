import { registerComponents } from '../core/registry'

registerComponents({
  Checklist: () => import('./Checklist.vue'),
  ContentList: () => import('./ContentList.vue'),
  InputAdvancedFilter: () => import('./filter/InputAdvancedFilter.vue'),
})
