import type { Call } from '../../call.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { field, kind, lookUp, money, number, workshop } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'

/** One of the parts that the task of the same record can use. */
export const fittedPart = field('InputAssetPart', 'number', { to: 'Part' })

/** A measure that the part of the same record is counted in. */
export const partMeasure = field('InputMeasure', 'number', {
  to: 'Measure',
  control: { resource: { value: 'measureId', text: 'measureName', sourceValue: 'partId' } },
})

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

/** What was fitted is the first part that belongs to the component. */
const fill = (records: Records) => {
  const { all, add } = records
  const completed = dispositionId(records, 'Task', 'Completed')
  const parts = all('Part')
  for (const { taskId, componentCodeId } of all('Task').filter((task) => task.dispositionId === completed)) {
    const part = parts.find((one) => one.componentCodeId === componentCodeId)
    if (!part) continue
    const { partId, measureId, listPrice } = part
    add('TaskPartUsage', { taskId, partId, measureId, quantity: 1, cost: listPrice })
  }
}

/** The parts that tasks have used. */
export const partUsage: Feature = {
  kinds: [
    kind('TaskPartUsage', 'maintenance', 'taskPartUsages', {
      title: 'Part Used',
      entityId: 302,
      shownBy: ['part.description'],
      may: { create: workshop, update: workshop, delete: workshop },
      fields: {
        taskId: lookUp('Task', 'Task', { required: true, opens: 'task-details' }),
        partId: fittedPart('Part', { required: true, column: true }),
        quantity: number('Quantity', {
          required: true,
          column: true,
          initially: () => 1,
          rules: { NumericMinimum: 0 },
        }),
        measureId: partMeasure('Measure', { column: true }),
        cost: money('Cost Each', { column: true }),
      },
    }),
  ],
  cards: [detailsCard({ for: workshop, shows: 'TaskPartUsage', title: 'Part Used' })],
  actions: { 'GET maintenance/taskpartusages/usableparts': usableParts },
  fill,
}
