/*
 * Describes the work on assets, from a request through its tasks to the parts used, and the cards
 * that show it. A part usage belongs to a task, a task to a work request, and a request can belong
 * to a work order. Paths in queries, rows and cards follow these foreign keys without their "Id",
 * so renaming a key or a shown field means changing the paths too. Open and closed are read from
 * the status of a disposition, not from its name.
 */
import { type Card, detailsCard, listCard } from './card.ts'
import {
  disposition,
  hasStatus,
  instant,
  is,
  kind,
  lookUp,
  managers,
  money,
  notes,
  now,
  number,
  referTo,
  text,
  workshop,
} from './kind.ts'
import { componentCode } from './maintenanceCodes.ts'
import { fittedPart, partMeasure } from './partUsage.ts'

/**
 * Spread into the fields that hold a generated number, to tell people why they are empty in a new
 * record. The numbering itself is set by the `numbered` entry of each kind, which must name the
 * same field.
 */
const numbered = { control: { placeholder: 'Numbered when saved' } }
/**
 * Tests the status behind the disposition, so a work order matches whether it is "Approved",
 * "Scheduled" or in "Review". Queries and cards share this one object, so it must not be changed
 * in place.
 */
const isOpen = hasStatus('Open')

/**
 * A task must have a work request, while a request can do without a work order. Tasks hold no
 * asset of their own and reach it through the request, which is why `columns` adds that path.
 * `now` is handed over as a function, so that each new record gets its own time instead of the
 * time when this module loaded. Drivers may create requests but not update them. PersonsTasks
 * pairs people with tasks, so one task can have several people.
 */
export const maintenanceKinds = [
  kind('Complaint', 'maintenance', 'complaints', { shownBy: ['description'] }),
  kind('AnnualDueType', 'maintenance', 'annualDueTypes', { shownBy: ['annualDueTypeName'] }),
  kind('Priority', 'maintenance', 'priorities', { shownBy: ['priorityName'] }),
  kind('WorkAccomplishedCode', 'maintenance', 'workAccomplishedCodes', { shownBy: ['code', 'name'] }),
  kind('WorkReason', 'maintenance', 'workReasons', { shownBy: ['code', 'name'] }),
  kind('WorkOrderType', 'maintenance', 'workOrderTypes', { shownBy: ['name'] }),

  kind('WorkRequest', 'maintenance', 'workRequests', {
    entityId: 159,
    shownBy: ['workRequestName'],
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
  kind('WorkOrder', 'maintenance', 'workOrders', {
    entityId: 123,
    shownBy: ['workOrderIdentifier'],
    queries: { Open: [isOpen], 'To Be Approved': [is('disposition.dispositionName', 'Awaiting Approval')] },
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
  kind('TaskPartUsage', 'maintenance', 'taskPartUsages', {
    title: 'Part Used',
    entityId: 302,
    shownBy: ['part.description'],
    may: { create: workshop, update: workshop, delete: workshop },
    fields: {
      taskId: lookUp('Task', 'Task', { required: true, opens: 'task-details' }),
      partId: fittedPart('Part', { required: true, column: true }),
      quantity: number('Quantity', { required: true, column: true, initially: () => 1, rules: { NumericMinimum: 0 } }),
      measureId: partMeasure('Measure', { column: true }),
      cost: money('Cost Each', { column: true }),
    },
  }),
  kind('PersonsTasks', 'maintenance', 'personsTasks', {
    references: referTo('Person', 'Task'),
    may: { create: ['technician', 'manager'], delete: ['technician', 'manager'] },
  }),
]

/**
 * These paths start at a task. The look-up of the request brings only its name into the schema;
 * the asset's path is there through the kind's `columns`, which also makes the relation
 * "WorkRequest.Asset" come along.
 */
const taskRows = [
  ['name'],
  ['workRequest.asset.primaryAssetIdentifier', 'workRequest.workRequestName'],
  ['disposition.dispositionName'],
]

/**
 * These paths start at a work order, which holds its asset itself. Both lists of work orders use
 * them.
 */
const orderedFor = ['asset.primaryAssetIdentifier', 'asset.name']

/**
 * These paths start at a work request, for the list of requests and for those inside a work order.
 * The asset is one step nearer than in the rows of tasks.
 */
const requestRows = [
  ['workRequestName'],
  ['description'],
  ['asset.primaryAssetIdentifier', 'disposition.dispositionName'],
]

/**
 * The steps name dispositions as the kinds spell them, and leave out side exits such as "Not
 * Needed". "Finished Work" goes by the status "Closed", so it takes in orders that were "Not
 * Needed" or "Not Approved" besides the completed ones. A work order finds its tasks by
 * "workRequest.workOrderId", as a task holds no work order itself. The `refreshes` entries each
 * point one level up: from task to request, from request to order, and from order to asset.
 */
export const maintenanceCards: Card[] = [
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
  listCard({
    name: 'work-orders-list',
    title: 'Work Orders',
    for: workshop,
    icon: 'work_order',
    lists: 'WorkOrder',
    rows: [['workOrderIdentifier'], orderedFor, ['site.name', 'disposition.dispositionName']],
    orderBy: 'dateTimeCreated',
    dir: 'desc',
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
  detailsCard({ for: workshop, shows: 'TaskPartUsage', title: 'Part Used' }),
  detailsCard({
    for: ['driver', ...workshop],
    shows: 'WorkRequest',
    steps: ['Requested', 'In Progress', 'Completed'],
    related: [{ lists: 'Task', by: 'workRequestId', rows: taskRows, orderBy: 'taskId' }],
    more: { displayValue: ['workRequestName', 'asset.primaryAssetIdentifier'], refreshes: ['WorkOrder'] },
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
    more: { refreshes: ['Asset'] },
  }),
]
