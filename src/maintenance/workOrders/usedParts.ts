/*
 * Looks for a single record of a used part by going from finished requests to their tasks and from
 * there to the part lines. Internal and external orders take the same walk and differ in where the
 * part lines are kept.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'

/**
 * Each row holds the service, the resource and the path that leads from a part line to its task.
 */
const partLines = {
  internal: ['inventory', 'inventorytransactiondetails', 'inventoryTransactionHeader.TaskPartUsage.taskId'],
  external: ['maintenance', 'externalworkorderpartusages', 'taskId'],
} as const

/** Whether parts were used on what is done of a work order. Its first ten finished requests tell. */
export async function hasUsedParts(workOrderId: number, isInternal: boolean) {
  const { data: workRequests } = await ApiService.fetchItemList<{ workRequestId: number }[]>(
    'maintenance',
    'workrequests',
    {
      page: 1,
      amount: 10,
      filter: allOf(equals('workOrderId', workOrderId), equals('disposition.status.name', 'Closed')),
    },
  )
  const [area, resource, taskPath] = partLines[isInternal ? 'internal' : 'external']
  for (const { workRequestId } of workRequests) {
    const { data: tasks } = await ApiService.fetchItemList<{ taskId: number }[]>('maintenance', 'tasks', {
      filter: allOf(equals('workRequestId', workRequestId)),
    })
    // The requests run one after another, so that the first hit spares the rest. An order without
    // finished requests gives false.
    for (const { taskId } of tasks) {
      const query = { filter: allOf(equals(taskPath, taskId)) }
      if ((await ApiService.fetchItemList<unknown[]>(area, resource, query)).data.length) return true
    }
  }
  return false
}
