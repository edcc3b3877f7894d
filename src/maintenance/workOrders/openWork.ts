/*
 * Finds the work of a work order that is still open and words the refusal to save because of it.
 * The two counts share countOpen and differ in the resource and in the path to the order, as a
 * task is linked to it through its work request. Callers get the counts first and hand them to
 * refuseWithOpenWork, which reads nothing itself.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { Warning } from '../../core/messages'

interface OpenWorkRequest {
  workRequestId: number
  workRequestName: string
}

const openOf = (workOrderPath: string, workOrderId: number) =>
  allOf(equals(workOrderPath, workOrderId), equals('disposition.status.name', 'Open'))

async function countOpen(resource: string, workOrderPath: string, workOrderId: number) {
  // One row is enough, as the total is taken from the header.
  const query = { amount: 1, filter: openOf(workOrderPath, workOrderId) }
  const { headers } = await ApiService.fetchItemList('maintenance', resource, query)
  return Number.parseInt(headers['vantrel-total-count'])
}

export const countOpenTasks = (workOrderId: number) => countOpen('tasks', 'workRequest.workOrderId', workOrderId)
export const countOpenWorkRequests = (workOrderId: number) => countOpen('workrequests', 'workOrderId', workOrderId)

export async function fetchOpenWorkRequests(workOrderId: number) {
  const query = { filter: openOf('workOrderId', workOrderId) }
  return (await ApiService.fetchItemList<OpenWorkRequest[]>('maintenance', 'workrequests', query)).data
}

/** How many there are, as the beginning of a sentence: "3 Tasks are". */
export const amountOf = (count: number, kind: string) => (count > 1 ? `${count} ${kind}s are` : `A ${kind} is`)

/** Throws while any of a work order's work is open. */
export function refuseWithOpenWork(tasks: number, workRequests: number) {
  if (!tasks && !workRequests) return
  // Tasks come first: 1 task and 3 requests give "A Task is". Requests are named only when no task
  // is open.
  const work = tasks ? amountOf(tasks, 'Task') : amountOf(workRequests, 'Work Request')
  throw new Warning(`This Work Order cannot be saved. ${work} still open on this Work Order`)
}
