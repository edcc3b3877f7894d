/*
 * Tells the registry how to load screen components by name. Importing this module is enough, as
 * the registration runs as a side effect, and each component's own module is imported only when
 * its loader is called.
 */
import { registerComponents } from '../core/registry'

// The keys are what views ask for by name, as "ContentDetails", so renaming one breaks the views
// that use it.
registerComponents({
  BarcodesList: () => import('./blocks/BarcodesList.vue'),
  ContentDetails: () => import('./details/ContentDetails.vue'),
  ContentSummary: () => import('./figures/ContentSummary.vue'),
  CreateEntity: () => import('./creation/CreateEntity.vue'),
  CreateTemplatedEntity: () => import('./creation/CreateTemplatedEntity.vue'),
  DispositionStepper: () => import('./blocks/DispositionStepper.vue'),
  DocumentList: () => import('./documents/DocumentList.vue'),
  IconSelect: () => import('../widgets/IconSelect.vue'),
  KeyValue: () => import('../widgets/KeyValue.vue'),
  KpiLinkBlock: () => import('./figures/KpiLinkBlock.vue'),
  Relationship: () => import('./related/RelationshipComponent.vue'),
  SelectEntity: () => import('./creation/SelectEntity.vue'),
  StandardRepairPartSpecifications: () => import('./related/StandardRepairPartSpecifications.vue'),
})
