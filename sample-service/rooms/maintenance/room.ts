/*
 * Joins the features of the maintenance room into a single one. Complete features come from the
 * modules beside it, while four entries written in place carry nothing but functions that fill in
 * starting data.
 */
import { join } from '../../definitions/feature.ts'
import { blockingConditions } from './blockingConditions.ts'
import { campaigns } from './campaigns.ts'
import { checklists } from './checklists.ts'
import { choices } from './choices.ts'
import { codes } from './codes.ts'
import { codeTables } from './codeTables.ts'
import { conversions } from './conversions.ts'
import { fillHistory } from './firstHistory.ts'
import { fillLabor } from './firstLabor.ts'
import { fillOrders } from './firstOrders.ts'
import { fillVendorOrders } from './firstVendorOrders.ts'
import { fillWork } from './firstWork.ts'
import { inspections } from './inspections.ts'
import { pmAssignments } from './pmAssignments.ts'
import { pmAssociations } from './pmAssociations.ts'
import { pmIntervals } from './pmIntervals.ts'
import { stepFields } from './stepFields.ts'
import { standardRepairs } from './standardRepairs.ts'
import { tasks } from './tasks.ts'
import { taskWarranties } from './taskWarranties.ts'
import { toDoItems } from './toDoItems.ts'
import { vendorWork } from './vendorWork.ts'
import { workEstimates } from './workEstimates.ts'
import { workOrderReport } from './workOrderReport.ts'
import { workOrders } from './workOrders.ts'
import { workRequests } from './workRequests.ts'

export const maintenance = join(
  codes,
  choices,
  codeTables,
  standardRepairs,
  workRequests,
  workEstimates,
  workOrders,
  tasks,
  taskWarranties,
  vendorWork,
  conversions,
  pmIntervals,
  pmAssociations,
  pmAssignments,
  { fill: fillWork, fillLast: fillLabor },
  { fillLast: fillVendorOrders },
  { fillLast: fillOrders },
  { fillLast: fillHistory },
  toDoItems,
  checklists,
  inspections,
  stepFields,
  blockingConditions,
  campaigns,
  workOrderReport,
)
