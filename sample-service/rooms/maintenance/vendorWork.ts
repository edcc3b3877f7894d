/*
 * Defines the parts and labor that vendors charge on tasks, and a computed view of work requests
 * with their total. Charges hang on tasks and not on requests, so chargesOf first collects the
 * tasks of a request and then adds up what was charged on them.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo, type Role, type Sources } from '../../definitions/kind.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { sum } from '../accounting/workCosts.ts'

const may: Record<'create' | 'update' | 'delete', Role[]> = {
  create: ['clerk', 'manager'],
  update: ['clerk', 'manager'],
  delete: ['clerk', 'manager'],
}

/** What vendors charge for all tasks of a request, with taxes. */
export const chargesOf = ({ all }: Sources, { workRequestId }: Row) => {
  // A request without tasks gives an empty set, so no charge matches.
  const taskIds = new Set(all('Task').flatMap((task) => (task.workRequestId === workRequestId ? [task.taskId] : [])))
  const ofTasks = (kind: string) => all(kind).filter(({ taskId }) => taskIds.has(taskId))
  const [parts, labor] = [ofTasks('ExternalWorkOrderPartUsage'), ofTasks('ExternalWorkOrderLaborItem')]
  // Tax is added from both lists. A part of 100 with 8 tax and labor of 50 with 4 tax make 100 +
  // 50 + 12 = 162.
  return inCents(sum(parts, 'partCost') + sum(labor, 'laborCost') + sum([...parts, ...labor], 'taxCost'))
}

/**
 * Worked out from the records at each call. The count is 1 until the request has a purchase
 * receipt, then 0.
 */
const requestsWithCosts = (records: Sources) =>
  records.all('WorkRequest').map((request) => ({
    ...request,
    totalCost: chargesOf(records, request),
    yetToReceiveServices: request.purchaseReceiptId ? 0 : 1,
  }))

/** What vendors charge for a task: parts, and hours. */
export const vendorWork: Feature = {
  kinds: [
    kind('ExternalWorkOrderPartUsage', 'maintenance', 'externalWorkOrderPartUsages', {
      references: referTo('Task'),
      may,
    }),
    kind('ExternalWorkOrderLaborItem', 'maintenance', 'externalWorkOrderLaborItems', {
      references: referTo('Task'),
      may,
    }),
    kind('WorkRequestWithTotalCost', 'maintenance', 'workRequestWithTotalCosts', {
      key: 'workRequestId',
      figures: requestsWithCosts,
      references: referTo('WorkOrder', 'Asset', 'Disposition', 'PurchaseOrder', 'PurchaseReceipt'),
    }),
  ],
}
