import type { Call } from '../call.ts'
import { dispositionId } from '../dispositions.ts'
import { answer, create, existing, initialValues } from '../editing.ts'
import { list } from '../resources.ts'

/** Work is always done as a task, so a request that joins a work order brings its first one. */
const createWorkRequest = (call: Call) => {
  const { records } = call.fleet
  const request = create('WorkRequest', call.body, call)
  if (request.workOrderId) {
    const { workRequestId, description } = request
    records.add('Task', { ...initialValues(records.kindNamed('Task'), call), name: description, workRequestId })
  }
  return answer('WorkRequest', request, call)
}

/** Parts in use, each with itself inside as "part"; on request only those that were fitted to the task's asset before. */
const usableParts = (call: Call) => {
  const { records } = call.fleet
  const asked = new Map([...call.url.searchParams].map(([name, value]) => [name.toLowerCase(), value]))
  const assetOf = (taskId: unknown) => records.find('WorkRequest', records.find('Task', taskId)?.workRequestId)?.assetId
  const assetId = assetOf(existing('Task', asked.get('taskid'), call).taskId)
  const fitted = records.all('TaskPartUsage').filter(({ taskId }) => assetOf(taskId) === assetId)
  const isFitted = new Set(fitted.map(({ partId }) => partId))

  const active = dispositionId(records, 'Part', 'Active')
  const parts = records.all('Part').filter((part) => part.dispositionId === active)
  const usable = asked.get('fetchassetparts') === 'true' ? parts.filter(({ partId }) => isFitted.has(partId)) : parts
  const expands = [call.query.expands ?? [], 'Manufacturer'].flat()
  return list('Part', { ...call, query: { ...call.query, expands } }, usable)
}

export const maintenanceActions: Record<string, (call: Call) => unknown> = {
  'POST maintenance/workrequests/create': createWorkRequest,
  'GET maintenance/taskpartusages/usableparts': usableParts,
}
