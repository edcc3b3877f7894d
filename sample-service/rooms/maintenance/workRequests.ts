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
  text,
  workshop,
} from '../../definitions/kind.ts'
import { answer, create, initialValues } from '../../editing.ts'
import { taskRows } from './tasks.ts'

export const numbered = { control: { placeholder: 'Numbered when saved' } }

const isOpen = hasStatus('Open')

export const requestRows = [
  ['workRequestName'],
  ['description'],
  ['asset.primaryAssetIdentifier', 'disposition.dispositionName'],
]

/** Work is always done as a task, so a request that joins a work order brings its first one. */
const createWorkRequest = (call: Call) => {
  const { records } = call.fleet
  const request = create('WorkRequest', call.body, call)
  if (request.workOrderId) {
    const { workRequestId, description } = request
    records.add('Task', { ...initialValues(records.kindNamed('Task'), call), name: description, workRequestId })
  }
  return answer('WorkRequest', request, call)
}

export const workRequests: Feature = {
  kinds: [
    kind('WorkRequest', 'maintenance', 'workRequests', {
      entityId: 159,
      shownBy: ['workRequestName'],
      offeredBy: ['workRequestName', 'asset.primaryAssetIdentifier', 'description'],
      templates: { 'Work Request': {} },
      queries: { Open: [isOpen], Emergencies: [is('priority.priorityName', 'Emergency'), isOpen] },
      numbered: { field: 'workRequestName', prefix: 'WR-', after: 940 },
      dispositions: {
        Requested: 'Open',
        'Requested - Not required for safe operation': 'Open',
        'In Progress': 'Open',
        Completed: 'Closed',
        'Not Needed': 'Closed',
        'Not Approved': 'Closed',
      },
      may: { create: ['driver', 'technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        workRequestName: text('Work Request', { column: true, ...numbered }),
        description: notes('Description', { required: true, column: true }),
        dispositionId: disposition(),
        assetId: lookUp('Asset', 'Asset', { required: true, column: true, opens: 'asset-details' }),
        complaintId: lookUp('Complaint', 'Complaint', { column: true }),
        priorityId: lookUp('Priority', 'Priority', { column: true }),
        personId: lookUp('Reported By', 'Person', { column: true, initially: ({ personId }) => personId }),
        timeReported: instant('Reported', { required: true, column: true, initially: now }),
        workOrderId: lookUp('Work Order', 'WorkOrder', { column: true }),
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
    detailsCard({
      for: ['driver', ...workshop],
      shows: 'WorkRequest',
      steps: ['Requested', 'In Progress', 'Completed'],
      related: [{ lists: 'Task', by: 'workRequestId', rows: taskRows, orderBy: 'taskId' }],
      more: { displayValue: ['workRequestName', 'asset.primaryAssetIdentifier'], refreshes: ['WorkOrder'] },
    }),
  ],
  actions: { 'POST maintenance/workrequests/create': createWorkRequest },
}
