/*
 * Tells the core's registries which components maintenance brings, which of them create records,
 * and what happens before a new task is made. It exports nothing and works through its three calls
 * alone, so it has to be imported before a component is looked up by name. The components are
 * given as functions that import them, and the logic for tasks is loaded in the same late way, so
 * that importing this module loads none of those screens.
 */
import { loadInTime } from '../core/loadInTime'
import { registerNewItemLogic } from '../core/newItemLogic'
import { registerComponents, registerCreations } from '../core/registry'

// A key is the name a component is registered under, and its value a function, so that the import
// runs only when somebody calls it. A static import here would load the screens together with this
// module. The paths are literals, which a bundler needs to find the modules it splits off.
registerComponents({
  AddWorkRequest: () => import('./reportProblem/AddWorkRequest.vue'),
  CampaignAssets: () => import('./campaigns/CampaignAssets.vue'),
  ChecklistSpecifications: () => import('./checklists/ChecklistSpecifications.vue'),
  CompleteAndCloseTask: () => import('./tasks/CompleteAndCloseTask.vue'),
  CreateExternalWorkOrderFromWorkRequest: () => import('./conversions/CreateExternalWorkOrderFromWorkRequest.vue'),
  CreateInternalWorkOrderFromWorkRequest: () => import('./conversions/CreateInternalWorkOrderFromWorkRequest.vue'),
  CreatePurchaseOrderFromWorkOrder: () => import('./conversions/CreatePurchaseOrderFromWorkOrder.vue'),
  CreatePurchaseRequisitionFromTask: () => import('./conversions/CreatePurchaseRequisitionFromTask.vue'),
  CreateWorkEstimateFromWorkRequest: () => import('./conversions/CreateWorkEstimateFromWorkRequest.vue'),
  CreateWorkOrderFromWorkEstimate: () => import('./conversions/CreateWorkOrderFromWorkEstimate.vue'),
  InspectionChecklist: () => import('./inspections/InspectionChecklist.vue'),
  InspectionSpecifications: () => import('./inspections/InspectionSpecifications.vue'),
  MobileTasks: () => import('./requestPage/MobileTasks.vue'),
  PartsAndLabor: () => import('./workOrders/PartsAndLabor.vue'),
  StartNewInspection: () => import('./inspections/StartNewInspection.vue'),
  StepCustomFields: () => import('./checklists/StepCustomFields.vue'),
  TaskDetails: () => import('./tasks/TaskDetails.vue'),
  TaskInteractiveListAssociations: () => import('./checklists/TaskInteractiveListAssociations.vue'),
  TaskLaborSpecifications: () => import('./timekeeping/TaskLaborSpecifications.vue'),
  TaskPartDetails: () => import('./tasks/parts/TaskPartDetails.vue'),
  TaskSpecifications: () => import('./tasks/TaskSpecifications.vue'),
  TaskStandardRepair: () => import('./tasks/TaskStandardRepair.vue'),
  TaskTimeManagement: () => import('./timekeeping/TaskTimeManagement.vue'),
  TechnicianTimeCardDetails: () => import('./timekeeping/TechnicianTimeCardDetails.vue'),
  ToDoForm: () => import('./ToDoForm.vue'),
  ToDoList: () => import('./ToDoList.vue'),
  WorkEstimateSpecifications: () => import('./estimates/WorkEstimateSpecifications.vue'),
  WorkOrderReportHeader: () => import('./workOrders/WorkOrderReportHeader.vue'),
  WorkOrderSpecifications: () => import('./workOrders/WorkOrderSpecifications.vue'),
  WorkOrderSummary: () => import('./workOrders/WorkOrderSummary.vue'),
  WorkRequestDetail: () => import('./requestPage/WorkRequestDetail.vue'),
  WorkRequestPmInterval: () => import('./requests/WorkRequestPmInterval.vue'),
  WorkRequestSpecifications: () => import('./requests/WorkRequestSpecifications.vue'),
})

// Both keys are names that are registered above as well. The values are resource names as the
// service spells them, in lower case.
registerCreations({ AddWorkRequest: 'workrequests', StartNewInspection: 'inspections' })

// With work order 34 and no work request the logic below runs. Without a work order there is
// nothing for it to go by, and a single "ok" is the answer.
registerNewItemLogic('task', async (relatedItem) => {
  // Whoever adds a task to a work request has already said which one.
  if (!relatedItem.workOrderId || relatedItem.workRequestId) return [{ action: 'ok' }]
  const { NewWorkOrderTaskLogic } = await loadInTime(import('./NewWorkOrderTaskLogic'))
  return NewWorkOrderTaskLogic.run(relatedItem)
})
