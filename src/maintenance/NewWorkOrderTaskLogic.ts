import { ApiService } from '../core/api/ApiService'
import { allOf, equals } from '../core/api/query'
import { navigate } from '../core/navigation'
import type { OverlayAction } from '../core/newItemLogic'
import type { DataRecord } from '../core/types'

/** Every task belongs to a work request: finds the one that a new task of a work order goes under, or has it chosen. */
async function run({ workOrderId, assetId }: DataRecord): Promise<OverlayAction[]> {
  const { data: open } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'workrequests', {
    filter: allOf(equals('disposition.status.name', 'Open'), equals('workOrderId', String(workOrderId))),
  })
  if (open.length === 0) {
    return [
      { action: 'warn', message: 'There are no open Work Requests.' },
      {
        action: 'create',
        schema: 'work-request',
        item: { workOrderId, assetId },
        callback: { function: openTask, name: 'open', schema: 'task' },
      },
    ]
  }
  if (open.length === 1) return [{ action: 'addToItem', item: { workRequestId: open[0].workRequestId } }]
  return [
    { action: 'warn', message: 'There is more than one open Work Request.' },
    { action: 'select', schema: 'work-request', list: open },
  ]
}

/** The service gives a new work request of a work order its first task. */
async function openTask({ workRequestId }: DataRecord) {
  const { data: tasks } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'tasks', {
    page: 1,
    amount: 1,
    filter: allOf(equals('workRequestId', workRequestId)),
  })
  if (tasks[0]) navigate.replace('task-details', { contentId: tasks[0].taskId })
  else navigate.replace('work-request-details', { contentId: workRequestId })
}

export const NewWorkOrderTaskLogic = { run, openTask }
