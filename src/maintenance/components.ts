import { registerNewItemLogic } from '../core/newItemLogic'
import { registerComponents } from '../core/registry'

registerComponents({
  AddWorkRequest: () => import('./reportProblem/AddWorkRequest.vue'),
  CampaignAssets: () => import('./campaigns/CampaignAssets.vue'),
  ChecklistSpecifications: () => import('./checklists/ChecklistSpecifications.vue'),
  MobileTasks: () => import('./requestPage/MobileTasks.vue'),
  ToDoForm: () => import('./ToDoForm.vue'),
  ToDoList: () => import('./ToDoList.vue'),
  WorkEstimateSpecifications: () => import('./estimates/WorkEstimateSpecifications.vue'),
  WorkOrderSpecifications: () => import('./workOrders/WorkOrderSpecifications.vue'),
  WorkOrderSummary: () => import('./workOrders/WorkOrderSummary.vue'),
  WorkRequestDetail: () => import('./requestPage/WorkRequestDetail.vue'),
  WorkOrderReportHeader: () => import('./workOrders/WorkOrderReportHeader.vue'),
  PartsAndLabor: () => import('./workOrders/PartsAndLabor.vue'),
  WorkRequestPmInterval: () => import('./requests/WorkRequestPmInterval.vue'),
  WorkRequestSpecifications: () => import('./requests/WorkRequestSpecifications.vue'),
})

registerNewItemLogic('task', async (relatedItem) => {
  // Whoever adds a task to a work request has already said which one.
  if (!relatedItem.workOrderId || relatedItem.workRequestId) return [{ action: 'ok' }]
  const { NewWorkOrderTaskLogic } = await import('./NewWorkOrderTaskLogic')
  return NewWorkOrderTaskLogic.run(relatedItem)
})
