/*
 * Adds the first records that give the workboards something to show: work requests, an estimate, a
 * blocked task and an assigned one, a requisition and a receipt. It builds on records that are
 * there already and finds them by name or number, so it has to run after the assets, work orders,
 * people, storerooms and vendors are filled in.
 */
import type { Records } from '../../records.ts'
import { createPurchaseWriter } from '../inventory/purchasing/firstPurchases.ts'
import { createWorkWriter } from '../maintenance/workWriter.ts'

/** What drivers say about one bus that nobody has taken care of yet. */
const reported = ['Brakes squeal', 'Light does not work', 'Steering is stiff', 'Tire is worn']

const fillWork = (records: Records) => {
  const { add, all } = records
  const { named, stands, addRequest, estimate } = createWorkWriter(records)
  // A task knows its request and not its order, so the way leads from the order over its requests
  // to their tasks.
  const tasksOf = (order: string) => {
    const { workOrderId } = named('WorkOrder', order)
    const requests = all('WorkRequest').filter((request) => request.workOrderId === workOrderId)
    return requests.flatMap(({ workRequestId }) => all('Task').filter((task) => task.workRequestId === workRequestId))
  }

  const bus = named('Asset', '2103')
  for (const complaint of reported) addRequest(bus, complaint, 'Requested', 19)
  const [first, second] = ['Leaks oil', 'Does not start'].map((complaint) =>
    addRequest(bus, complaint, 'Requested', 21),
  )
  const { workEstimateId } = estimate(first, 640)
  // Ties the second request to the estimate made for the first, so that one estimate covers both
  // complaints.
  add('WorkRequestWorkEstimateMapping', { workRequestId: second.workRequestId, workEstimateId })

  const waiting = tasksOf('WO-1006').at(-1) ?? {}
  // Changes the stored task itself. The condition added below tells what it is waiting for.
  Object.assign(waiting, stands('Task', 'Blocked'))
  const { blockingConditionId } = named('BlockingCondition', 'Parts, Out of Stock')
  add('TaskBlockingCondition', { taskId: waiting.taskId, blockingConditionId })

  const { personId } = all('Person').find(({ lastName }) => lastName === 'Haddad') ?? {}
  // Takes the first task of the order, which therefore must have at least one.
  add('PersonsTasks', { personId, taskId: tasksOf('WO-1011')[0].taskId })
}

const fillPurchases = (records: Records) => {
  const { named, storeAt, addRequisition, addReceipt } = createPurchaseWriter(records)
  // The storeroom's site goes into the requisition as well, so that both belong together.
  const { siteId, partStoreId } = storeAt('Harbor Street Yard')
  const { vendorStoreId } = named('VendorStore', 'Oakridge Truck Service')
  addRequisition('Requested', { siteId, partStoreId, vendorStoreId }, [
    ['OF-1040', 12],
    ['AF-1057', 6],
    ['WB-1108', 4],
  ])
  // Somebody has fetched these parts from the shop around the corner.
  addReceipt({ purchaseTypeId: 1, vendorStoreId, partStoreId }, 'OK to Pay', 9, [['HB-1125', 2]])
}

/** Gives both boards something of each kind to show. */
export const fillBoards = (records: Records) => {
  fillWork(records)
  fillPurchases(records)
}
