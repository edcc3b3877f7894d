import { dispositionId } from '../dispositions.ts'
import type { Records } from '../records.ts'
import { templateId } from '../templates.ts'
import { codesOf } from './maintenanceCodes.ts'
import { daysAgo } from './time.ts'

/** What people report, what the workshop does about it, and on which component. */
const repairs = [
  ['Engine warning light is on', 'Read the fault memory', 'Alternator'],
  ['Brakes squeal', 'Replace the brake pads', 'Brake Pads'],
  ['Leaks oil', 'Replace the gasket', 'Oil Pan Gasket'],
  ['Does not start', 'Check battery and starter', 'Battery'],
  ['Tire is worn', 'Replace the tire', 'Tire'],
  ['Light does not work', 'Replace the bulb', 'Headlight'],
  ['Hydraulics are slow', 'Check pump and hoses', 'Hydraulic Pump'],
  ['Service is due', 'Change oil and filters', 'Oil Filter'],
]
const priorities = ['Emergency', 'High', 'Normal', 'Low']
const accomplished = ['Inspected', 'Adjusted', 'Repaired', 'Replaced', 'Cleaned']
const reasons = ['Breakdown', 'Driver Report', 'Preventive Maintenance', 'Accident']

/** How far a request has come: the dispositions of the request, its work order and its task. */
const progress = [
  ['Requested'],
  ['Requested', 'Awaiting Approval', 'Requested'],
  ['Requested', 'Approved', 'Requested'],
  ['In Progress', 'In Progress', 'In Progress'],
  ['In Progress', 'Scheduled', 'Blocked'],
  ['In Progress', 'Review', 'Completed'],
  ['In Progress', 'In Progress', 'In Progress'],
  ['Completed', 'Completed', 'Completed'],
  ['Not Needed'],
]
const requests = 36

export const fillMaintenance = (records: Records) => {
  const { add, all } = records
  const code = (index: number) => String(index + 1).padStart(2, '0')
  repairs.forEach(([description], index) => add('Complaint', { code: code(index), description }))
  priorities.forEach((priorityName) => add('Priority', { priorityName }))
  accomplished.forEach((name, index) => add('WorkAccomplishedCode', { code: code(index), name, definition: name }))
  reasons.forEach((name, index) => add('WorkReason', { code: code(index), name }))
  const internal = add('WorkOrderType', { name: 'Internal' }).workOrderTypeId
  add('WorkOrderType', { name: 'External' })

  const assets = all('Asset')
  const people = all('Person')
  const technicians = people.filter(({ isTechnician }) => isTechnician)

  for (let index = 0; index < requests; index++) {
    const [requested, ordered, worked] = progress[index % progress.length]
    const [complaint, repair, component] = repairs[index % repairs.length]
    const { assetId, siteId } = assets[(index * 7) % assets.length]
    const reported = requests - index + 1
    const isDone = ordered === 'Completed'

    const workOrderId = ordered
      ? add('WorkOrder', {
          workOrderIdentifier: `WO-${1001 + all('WorkOrder').length}`,
          workOrderTypeId: internal,
          assetId,
          siteId,
          dateTimeCreated: daysAgo(reported, 17),
          dateTimeCompleted: isDone ? daysAgo(reported - 1, 20) : null,
          notes: null,
          dispositionId: dispositionId(records, 'WorkOrder', ordered),
        }).workOrderId
      : null
    const { workRequestId } = add('WorkRequest', {
      workRequestName: `WR-${1001 + index}`,
      description: complaint,
      assetId,
      complaintId: (index % repairs.length) + 1,
      priorityId: (index % priorities.length) + 1,
      personId: people[index % people.length].personId,
      timeReported: daysAgo(reported),
      workOrderId,
      templateId: templateId(records, 'Work Request'),
      dispositionId: dispositionId(records, 'WorkRequest', requested),
    })
    if (!worked) continue

    const { taskId } = add('Task', {
      name: repair,
      workRequestId,
      componentCodeId: codesOf(records, component).componentCodeId,
      workReasonId: (index % reasons.length) + 1,
      workAccomplishedCodeId: worked === 'Completed' ? (index % accomplished.length) + 1 : null,
      estimatedHours: 1 + (index % 4) / 2,
      notes: null,
      dispositionId: dispositionId(records, 'Task', worked),
    })
    // Everybody gets some of each repair.
    const turn = index + Math.floor(index / repairs.length)
    add('PersonsTasks', { personId: technicians[turn % technicians.length].personId, taskId })
  }
}
