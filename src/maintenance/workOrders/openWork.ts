import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { useMaintenance } from '../../core/stores/maintenance'

interface OpenWork {
  workRequests: number
  tasks: number
}

interface OpenWorkRequest {
  workRequestId: number
  workRequestName: string
}

const openOf = (workOrderPath: string, workOrderId: number) =>
  allOf(equals(workOrderPath, workOrderId), equals('disposition.status.name', 'Open'))

async function countOpen(resource: string, workOrderPath: string, workOrderId: number) {
  const query = { amount: 1, filter: openOf(workOrderPath, workOrderId) }
  const { headers } = await ApiService.fetchItemList('maintenance', resource, query)
  return Number.parseInt(headers['vantrel-total-count'])
}

/** How much of a work order's work is still open. */
export async function countOpenWork(workOrderId: number): Promise<OpenWork> {
  const [workRequests, tasks] = await Promise.all([
    countOpen('workrequests', 'workOrderId', workOrderId),
    countOpen('tasks', 'workRequest.workOrderId', workOrderId),
  ])
  return { workRequests, tasks }
}

/** For the form of the work order, which can't be closed before. */
export function rememberOpenWork(workOrderId: number, { workRequests, tasks }: OpenWork) {
  const maintenance = useMaintenance()
  maintenance.updateWorkOrderOpenWorkRequests({ workOrderId, openWorkRequests: workRequests })
  maintenance.updateWorkOrderOpenTasks({ workOrderId, openTasks: tasks })
}

export async function fetchOpenWorkRequests(workOrderId: number) {
  const query = { filter: openOf('workOrderId', workOrderId) }
  return (await ApiService.fetchItemList<OpenWorkRequest[]>('maintenance', 'workrequests', query)).data
}
