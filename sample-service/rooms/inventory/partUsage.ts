import { type Call, parameter } from '../../call.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  field,
  instant,
  kind,
  lookUp,
  notes,
  now,
  number,
  price,
  referTo,
  type Sources,
  workshop,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { factorTo } from '../reference/measures.ts'

/** One of the parts that the task of the same record can use. */
export const fittedPart = field('InputAssetPart', 'number', { to: 'Part' })

/** A measure that the part of the same record is counted in. */
export const partMeasure = field('InputMeasure', 'number', {
  to: 'Measure',
  control: { resource: { value: 'measureId', text: 'measureName', sourceValue: 'partId' } },
})

/** One of the site's storerooms that keep the part of the same record, as its stock there. */
const storeroom = field('InputDropDown', 'number', {
  control: {
    alternateValueFetch: true,
    resource: {
      service: 'inventory',
      resource: 'partinventories',
      value: 'partStoreId',
      labels: {
        selected: { fields: [{ field: 'partStore.name' }] },
        rows: [
          { columns: [{ field: 'partStore.name' }] },
          { columns: [{ text: 'In stock: ' }, { field: 'quantity' }] },
        ],
      },
      operation: {
        filter: {
          logic: 'and',
          filters: [
            { field: 'partId', operator: 'eq', sourceValue: 'partId' },
            { field: 'partStore.siteId', operator: 'eq', sourceValue: 'siteId' },
          ],
        },
        orderBy: [{ field: 'partStore.name', dir: 'asc' }],
        expands: [{ name: 'PartStore' }],
      },
    },
  },
})

/** Parts in use, each with itself inside as "part"; on request only those that were fitted to the task's asset before. */
const usableParts = (call: Call) => {
  const { records } = call.fleet
  const assetOf = (taskId: unknown) => records.find('WorkRequest', records.find('Task', taskId)?.workRequestId)?.assetId
  const assetId = assetOf(existing('Task', parameter(call, 'taskId'), call).taskId)
  const fitted = usedParts(records).filter(({ taskId }) => assetOf(taskId) === assetId)
  const isFitted = new Set(fitted.map(({ partId }) => partId))

  const active = dispositionId(records, 'Part', 'Active')
  const parts = records.all('Part').filter((part) => part.dispositionId === active)
  const usable =
    parameter(call, 'fetchAssetParts') === 'true' ? parts.filter(({ partId }) => isFitted.has(partId)) : parts
  const expands = [call.query.expands ?? [], 'Manufacturer'].flat()
  return list('Part', { ...call, query: { ...call.query, expands } }, usable)
}

export const salesTax = 0.07
/** For the disposal of what is hazardous, each. */
const disposalFee = 2.5

/** What one costs in the measure that it is used in, with as many decimals as the fleet's prices have. */
export const unitCostOf = (records: Records, { partId, measureId }: Row) => {
  const part = records.find('Part', partId)
  const decimals = records.all('Setting').find(({ key }) => key === 'Vantrel.Inventory.PartPricingDecimalPlaces')?.value
  return Number(
    (Number(part?.listPrice) * factorTo(records, part?.measureId, measureId)).toFixed(Number(decimals ?? 2)),
  )
}

/** Adds what comes on top of the price, and the numbers of the movement of stock that the use makes. */
export const charged = (usage: Row, records: Records) => {
  const [quantity, unitCost] = [Number(usage.quantity), Number(usage.unitCost)]
  const part = records.find('Part', usage.partId)
  const totalTaxes = inCents(quantity * unitCost * salesTax)
  const count = quantity * factorTo(records, part?.measureId, usage.measureId)
  const totalFees = part?.Hazardous_Material ? inCents(count * disposalFee) : 0
  const totalCost = inCents(quantity * unitCost + totalTaxes + totalFees)
  const inventoryTransactionHeaderId = 1000 + Number(usage.taskPartUsageId)
  const inventoryTransactionDetailId = 2000 + Number(usage.taskPartUsageId)
  const movement = { inventoryTransactionHeaderId, inventoryTransactionDetailId }
  return Object.assign(usage, { totalTaxes, totalFees, totalOtherCosts: 0, totalCost, ...movement })
}

/** The parts in use, without those that are back in stock. */
export const usedParts = (records: Sources) =>
  records
    .all('TaskPartUsage')
    .filter(({ dispositionId }) => records.find('Disposition', dispositionId)?.dispositionName !== 'Removed')

/** What was fitted is the first part that belongs to the component. It came from the first storeroom of the site. */
export const fitPart = ({ taskId, workRequestId, componentCodeId }: Row, records: Records) => {
  const { all, add, find } = records
  const part = all('Part').find((one) => one.componentCodeId === componentCodeId)
  if (!part) return
  const { partId, measureId, listPrice: unitCost } = part
  const { personId } = all('Person').find(({ isTechnician }) => isTechnician) ?? {}
  const request = find('WorkRequest', workRequestId)
  const siteId = find('Asset', request?.assetId)?.siteId
  const partStoreId = all('PartStore').find((store) => store.siteId === siteId)?.partStoreId
  const used = dispositionId(records, 'TaskPartUsage', 'Used')
  const use = { taskId, partId, partStoreId, personId, measureId, quantity: 1, unitCost, dispositionId: used }
  charged(add('TaskPartUsage', { ...use, detailDate: request?.timeReported, notes: null }), records)
}

const fill = (records: Records) => {
  const { all } = records
  const begun = ['Completed', 'In Progress'].map((name) => dispositionId(records, 'Task', name))
  for (const task of all('Task').filter((task) => begun.includes(task.dispositionId))) fitPart(task, records)
}

/** The parts that tasks have used. */
export const partUsage: Feature = {
  kinds: [
    kind('TaskPartUsage', 'maintenance', 'taskPartUsages', {
      title: 'Part Used',
      entityId: 302,
      shownBy: ['part.description'],
      references: referTo('Disposition', 'PartStore', 'InventoryTransactionHeader'),
      // Removed: back in stock, as the work was not needed.
      dispositions: { Used: 'Closed', Removed: 'Closed' },
      may: { create: workshop, update: workshop },
      fields: {
        taskId: lookUp('Task', 'Task', { required: true }),
        partId: fittedPart('Part', { required: true, column: true }),
        partStoreId: storeroom('Storeroom', { required: true }),
        quantity: number('Quantity', {
          required: true,
          column: true,
          initially: () => 1,
          control: { min: 0 },
          rules: { NumericMinimum: 0 },
        }),
        measureId: partMeasure('Measure', { column: true }),
        assetPositionCodeId: lookUp('Position', 'AssetPositionCode'),
        detailDate: instant('Date', { required: true, initially: now }),
        personId: lookUp('Used By', 'Person'),
        notes: notes('Notes'),
        unitCost: price('Cost Each', { column: true, control: { detailVisible: false } }),
      },
    }),
  ],
  cards: [plainCard('task-part-usage-details', 'Part Used', 'TaskPartDetails', { for: workshop })],
  actions: { 'GET maintenance/taskpartusages/usableparts': usableParts },
  fill,
}
