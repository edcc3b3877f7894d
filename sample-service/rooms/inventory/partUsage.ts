import { type Call, parameter } from '../../call.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { field, kind, lookUp, money, number, referTo, workshop } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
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
  const assetOf = (taskId: unknown) => records.find('WorkRequest', records.find('Task', taskId)?.workRequestId)?.assetId
  const assetId = assetOf(existing('Task', parameter(call, 'taskId'), call).taskId)
  const fitted = records.all('TaskPartUsage').filter(({ taskId }) => assetOf(taskId) === assetId)
  const isFitted = new Set(fitted.map(({ partId }) => partId))

  const active = dispositionId(records, 'Part', 'Active')
  const parts = records.all('Part').filter((part) => part.dispositionId === active)
  const usable =
    parameter(call, 'fetchAssetParts') === 'true' ? parts.filter(({ partId }) => isFitted.has(partId)) : parts
  const expands = [call.query.expands ?? [], 'Manufacturer'].flat()
  return list('Part', { ...call, query: { ...call.query, expands } }, usable)
}

export const inCents = (amount: number) => Math.round(amount * 100) / 100

const salesTax = 0.07
/** For the disposal of what is hazardous, each. */
const disposalFee = 2.5

/** With what comes on top of the price. */
const charged = (usage: Row, { find }: Records) => {
  const [quantity, unitCost] = [Number(usage.quantity), Number(usage.unitCost)]
  const totalTaxes = inCents(quantity * unitCost * salesTax)
  const totalFees = find('Part', usage.partId)?.Hazardous_Material ? inCents(quantity * disposalFee) : 0
  const totalCost = inCents(quantity * unitCost + totalTaxes + totalFees)
  return Object.assign(usage, { totalTaxes, totalFees, totalOtherCosts: 0, totalCost })
}

const answerCharged = (usage: Row, call: Call) => answer('TaskPartUsage', charged(usage, call.fleet.records), call)

/** What was fitted is the first part that belongs to the component. */
const fill = (records: Records) => {
  const { all, add } = records
  const begun = ['Completed', 'In Progress'].map((name) => dispositionId(records, 'Task', name))
  const used = dispositionId(records, 'TaskPartUsage', 'Used')
  const parts = all('Part')
  for (const { taskId, componentCodeId } of all('Task').filter((task) => begun.includes(task.dispositionId))) {
    const part = parts.find((one) => one.componentCodeId === componentCodeId)
    if (!part) continue
    const { partId, measureId, listPrice: unitCost } = part
    charged(add('TaskPartUsage', { taskId, partId, measureId, quantity: 1, unitCost, dispositionId: used }), records)
  }
}

/** The parts that tasks have used. */
export const partUsage: Feature = {
  kinds: [
    kind('TaskPartUsage', 'maintenance', 'taskPartUsages', {
      title: 'Part Used',
      entityId: 302,
      shownBy: ['part.description'],
      references: referTo('Disposition'),
      // Removed: back in stock, as the work was not needed.
      dispositions: { Used: 'Closed', Removed: 'Closed' },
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
        unitCost: money('Cost Each', { column: true }),
      },
    }),
  ],
  cards: [detailsCard({ for: workshop, shows: 'TaskPartUsage', title: 'Part Used' })],
  actions: {
    'GET maintenance/taskpartusages/usableparts': usableParts,
    'POST maintenance/taskpartusages/create': (call) => answerCharged(create('TaskPartUsage', call.body, call), call),
    'PUT maintenance/taskpartusages/:id/update': (call) =>
      answerCharged(update('TaskPartUsage', call.place.id, call.body, call), call),
  },
  fill,
}
