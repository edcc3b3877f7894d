/*
 * Gives the code that fills the first records a small set of functions for writing orders,
 * requests, tasks and estimates. They all write to the one set of records passed in and look up
 * choices and dispositions there, so those must have been added beforehand. Callers go from order
 * to request to task, since each row returned supplies the ids for the next.
 */
import { daysAgo } from '../../daysAgo.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { templateId } from '../../templates.ts'
import { choiceId } from './choices.ts'
import { codesOf } from './codes.ts'

/** Writes down work of the last weeks, for the first records. Kinds, choices and dispositions go by their names. */
export const createWorkWriter = (records: Records) => {
  const { add, all, kindNamed } = records
  const stands = (kind: string, name: string) => ({ dispositionId: dispositionId(records, kind, name) })
  // Compares with the first field that the kind is shown by. An unknown name gives an empty row,
  // so its ids come out undefined and no error is thrown.
  const named = (kind: string, name: string): Row => {
    const [field] = kindNamed(kind).shownBy
    return all(kind).find((one) => one[field] === name) ?? {}
  }
  // Completed work ends three days after it began: begun 10 days ago, it was done 7 days ago. So
  // days should be at least 3 for completed work.
  const done = (state: string, days: number) => (state === 'Completed' ? daysAgo(days - 3, 20) : null)

  // What is passed as more is spread last and therefore wins over the values worked out here.
  const addOrder = ({ assetId, siteId }: Row, type: string, state: string, days: number, more: Row = {}) =>
    add('WorkOrder', {
      workOrderTypeId: choiceId(records, 'WorkOrderType', type),
      assetId,
      siteId,
      dateTimeCreated: daysAgo(days, 15),
      dateTimeCompleted: done(state, days),
      ...stands('WorkOrder', state),
      ...more,
    })

  // The complaint serves both as the description and as the name of the choice, so it must be one
  // of the known complaints.
  const addRequest = ({ assetId }: Row, complaint: string, state: string, days: number, more: Row = {}) =>
    add('WorkRequest', {
      description: complaint,
      complaintId: choiceId(records, 'Complaint', complaint),
      priorityId: choiceId(records, 'Priority', 'Normal'),
      personId: all('Person').find(({ isDriver }) => isDriver)?.personId,
      templateId: templateId(records, 'Work Request'),
      assetId,
      timeReported: daysAgo(days, 14),
      completedDateTime: done(state, days),
      ...stands('WorkRequest', state),
      ...more,
    })

  const addTask = ({ workRequestId }: Row, name: string, component: string, state: string) =>
    add('Task', {
      name,
      workRequestId,
      ...codesOf(records, component),
      workReasonId: choiceId(records, 'WorkReason', 'Driver Report'),
      failureCodeId: choiceId(records, 'FailureCode', 'Worn'),
      workAccomplishedCodeId: state === 'Completed' ? choiceId(records, 'WorkAccomplishedCode', 'Replaced') : null,
      estimatedHours: 2,
      ...stands('Task', state),
    })

  /** An estimate without an order is still being worked on. */
  const estimate = (request: Row, estimatedCost: number, workOrderId: unknown = null) => {
    const { assetId, description, workRequestId } = request
    const state = stands('WorkEstimate', workOrderId ? 'Approved' : 'Evaluating')
    // Added before the mapping, which needs the new estimate's id.
    const made = add('WorkEstimate', { assetId, description, estimatedCost, workOrderId, ...state })
    add('WorkRequestWorkEstimateMapping', { workRequestId, workEstimateId: made.workEstimateId })
    return made
  }

  return { named, stands, addOrder, addRequest, addTask, estimate }
}
