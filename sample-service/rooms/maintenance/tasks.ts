import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  hasStatus,
  is,
  kind,
  lookUp,
  notes,
  number,
  referTo,
  text,
  workshop,
} from '../../definitions/kind.ts'
import { componentCode } from './codes.ts'

const isOpen = hasStatus('Open')

export const taskRows = [
  ['name'],
  ['workRequest.asset.primaryAssetIdentifier', 'workRequest.workRequestName'],
  ['disposition.dispositionName'],
]

export const tasks: Feature = {
  kinds: [
    kind('Task', 'maintenance', 'tasks', {
      entityId: 6,
      shownBy: ['name'],
      queries: { Open: [isOpen], Blocked: [is('disposition.dispositionName', 'Blocked')] },
      dispositions: {
        Requested: 'Open',
        'In Progress': 'Open',
        Blocked: 'Open',
        Completed: 'Closed',
        'Repair Unnecessary': 'Closed',
      },
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'], delete: ['manager'] },
      columns: { 'workRequest.asset.primaryAssetIdentifier': text('Asset') },
      fields: {
        name: text('Task', { required: true, column: true }),
        dispositionId: disposition(),
        workRequestId: lookUp('Work Request', 'WorkRequest', {
          required: true,
          column: true,
          opens: 'work-request-details',
        }),
        componentCodeId: componentCode('Maintenance Code'),
        workReasonId: lookUp('Work Reason', 'WorkReason'),
        workAccomplishedCodeId: lookUp('Work Accomplished', 'WorkAccomplishedCode'),
        estimatedHours: number('Estimated Hours', { column: true }),
        notes: notes('Notes'),
      },
    }),
    kind('PersonsTasks', 'maintenance', 'personsTasks', {
      references: referTo('Person', 'Task'),
      may: { create: ['technician', 'manager'], delete: ['technician', 'manager'] },
    }),
  ],
  cards: [
    listCard({
      name: 'my-tasks-list',
      title: 'My Tasks',
      for: ['technician'],
      icon: 'my_tasks',
      favorite: true,
      lists: 'Task',
      // A new task is nobody's yet, and would not show here.
      canAdd: false,
      rows: taskRows,
      orderBy: 'taskId',
      where: [is('personsTasks.personId', '@personId'), isOpen],
    }),
    listCard({
      name: 'tasks-list',
      title: 'Tasks',
      for: workshop,
      icon: 'task',
      lists: 'Task',
      rows: taskRows,
      orderBy: 'taskId',
      dir: 'desc',
    }),
    detailsCard({
      for: workshop,
      shows: 'Task',
      related: [
        {
          lists: 'TaskPartUsage',
          title: 'Parts Used',
          by: 'taskId',
          rows: [['part.description'], ['quantity', 'measure.measureName', 'cost']],
          orderBy: 'part.description',
        },
        { lists: 'VehicleIntake', by: 'taskId', orderBy: 'received', isBlock: true, for: 'vehicle-intake-details' },
      ],
      more: { refreshes: ['WorkRequest'] },
    }),
  ],
}
