/*
 * Fills in work that was given to vendors, from a table of samples. For each sample it adds an
 * external order first, then its request, an estimate if there is a cost, and the tasks with their
 * charges. A sample that was purchased also gets a purchase order, which is tied to the work at
 * the end, when all the rest is there. Assets, vendors, billing methods and purchase types are
 * looked up by name and have to exist already.
 */
import { daysAgo } from '../../daysAgo.ts'
import type { Records } from '../../records.ts'
import { tieToWork } from '../inventory/purchasing/orders.ts'
import { createWorkWriter } from './workWriter.ts'

/**
 * Describes one sample. Without estimatedCost there is no estimate, and without isPurchased no
 * purchase order.
 */
interface VendorOrder {
  asset: string
  complaint: string
  store: string
  billing: string
  /** The dispositions of the order, its request and its tasks. */
  state: [ordered: string, requested: string, worked: string]
  /**
   * How many days ago the work was ordered; the purchase follows one day later.
   */
  days: number
  estimatedCost?: number
  isPurchased?: boolean
  /** What the vendor does on which component, and charges for it: parts and hours, each with cost and tax. */
  tasks: {
    name: string
    component: string
    /**
     * The cost and tax are stored as they stand here and are not multiplied by the quantity. In
     * the samples the tax on parts is 7 percent of the cost: 1,240 gives 86.8.
     */
    part?: [description: string, quantity: number, cost: number, tax: number]
    labor?: [description: string, hours: number, cost: number, tax: number]
  }[]
}

/**
 * The names here must match records that exist, since they are looked up by them. The last sample
 * is approved but has no estimate, charges or purchase.
 */
const vendorOrders: VendorOrder[] = [
  {
    asset: '2204',
    complaint: 'Tire is worn',
    store: 'Halvers Tire Lakeside',
    billing: 'Invoice',
    state: ['In Progress', 'In Progress', 'In Progress'],
    days: 24,
    estimatedCost: 1_300,
    isPurchased: true,
    tasks: [
      {
        name: 'Replace the drive tires',
        component: 'Tire',
        part: ['Drive tire, 11R22.5', 4, 1_240, 86.8],
        labor: ['Mount and balance', 2.5, 212.5, 0],
      },
    ],
  },
  {
    asset: '3102',
    complaint: 'Leaks oil',
    store: 'Pinecrest Field Service',
    billing: 'Contract',
    state: ['Completed', 'Completed', 'Completed'],
    days: 31,
    estimatedCost: 900,
    isPurchased: true,
    tasks: [
      {
        name: 'Replace the boom hose',
        component: 'Hydraulic Hose',
        part: ['Hose, 3/4 inch, 6 feet', 1, 138, 9.66],
        labor: ['Field service', 3, 360, 0],
      },
      { name: 'Reseal the boom cylinder', component: 'Piston Seal', part: ['Seal kit', 1, 84, 5.88] },
    ],
  },
  {
    asset: '1203',
    complaint: 'Steering is stiff',
    store: 'Oakridge Truck Service',
    billing: 'Invoice',
    state: ['Approved', 'In Progress', 'Requested'],
    days: 22,
    tasks: [{ name: 'Replace the steering pump', component: 'Steering Pump' }],
  },
]

/** Work that vendors do: bought and not, under way and done, for more and for less than was estimated. */
export const fillVendorOrders = (records: Records) => {
  const { add, all } = records
  const { named, stands, addOrder, addRequest, addTask, estimate } = createWorkWriter(records)

  // Parts and labor are independent of each other: a task may have both, one, or neither, as the
  // steering pump has, and then nothing is added.
  const addCharges = (taskId: unknown, { part, labor }: VendorOrder['tasks'][number]) => {
    if (part) {
      const [partDescription, partQuantity, partCost, taxCost] = part
      add('ExternalWorkOrderPartUsage', { taskId, partDescription, partQuantity, partCost, taxCost })
    }
    if (labor) {
      const [laborDescription, laborHours, laborCost, taxCost] = labor
      add('ExternalWorkOrderLaborItem', { taskId, laborDescription, laborHours, laborCost, taxCost })
    }
  }

  // The asset's number is renamed so that the record found by it can be called asset inside the
  // loop.
  for (const { asset: number, state, days, estimatedCost, ...order } of vendorOrders) {
    const [ordered, requested, worked] = state
    const asset = named('Asset', number)
    const { vendorStoreId } = named('VendorStore', order.store)
    const { billingMethodId } = named('BillingMethod', order.billing)
    const { workOrderId } = addOrder(asset, 'External', ordered, days, { vendorStoreId, billingMethodId })
    const request = addRequest(asset, order.complaint, requested, days, { workOrderId })
    if (estimatedCost) estimate(request, estimatedCost, workOrderId)
    // The task has to be added first, because the charges refer to it by its taskId.
    for (const task of order.tasks) addCharges(addTask(request, task.name, task.component, worked).taskId, task)
    // Nothing but the purchase comes after this, so a sample that is not bought is complete here.
    if (!order.isPurchased) continue

    // Work ordered 24 days ago is purchased 23 days ago, and the slice keeps the date without the
    // time. A completed order counts as received, any other as ordered.
    const purchase = add('PurchaseOrder', {
      purchaseTypeId: named('PurchaseType', 'Services').purchaseTypeId,
      vendorStoreId,
      workOrderId,
      billingMethodId,
      purchaseOrderDate: daysAgo(days - 1).slice(0, 10),
      openedByPersonId: all('Person').find(({ jobTitle }) => jobTitle === 'Fleet Manager')?.personId,
      ...stands('PurchaseOrder', ordered === 'Completed' ? 'Received' : 'Ordered'),
    })
    tieToWork(purchase, records)
  }
}
