import { registerNewItemLogic } from '../core/newItemLogic'
import { registerComponents } from '../core/registry'

registerComponents({
  CampaignAssets: () => import('./campaigns/CampaignAssets.vue'),
  ChecklistSpecifications: () => import('./checklists/ChecklistSpecifications.vue'),
  CreateExternalWorkOrderFromWorkRequest: () => import('./conversions/CreateExternalWorkOrderFromWorkRequest.vue'),
  CreateInternalWorkOrderFromWorkRequest: () => import('./conversions/CreateInternalWorkOrderFromWorkRequest.vue'),
  CreatePurchaseOrderFromWorkOrder: () => import('./conversions/CreatePurchaseOrderFromWorkOrder.vue'),
  CreatePurchaseRequisitionFromTask: () => import('./conversions/CreatePurchaseRequisitionFromTask.vue'),
  CreateWorkEstimateFromWorkRequest: () => import('./conversions/CreateWorkEstimateFromWorkRequest.vue'),
  CreateWorkOrderFromWorkEstimate: () => import('./conversions/CreateWorkOrderFromWorkEstimate.vue'),
  ToDoForm: () => import('./ToDoForm.vue'),
  ToDoList: () => import('./ToDoList.vue'),
  WorkOrderSummary: () => import('./workOrders/WorkOrderSummary.vue'),
  WorkOrderReportHeader: () => import('./workOrders/WorkOrderReportHeader.vue'),
  PartsAndLabor: () => import('./workOrders/PartsAndLabor.vue'),
})

registerNewItemLogic('task', async (relatedItem) => {
  // Whoever adds a task to a work request has already said which one.
  if (!relatedItem.workOrderId || relatedItem.workRequestId) return [{ action: 'ok' }]
  const { NewWorkOrderTaskLogic } = await import('./NewWorkOrderTaskLogic')
  return NewWorkOrderTaskLogic.run(relatedItem)
})
