/*
 * Fills the records with work: 60 finished repairs spread over a year, then 36 recent ones at
 * different stages, and last some further complaints on orders in progress. The samples are picked
 * by index and remainder, not by chance, so the same records give the same choices. An order is
 * added before its request, and the request before its task, because each refers to the one
 * before. People, assets and the lists of choices have to be there already.
 */
import { daysAgo } from '../../daysAgo.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'
import { choiceId } from './choices.ts'
import { codesOf } from './codes.ts'

/** What people report, how urgent it is, why, what the workshop does about it, on which component, and with what result. */
const repairs = [
  ['Engine warning light is on', 'High', 'Driver Report', 'Read the fault memory', 'Alternator', 'Repaired'],
  ['Brakes squeal', 'High', 'Driver Report', 'Replace the brake pads', 'Brake Pads', 'Replaced'],
  ['Leaks oil', 'Normal', 'Driver Report', 'Replace the gasket', 'Oil Pan Gasket', 'Replaced'],
  ['Does not start', 'Emergency', 'Breakdown', 'Replace the battery', 'Battery', 'Replaced'],
  ['Tire is worn', 'Normal', 'Preventive Maintenance', 'Replace the tire', 'Tire', 'Replaced'],
  ['Light does not work', 'Normal', 'Driver Report', 'Replace the bulb', 'Headlight', 'Replaced'],
  ['Steering is stiff', 'High', 'Driver Report', 'Adjust the steering pump', 'Steering Pump', 'Adjusted'],
  ['Service is due', 'Low', 'Preventive Maintenance', 'Change oil and filters', 'Oil Filter', 'Replaced'],
] as const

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
/** A year of finished work, and what came in during the last weeks. */
const finished = 60
/**
 * Four rounds through the nine stages of progress. Half of this number is also where the finished
 * work leaves off, so both loops below depend on it.
 */
const recent = 36

export const fillWork = (records: Records) => {
  const { add, all } = records
  const assets = all('Asset')
  const people = all('Person')
  const technicians = people.filter(({ isTechnician }) => isTechnician)
  const reporters = people.filter(({ isDriver, isTechnician }) => isDriver || isTechnician)

  // Adds a request and, if a disposition for the task is given, one task with one technician. The
  // place says which asset and order it belongs to and when it was reported, and is spread last.
  const addRequest = (index: number, [requested, worked]: (string | undefined)[], place: Row) => {
    const [complaint, priority, reason, repair, component, result] = repairs[index % repairs.length]
    const { workRequestId } = add('WorkRequest', {
      description: complaint,
      complaintId: choiceId(records, 'Complaint', complaint),
      priorityId: choiceId(records, 'Priority', priority),
      personId: reporters[index % reporters.length].personId,
      templateId: templateId(records, 'Work Request'),
      dispositionId: dispositionId(records, 'WorkRequest', requested ?? ''),
      ...place,
    })
    // A stage with a single entry, such as Requested or Not Needed, ends with the request.
    if (!worked) return

    const { taskId } = add('Task', {
      name: repair,
      workRequestId,
      ...codesOf(records, component),
      workReasonId: choiceId(records, 'WorkReason', reason),
      workAccomplishedCodeId: worked === 'Completed' ? choiceId(records, 'WorkAccomplishedCode', result) : null,
      estimatedHours: 1 + (index % 4) / 2,
      dispositionId: dispositionId(records, 'Task', worked),
    })
    // Everybody gets some of each repair.
    const turn = index + Math.floor(index / repairs.length)
    // Without the added rounds, a number of technicians that divides eight would tie each repair
    // to one person. With four of them, indexes 0 and 8 would both go to the first; now 8 becomes
    // turn 9 and goes to the second.
    add('PersonsTasks', { personId: technicians[turn % technicians.length].personId, taskId })
  }

  const addWork = (index: number, [requested, ordered, worked]: string[], reported: number) => {
    // Steps of seven spread neighboring indexes over the assets instead of taking them in
    // sequence.
    const { assetId, siteId } = assets[(index * 7) % assets.length]
    const hour = index % 2 ? 16 : 13
    // One day after the report, so reported has to be at least 1 for the work not to end in the
    // future; the loops below go down to 2.
    const done = daysAgo(reported - 1, 20)
    // Stays undefined for a stage without an order, and the request then gets null as its
    // workOrderId.
    const order = ordered && {
      workOrderTypeId: choiceId(records, 'WorkOrderType', 'Internal'),
      assetId,
      siteId,
      dateTimeCreated: daysAgo(reported, hour + 1),
      dateTimeCompleted: ordered === 'Completed' ? done : null,
      dispositionId: dispositionId(records, 'WorkOrder', ordered),
    }
    const workOrderId = order ? add('WorkOrder', order).workOrderId : null
    addRequest(index, [requested, worked], {
      assetId,
      timeReported: daysAgo(reported, hour),
      completedDateTime: requested === 'Completed' ? done : null,
      workOrderId,
    })
  }
  for (let left = finished; left > 0; left--) {
    // Goes from the oldest to the newest, six days apart: 18 + 360 = 378 days ago for the first
    // and 18 + 6 = 24 for the last.
    addWork(finished - left, ['Completed', 'Completed', 'Completed'], recent / 2 + left * 6)
  }
  for (let index = 0; index < recent; index++) {
    // Two requests for each day, from 19 days ago at index 0 to 2 days ago at index 35, so this
    // begins after the finished work has ended. Eight repairs against nine stages keep the pairs
    // changing from round to round.
    addWork(index, progress[index % progress.length], Math.ceil((recent - index) / 2) + 1)
  }

  // More was found on the assets that have been in the workshop longest.
  const inProgress = dispositionId(records, 'WorkOrder', 'In Progress')
  // Collected after both loops, since the orders in progress come from the recent work.
  const inWork = all('WorkOrder').filter((order) => order.dispositionId === inProgress)
  for (const { assetId, workOrderId, dateTimeCreated } of inWork.slice(0, 3)) {
    const place = { assetId, workOrderId, timeReported: dateTimeCreated, completedDateTime: null }
    // Counted from 1, so this is already the next complaint.
    const next = Number(all('WorkRequest').find((request) => request.workOrderId === workOrderId)?.complaintId)
    // Both requests join the order that exists, with its asset and creation time, and no new order
    // is added. Any index will do here, because addRequest wraps it around the repairs.
    addRequest(next, ['In Progress', 'Requested'], place)
    addRequest(next + 1, ['Requested', 'Requested'], place)
  }
}
