/*
 * Defines tasks and the technicians assigned to them, with their cards and the actions that need
 * more than a plain save. Saving a task can also change its work request, move that request on to
 * In Progress and store a meter reading. Assignments and checklists are refused when the task has
 * them already, and a task cannot be deleted once time or parts are booked on it. addFirstTask is
 * exported for requests that join a work order.
 */
import { asRecord, type Call } from '../../call.ts'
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
import { relatedBlock } from '../../definitions/related.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, initialValues, remove, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { createReading, withReadingShown } from '../assets/meters.ts'
import { usedParts } from '../inventory/partUsage.ts'
import { componentCode, levelsAbove } from './codes.ts'
import { standsAt } from './completion.ts'

/**
 * Goes by status, not by disposition: Requested, In Progress and Blocked all count as Open in the
 * map of the Task kind. It serves both the Open query and the list of a technician's own tasks.
 */
const isOpen = hasStatus('Open')

/** Many vehicles need the same work. */
const nameWithAsset = ['workRequest.asset.primaryAssetIdentifier', 'name']

export const taskRows = [
  ['name'],
  ['workRequest.asset.primaryAssetIdentifier', 'workRequest.workRequestName'],
  ['disposition.dispositionName'],
]

/** For a field that a completed task must have, unless its site can do without. */
const neededAtEnd = {
  control: {
    rules: [
      { name: 'requireWhen', parameters: { field: 'disposition.dispositionName', operator: 'eq', value: 'Completed' } },
    ],
  },
}

/** Work is always done as a task, so a request that joins a work order brings its first one. */
export const addFirstTask = ({ workRequestId, description }: Row, call: Call) => {
  const { all, add, kindNamed } = call.fleet.records
  // One task of the request is enough to stop here, whatever its disposition, so calling this
  // again adds no second one.
  if (all('Task').some((task) => task.workRequestId === workRequestId)) return
  // The initial values are spread first, so that the name and the request given here win over
  // them. The description of the request becomes the name of the task.
  add('Task', { ...initialValues(kindNamed('Task'), call), name: description, workRequestId })
}

/** Whoever has reported the problem sees that somebody works on it. */
const beginRequest = ({ workRequestId }: Row, call: Call) => {
  const { records } = call.fleet
  const request = existing('WorkRequest', workRequestId, call)
  // Just a request that still stands at Requested moves on. This keeps a later save of the task
  // from reopening a request that has gone further.
  if (!standsAt(request, 'Requested', call)) return
  update('WorkRequest', workRequestId, { dispositionId: dispositionId(records, 'WorkRequest', 'In Progress') }, call)
}

/** Stores a task with its request, and the meter reading that was taken for it. */
const updateTask = (call: Call) => {
  const { task, meterReading } = asRecord(call.body)
  // The request arrives nested in the task and is split off, so that the task is updated with its
  // own fields alone.
  const { workRequest, ...own } = asRecord(task)
  const updated = update('Task', call.place.id, own, call)
  // The request is found through the updated task, not through an id in the nested data. If the
  // same save moves the task to another request, the changes go to that one.
  if (workRequest) update('WorkRequest', updated.workRequestId, workRequest, call)
  // This looks at where the task stands after the save, not at whether it has just changed, so it
  // runs on each save of a task in progress. It comes after the update of the request, so
  // beginRequest judges the disposition that was just saved.
  if (standsAt(updated, 'In Progress', call)) beginRequest(updated, call)
  if (meterReading) {
    const reading = asRecord(meterReading)
    const { meterReadingId } = reading
    // An id means that a reading is being corrected; without one, a new reading is created. The
    // result is not needed here, since the answer consists of the task.
    if (meterReadingId) withReadingShown(update('MeterReading', meterReadingId, reading, call), call)
    else createReading(reading, call)
  }
  return answer('Task', updated, call)
}

/** A task has each technician and each checklist once. */
const createOnce = (name: string, key: string) => (call: Call) => {
  // The key is computed: for PersonsTasks this reads personId from the body, for checklists
  // interactiveListId.
  const { taskId, [key]: id } = asRecord(call.body)
  // Both ids must match. The same technician on another task is fine, as is another technician on
  // this one. The comparison is strict, so an id sent as text would not equal a stored number.
  const isThere = call.fleet.records.all(name).some((one) => one.taskId === taskId && one[key] === id)
  // The message is filed under the name of the field that it concerns.
  if (isThere) throw new Refusal(400, { [key]: ['This task has it already.'] })
  return answer(name, create(name, call.body, call), call)
}

/** What it has cost would be lost with it. */
const removeTask = (call: Call) => {
  const { records } = call.fleet
  const { taskId } = existing('Task', call.place.id, call)
  // Time segments and used parts go into one list, since both carry a taskId and a single row of
  // either is enough to refuse.
  const booked = [...records.all('TimeSegment'), ...usedParts(records)]
  if (booked.some((one) => one.taskId === taskId)) throw new Refusal(400, 'Time or parts are booked on this task.')
  return remove('Task', taskId, call)
}

/**
 * Code elsewhere goes by the names of the dispositions: updateTask looks for In Progress, and
 * neededAtEnd makes the failure and work accomplished codes required at Completed. Renaming one
 * means changing these too. PersonsTasks can be created and deleted but not updated, so giving a
 * task to somebody else takes a new assignment.
 */
export const tasks: Feature = {
  kinds: [
    kind('Task', 'maintenance', 'tasks', {
      entityId: 6,
      shownBy: ['name'],
      offeredBy: nameWithAsset,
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
        ...levelsAbove,
        standardRepairId: lookUp('Standard Repair', 'StandardRepair'),
        workReasonId: lookUp('Work Reason', 'WorkReason'),
        failureCodeId: lookUp('Failure Code', 'FailureCode', neededAtEnd),
        workAccomplishedCodeId: lookUp('Work Accomplished', 'WorkAccomplishedCode', neededAtEnd),
        estimatedHours: number('Estimated Hours', { column: true }),
        notes: notes('Notes'),
      },
    }),
    // Who is to do a task: it stands among their own.
    kind('PersonsTasks', 'maintenance', 'personsTasks', {
      entityId: 342,
      title: 'Technician',
      shownBy: ['person.firstName', 'person.lastName'],
      references: referTo('Task'),
      may: { create: ['technician', 'manager'], delete: ['technician', 'manager'] },
      fields: { personId: lookUp('Technician', 'Person', { required: true, column: true }) },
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
    detailsCard({ for: workshop, shows: 'PersonsTasks', title: 'Technician' }),
    detailsCard({
      for: workshop,
      shows: 'Task',
      first: [
        { name: 'TaskInteractiveListAssociations', title: 'Checklists' },
        { name: 'TaskTimeManagement', title: 'Time' },
        relatedBlock({
          lists: 'TaskPartUsage',
          title: 'Parts Used',
          by: 'taskId',
          rows: [['part.description'], ['quantity', 'measure.measureName', 'Unit Cost: unitCost']],
          orderBy: 'part.description',
          where: [{ field: 'disposition.dispositionName', operator: 'neq', value: 'Removed' }],
          key: 'inventoryTransactionDetailId',
        }),
      ],
      blocks: [
        relatedBlock({
          lists: 'PersonsTasks',
          title: 'Assigned To',
          by: 'taskId',
          rows: [['person.firstName', 'person.lastName']],
          orderBy: 'person.lastName',
        }),
        { name: 'TaskStandardRepair', title: 'Standard Repair' },
        { name: 'AssetWorkHistoryDetails', title: 'Work History' },
        relatedBlock({ lists: 'VehicleIntake', by: 'taskId', orderBy: 'received' }, 'vehicle-intake-details'),
        relatedBlock({
          lists: 'TaskInteractiveListAssociation',
          title: 'Checklists of This Task',
          by: 'taskId',
          orderBy: 'interactiveList.interactiveListName',
          opens: 'task-checklist-details',
        }),
      ],
      commands: [{ name: 'CompleteAndCloseTask' }, { name: 'CreatePurchaseRequisitionFromTask' }],
      expands: [
        'Disposition.Status',
        'ComponentCode.AssemblyCode.SystemCode',
        'WorkRequest.Asset',
        'WorkRequest.WorkOrder',
        'WorkRequest.PmInterval.PmIntervalTypeStandard',
      ],
      more: {
        displayValue: nameWithAsset,
        refreshes: ['WorkRequest'],
        specificationsView: {
          name: 'TaskSpecifications',
          customSave: { preSave: 'preSave', processSave: 'updateTask' },
        },
      },
    }),
  ],
  actions: {
    'PUT maintenance/tasks/:id/updatetask': updateTask,
    'DELETE maintenance/tasks/:id/delete': removeTask,
    'POST maintenance/personstasks/create': createOnce('PersonsTasks', 'personId'),
    'POST maintenance/taskinteractivelistassociations/create': createOnce(
      'TaskInteractiveListAssociation',
      'interactiveListId',
    ),
  },
}
