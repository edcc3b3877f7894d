/*
 * Fills the sample maintenance work: code lists first, then 36 requests at different stages, with
 * work orders and tasks where the stage has them, and finally some extra requests on orders
 * already in progress. The stages come from progress, and other details are picked by index and
 * remainder, so the outcome is varied but repeatable. Assets, people and parts must exist before
 * this runs, as requests and used parts point to them.
 */
import { dispositionId } from '../dispositions.ts'
import type { Row } from '../query.ts'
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
/**
 * Requests refer to these by position plus one, and the reasons and accomplished codes below work
 * the same way, so the order of the names matters.
 */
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
  ['Completed', 'Review', 'Completed'],
  ['In Progress', 'In Progress', 'In Progress'],
  ['Completed', 'Completed', 'Completed'],
  ['Not Needed'],
]
/**
 * Four full rounds through the nine stages of progress.
 */
const requests = 36
const dueTypes = ['Specific Month', 'Month Last Completed', 'Specific Day', 'Day Last Completed']

/** What was fitted is the first part that belongs to the component. */
const addPartUsage = ({ all, add }: Records, taskId: unknown, component: string) => {
  const code = all('ComponentCode').find(({ description }) => description === component)
  const part = all('Part').find(({ componentCodeId }) => componentCodeId === code?.componentCodeId)
  // Not all components have a part in stock; the goods have none for the alternator, for example.
  // Such a task is left without a part.
  if (!part) return
  const { partId, measureId, listPrice } = part
  add('TaskPartUsage', { taskId, partId, measureId, quantity: 1, cost: listPrice })
}

export const fillMaintenance = (records: Records) => {
  const { add, all } = records
  // Gives two digits, so index 0 becomes "01" and the codes sort properly as text.
  const code = (index: number) => String(index + 1).padStart(2, '0')
  repairs.forEach(([description], index) => add('Complaint', { code: code(index), description }))
  priorities.forEach((priorityName) => add('Priority', { priorityName }))
  accomplished.forEach((name, index) => add('WorkAccomplishedCode', { code: code(index), name, definition: name }))
  reasons.forEach((name, index) => add('WorkReason', { code: code(index), name }))
  const internal = add('WorkOrderType', { name: 'Internal' }).workOrderTypeId
  add('WorkOrderType', { name: 'External' })

  dueTypes.forEach((annualDueTypeName) => add('AnnualDueType', { annualDueTypeName }))

  const assets = all('Asset')
  const people = all('Person')
  const technicians = people.filter(({ isTechnician }) => isTechnician)

  const addRequest = (index: number, [requested, worked]: (string | undefined)[], place: Row) => {
    // Complaint, repair and component come from one entry, so the task fits what was reported.
    // Index 9 wraps round to entry 1, the squealing brakes.
    const [complaint, repair, component] = repairs[index % repairs.length]
    const { workRequestId } = add('WorkRequest', {
      workRequestName: `WR-${1001 + all('WorkRequest').length}`,
      description: complaint,
      complaintId: (index % repairs.length) + 1,
      priorityId: (index % priorities.length) + 1,
      personId: people[index % people.length].personId,
      templateId: templateId(records, 'Work Request'),
      dispositionId: dispositionId(records, 'WorkRequest', requested ?? ''),
      ...place,
    })
    // A stage without a task, such as Requested alone or Not Needed, ends with the bare request.
    if (!worked) return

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
    // The extra step after each round of eight matters when the number of technicians divides
    // eight. With four of them, index 0 gives turn 0 and index 8 gives turn 9, so the same repair
    // goes to the second technician the next time instead of the first again.
    add('PersonsTasks', { personId: technicians[turn % technicians.length].personId, taskId })
    if (worked === 'Completed') addPartUsage(records, taskId, component)
  }

  for (let index = 0; index < requests; index++) {
    const [requested, ordered, worked] = progress[index % progress.length]
    // Steps of seven scatter neighbouring requests over the fleet. With 40 assets, index 5 takes
    // position 35 and index 6 wraps round to position 2.
    const { assetId, siteId } = assets[(index * 7) % assets.length]
    // The first request is the oldest, 37 days ago, and the last is 2 days old. A completed order
    // ends one day after the report, so even the newest could not end in the future.
    const reported = requests - index + 1
    // Stages without an order store null, which is what keeps such a request on the board as a
    // request of its own.
    const workOrderId = ordered
      ? add('WorkOrder', {
          workOrderIdentifier: `WO-${1001 + all('WorkOrder').length}`,
          workOrderTypeId: internal,
          assetId,
          siteId,
          dateTimeCreated: daysAgo(reported, 17),
          dateTimeCompleted: ordered === 'Completed' ? daysAgo(reported - 1, 20) : null,
          notes: null,
          dispositionId: dispositionId(records, 'WorkOrder', ordered),
        }).workOrderId
      : null
    addRequest(index, [requested, worked], { assetId, timeReported: daysAgo(reported), workOrderId })
  }

  // More was found on the assets that have been in the workshop longest.
  const inWork = all('WorkOrder').filter(
    (order) => order.dispositionId === dispositionId(records, 'WorkOrder', 'In Progress'),
  )
  // Orders were added oldest first, so the first three have been in progress longest. Each gets
  // two more requests on the same asset and order.
  inWork.slice(0, 3).forEach(({ assetId, workOrderId }, index) => {
    const place = { assetId, workOrderId, timeReported: daysAgo(requests - index) }
    // The offsets 2 and 5 pick different repairs: the first order gets an oil leak here and a
    // broken light below. Both have a task that is only Requested, so these orders have work left
    // to do.
    addRequest(index + 2, ['In Progress', 'Requested'], place)
    addRequest(index + 5, ['Requested', 'Requested'], place)
  })
}
