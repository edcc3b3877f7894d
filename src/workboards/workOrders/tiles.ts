/*
 * Describes how work requests, estimates and orders look on a board, and reads what their tips
 * need beyond the record. A request shows all from its own record. Estimates and orders have a
 * `readDetails`, whose result comes back as the second argument of `about`, and for orders of
 * `sign` and `state` too. These are also called before the details are there, so each of them has
 * to cope with `undefined`.
 */
import { ApiService } from '../../core/api/ApiService'
import { equals } from '../../core/api/query'
import type { DataRecord, QueryOperation } from '../../core/types'
import type { TileKind, TipLine } from '../board/boardKind'

const textOf = (complaint?: DataRecord | null) => (complaint ? `${complaint.code} ${complaint.description}` : '')
/**
 * A record without a disposition gives an empty string, which matches none of the names compared
 * below.
 */
const dispositionOf = ({ disposition }: DataRecord): string => disposition?.dispositionName ?? ''

/**
 * The filter stands after the spread, since it would otherwise be replaced by that of the query
 * and the id be lost. The query's own filters are added behind the one for the id.
 */
const readRelated = async (resource: string, field: string, id: number, query?: QueryOperation) =>
  (
    await ApiService.fetchItemList<DataRecord[]>('maintenance', resource, {
      ...query,
      filter: { filters: [equals(field, id), ...(query?.filter?.filters ?? [])] },
    })
  ).data

export const workRequestTile: TileKind = {
  key: 'workRequestId',
  card: 'work-request-details',
  color: '#fdc41f',
  // An empty description falls back to the name too, which `??` would not do.
  title: ({ description, workRequestName }) => description || workRequestName,
  line: ({ complaint }) => textOf(complaint),
  sign(request) {
    const disposition = dispositionOf(request)
    if (disposition === 'Requested') return 'open'
    return disposition === 'Requested - Not required for safe operation' ? 'blocked' : 'checked'
  },
  state: (request) => [{ name: dispositionOf(request) }],
  about: (request) => [
    { name: 'Description:', value: request.description },
    { name: 'Work Request ID:', value: request.workRequestName },
    { name: 'Disposition:', value: dispositionOf(request) },
    { name: 'Request Reason:', value: textOf(request.complaint) },
    { name: 'Priority:', value: request.priority?.priorityName },
  ],
}

/**
 * Reads the mappings of an estimate whose requests are open. The expands bring along what
 * `linesOfRequest` shows: without 'Complaint' or 'Priority' the ids would be there, but not the
 * texts.
 */
const requestsOfEstimate: QueryOperation = {
  filter: { filters: [equals('workRequest.disposition.status.name', 'Open')] },
  orderBy: [{ field: 'workRequest.Description' }],
  expands: [
    {
      name: 'WorkRequest',
      expands: [{ name: 'Disposition', expands: [{ name: 'Status' }] }, { name: 'Complaint' }, { name: 'Priority' }],
    },
  ],
}

const linesOfRequest = (request: DataRecord): TipLine[] => [
  { name: 'Description:', value: request.description },
  { name: 'Identifier:', value: request.workRequestName },
  ...(request.complaintId ? [{ name: 'Request Reason:', value: textOf(request.complaint) }] : []),
  ...(request.priorityId ? [{ name: 'Priority:', value: request.priority?.priorityName }] : []),
]

export const workEstimateTile: TileKind = {
  key: 'workEstimateId',
  card: 'work-estimate-details',
  color: '#3f9b5c',
  title: ({ workEstimateIdentifier }) => workEstimateIdentifier,
  line: ({ workRequestWorkEstimateMappings: mappings }) => `Work Requests: ${mappings?.length ?? 0}`,
  sign: () => 'checked',
  state: (estimate) => [{ name: dispositionOf(estimate) }],
  // The heading for the requests is left out while details are missing and also when there are no
  // requests, as 0 and `undefined` both count as false.
  about: ({ workEstimateIdentifier, description }, details) => [
    { name: 'Work Estimate ID:', value: workEstimateIdentifier },
    { name: 'Description:', value: description },
    ...(details?.workRequests.length
      ? [{ name: 'Work Requests:' }, ...details.workRequests.flatMap(linesOfRequest)]
      : []),
  ],
  async readDetails({ workEstimateId }) {
    const resource = 'workrequestworkestimatemappings'
    const mappings = await readRelated(resource, 'workEstimateId', workEstimateId, requestsOfEstimate)
    // The mappings are just links, so the tip gets the requests behind them.
    return { workRequests: mappings.map(({ workRequest }) => workRequest) }
  },
}

/** Somebody may have several tasks, and one part be missing for more than one. */
const distinct = (names: string[]) => [...new Set(names)]

export const workOrderTile: TileKind = {
  key: 'workOrderId',
  card: 'work-order-details',
  color: '#1488ca',
  title: ({ workOrderIdentifier }) => workOrderIdentifier,
  line: () => 'Work Requests:',
  // The number of requests completes the text of `line` and opens the list of those that are open.
  // `openRequestsOf` is defined further down, which works because it is called when a tile is
  // shown and not while the module loads.
  lineLink: ({ workOrderId, workRequests }) => ({
    card: 'work-requests-list',
    name: String(workRequests?.length ?? 0),
    parameters: { operation: openRequestsOf(workOrderId) },
  }),
  // Work in progress counts as open until the details tell of a blocking condition. Dispositions
  // beyond these three, such as 'Completed', get no sign.
  sign(order, details) {
    const disposition = dispositionOf(order)
    if (disposition === 'In Progress') return details?.blockingConditions.length ? 'blocked' : 'open'
    return disposition === 'Approved' || disposition === 'Scheduled' ? 'open' : undefined
  },
  // Three kinds of answer: an empty list when there is nothing to tell, `undefined` while details
  // are missing, and otherwise one line.
  state(order, details) {
    const disposition = dispositionOf(order)
    // Comes before the check for details, so that an order that is done gets its empty list
    // without waiting for them.
    if (!['Approved', 'Scheduled', 'In Progress'].includes(disposition)) return []
    if (!details) return
    const { technicians, blockingConditions } = details
    if (disposition === 'Scheduled') return [{ name: disposition, value: technicians }]
    if (disposition === 'Approved') return [{ name: disposition }]
    // Blocking conditions win over the vendor: an order that Oakridge works on but that lacks
    // parts shows the lack. Without either, the line holds the disposition.
    if (blockingConditions.length) return [{ name: 'Blocking Conditions:', value: blockingConditions }]
    return [{ value: order.vendor?.vendorName ?? disposition }]
  },
  about: ({ workOrderIdentifier, vendor }, details) =>
    details && [
      { name: 'Work Order ID:', value: workOrderIdentifier },
      ...(vendor ? [{ name: 'Vendor:', value: vendor.vendorName }] : []),
      ...(details.tasks.length ? [{ name: 'Tasks:', value: details.tasks }] : []),
      ...(details.toDoItems.length ? [{ name: 'To Do:', value: details.toDoItems }] : []),
    ],
  async readDetails({ workOrderId }) {
    // All four are asked at once, and the names on the left follow the order of the requests. Each
    // resource reaches the order by its own path: to-do items directly, tasks through their
    // request, people and conditions through the task. One failure fails them all.
    const [tasks, assignments, conditions, toDoItems] = await Promise.all([
      readRelated('tasks', 'workRequest.workOrderId', workOrderId),
      readRelated('personstasks', 'task.workRequest.workOrderId', workOrderId, { expands: [{ name: 'Person' }] }),
      readRelated('taskblockingconditions', 'task.workRequest.workOrderId', workOrderId, {
        expands: [{ name: 'BlockingCondition' }],
      }),
      readRelated('todoitems', 'workOrderId', workOrderId),
    ])
    return {
      tasks: tasks.map(({ name }) => name),
      technicians: distinct(assignments.map(({ person }) => `${person.lastName}, ${person.firstName}`)),
      blockingConditions: distinct(conditions.map(({ blockingCondition }) => blockingCondition.name)),
      toDoItems: toDoItems.map(({ name }) => name),
    }
  },
}

/**
 * The first ten open requests of an order, those reported earliest on top.
 */
const openRequestsOf = (workOrderId: number): QueryOperation => ({
  page: 1,
  amount: 10,
  filter: { filters: [equals('workOrderId', workOrderId), equals('disposition.status.name', 'Open')] },
  orderBy: [{ field: 'timeReported', dir: 'asc' }],
  expands: [
    { name: 'Disposition', expands: [{ name: 'Status' }] },
    ...['Asset', 'Priority', 'Complaint', 'Person', 'WorkOrder'].map((name) => ({ name })),
  ],
})
