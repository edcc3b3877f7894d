/*
 * Defines work requests: their kind, the list, a short card for reporting a problem, the full
 * details card, and the handlers that create and update them. Both handlers save first and then
 * act on the result. A request gets its first task when it comes to belong to an order, whether at
 * creation or later. Completing it also restarts its service interval, and for that the update
 * compares the request with a copy from before the change.
 */
import type { Call } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  hasStatus,
  instant,
  is,
  kind,
  lookUp,
  notes,
  now,
  referTo,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { priorityId } from './choices.ts'
import { noteCompletion, standsAt } from './completion.ts'
import { estimatesOf } from './estimatesOf.ts'
import { restartInterval } from './pmAssociations.ts'
import { addFirstTask, taskRows } from './tasks.ts'

/**
 * Spread into the number fields of requests, estimates and orders alike, so a change here shows on
 * the forms of all three.
 */
export const numbered = { control: { placeholder: 'Numbered when saved' } }

/**
 * Shared by both queries below, so that Emergencies leaves out closed requests just as Open does.
 */
const isOpen = hasStatus('Open')

/**
 * Each inner list is one row, and the fields in it stand together. The cards of orders and
 * estimates use these rows too, so requests look the same wherever they are listed.
 */
export const requestRows = [
  ['workRequestName'],
  ['description'],
  ['asset.primaryAssetIdentifier', 'disposition.dispositionName'],
]

const createWorkRequest = (call: Call) => {
  const request = create('WorkRequest', call.body, call)
  // A request that is merely reported has no tasks yet; work is laid out once there is an order
  // for it.
  if (request.workOrderId) addFirstTask(request, call)
  return answer('WorkRequest', request, call)
}

const updateWorkRequest = (call: Call) => {
  // Copied before the update, because the two comparisons below need the old order and the old
  // disposition.
  const before = { ...existing('WorkRequest', call.place.id, call) }
  const request = update('WorkRequest', call.place.id, call.body, call)
  // Applies when the request had no order before. Moving it from one order to another, or saving
  // it again, adds no second first task.
  if (request.workOrderId && !before.workOrderId) addFirstTask(request, call)
  noteCompletion(request, before, 'completedDateTime', call)
  // Just the step into Completed counts. If a completed request is saved again, say with a new
  // description, both sides stand at Completed and the interval is not restarted.
  if (standsAt(request, 'Completed', call) && !standsAt(before, 'Completed', call)) restartInterval(request, call)
  return answer('WorkRequest', request, call)
}

/**
 * Three of the seven dispositions are open, and those are what the Open query finds. A 'Safety
 * Defect' is a template under 'Work Request' that starts with high priority. Two details cards
 * show this same kind, so the one for reporting problems has a name of its own. Drivers may create
 * requests but not update them, which is why that card asks for just four fields.
 */
export const workRequests: Feature = {
  kinds: [
    kind('WorkRequest', 'maintenance', 'workRequests', {
      entityId: 159,
      shownBy: ['workRequestName'],
      offeredBy: ['workRequestName', 'asset.primaryAssetIdentifier', 'description'],
      templates: {
        'Work Request': {},
        'Safety Defect': {
          under: 'Work Request',
          presets: { priorityId: priorityId('High') },
        },
      },
      queries: { Open: [isOpen], Emergencies: [is('priority.priorityName', 'Emergency'), isOpen] },
      numbered: { field: 'workRequestName', prefix: 'WR-', after: 940 },
      dispositions: {
        Requested: 'Open',
        'Requested - Not required for safe operation': 'Open',
        'In Progress': 'Open',
        Completed: 'Closed',
        'Not Needed': 'Closed',
        'Not Approved': 'Closed',
        'Repair Unnecessary': 'Closed',
      },
      references: referTo('PurchaseRequisition', 'PurchaseOrder', 'PurchaseReceipt'),
      may: { create: ['driver', 'technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        workRequestName: text('Work Request', { column: true, ...numbered }),
        description: notes('Description', { required: true, column: true }),
        dispositionId: disposition(),
        assetId: lookUp('Asset', 'Asset', { required: true, column: true, opens: 'asset-details' }),
        priorityId: lookUp('Priority', 'Priority', { required: true, column: true }),
        personId: lookUp('Reported By', 'Person', { column: true, initially: ({ personId }) => personId }),
        timeReported: instant('Reported', { required: true, column: true, initially: now }),
        complaintId: lookUp('Complaint', 'Complaint', { column: true }),
        // A block of its own shows it, and ties the request to it.
        pmIntervalId: lookUp('PM Interval', 'PmInterval', { control: { detailVisible: false } }),
        workOrderId: lookUp('Work Order', 'WorkOrder', { column: true, within: 'assetId' }),
        completedDateTime: instant('Completed'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'work-requests-list',
      title: 'Work Requests',
      for: ['driver', ...workshop],
      icon: 'work_request',
      favorite: true,
      lists: 'WorkRequest',
      rows: requestRows,
      orderBy: 'timeReported',
      dir: 'desc',
    }),
    // For people who don't know that the workshop calls it a work request.
    detailsCard({
      name: 'report-problem',
      title: 'Report a Problem',
      for: ['driver', 'technician', 'manager'],
      section: 'operations',
      icon: 'work_request',
      favorite: true,
      shows: 'WorkRequest',
      fields: ['assetId', 'description', 'complaintId', 'priorityId'],
      blocks: [{ name: 'DocumentList', title: 'Documents' }],
      more: { title: 'Report a Problem' },
    }),
    detailsCard({
      for: ['driver', ...workshop],
      shows: 'WorkRequest',
      steps: ['Requested', 'In Progress', 'Completed'],
      related: [{ lists: 'Task', by: 'workRequestId', rows: taskRows, orderBy: 'taskId' }],
      blocks: [
        { name: 'WorkRequestPmInterval', title: 'PM Interval' },
        { name: 'DocumentList', title: 'Documents' },
        estimatesOf('workRequestWorkEstimateMappings.workRequestId'),
      ],
      commands: [
        { name: 'CreateExternalWorkOrderFromWorkRequest' },
        { name: 'CreateInternalWorkOrderFromWorkRequest' },
        { name: 'CreateWorkEstimateFromWorkRequest' },
      ],
      more: {
        displayValue: ['workRequestName', 'asset.primaryAssetIdentifier'],
        refreshes: ['WorkOrder'],
        specificationsView: {
          name: 'WorkRequestSpecifications',
          customSave: { preSave: 'validateDispositionAgainstTasks', postSave: 'mapWorkRequestWorkEstimate' },
        },
      },
    }),
  ],
  actions: {
    'POST maintenance/workrequests/create': createWorkRequest,
    'PUT maintenance/workrequests/:id/update': updateWorkRequest,
  },
}
