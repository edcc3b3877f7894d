import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  hasStatus,
  instant,
  is,
  kind,
  lookUp,
  managers,
  notes,
  now,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { numbered, requestRows } from './workRequests.ts'

const orderedFor = ['asset.primaryAssetIdentifier', 'asset.name']

export const workOrders: Feature = {
  kinds: [
    kind('WorkOrder', 'maintenance', 'workOrders', {
      entityId: 123,
      shownBy: ['workOrderIdentifier'],
      queries: {
        Open: [hasStatus('Open')],
        'To Be Approved': [is('disposition.dispositionName', 'Awaiting Approval')],
      },
      numbered: { field: 'workOrderIdentifier', prefix: 'WO-', after: 940 },
      dispositions: {
        'Awaiting Approval': 'Open',
        Approved: 'Open',
        Scheduled: 'Open',
        'In Progress': 'Open',
        Review: 'Open',
        Completed: 'Closed',
        'Not Needed': 'Closed',
        'Not Approved': 'Closed',
      },
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        workOrderIdentifier: text('Work Order', { readonly: true, column: true, ...numbered }),
        dispositionId: disposition(),
        workOrderTypeId: lookUp('Type', 'WorkOrderType', { required: true, column: true }),
        assetId: lookUp('Asset', 'Asset', { required: true, column: true, opens: 'asset-details' }),
        siteId: lookUp('Site', 'Site', { required: true, column: true, initially: ({ siteId }) => siteId }),
        dateTimeCreated: instant('Created', { column: true, initially: now }),
        dateTimeCompleted: instant('Completed', { column: true }),
        notes: notes('Notes'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'work-orders-list',
      title: 'Work Orders',
      for: workshop,
      icon: 'work_order',
      lists: 'WorkOrder',
      rows: [['workOrderIdentifier'], orderedFor, ['site.name', 'disposition.dispositionName']],
      orderBy: 'dateTimeCreated',
      dir: 'desc',
      showExport: true,
    }),
    listCard({
      name: 'workorderanalytics-list',
      title: 'Finished Work',
      for: managers,
      section: 'analytics',
      icon: 'analytics',
      lists: 'WorkOrder',
      canAdd: false,
      rows: [['workOrderIdentifier'], orderedFor, ['site.name', 'dateTimeCompleted']],
      orderBy: 'dateTimeCompleted',
      dir: 'desc',
      where: [hasStatus('Closed')],
    }),
    detailsCard({
      for: workshop,
      shows: 'WorkOrder',
      steps: ['Awaiting Approval', 'Approved', 'Scheduled', 'In Progress', 'Review', 'Completed'],
      related: [
        {
          lists: 'Task',
          by: 'workRequest.workOrderId',
          rows: [['name'], ['componentCode.description'], ['disposition.dispositionName']],
          orderBy: 'taskId',
          groupBy: 'workRequest.workRequestName',
          isBlock: true,
        },
        { lists: 'WorkRequest', by: 'workOrderId', rows: requestRows, orderBy: 'timeReported', inherits: ['assetId'] },
      ],
      blocks: [{ name: 'ToDoList', title: 'To Do' }],
      // Only while it is open, something can be added to the list.
      expands: ['Disposition.Status'],
      more: { refreshes: ['Asset'] },
    }),
  ],
}
