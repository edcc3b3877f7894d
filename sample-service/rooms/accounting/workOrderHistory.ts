/*
 * Works out one WorkOrderHistory record per task from tasks, orders, time segments, part usage and
 * vendor lines, and shows managers the closed ones on a card. history first lets costsOf gather
 * the cost rows, then walks through the tasks, finds order and state of each, drops those with
 * nothing to tell yet, and spreads the task's costs into the record. Nothing is stored here, so a
 * correction belongs in the records it is derived from.
 */
import { listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, is, kind, managers, money, referTo, type Sources, text } from '../../definitions/kind.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { usedParts } from '../inventory/partUsage.ts'
import { laborWithCost, nameOf, orderOf, stateOf, sum } from './workCosts.ts'

/** What a task has cost in the own workshop, and what vendors have charged for it. */
const costsOf = (records: Sources) => {
  // The cost rows are gathered here, outside the returned function, so that one call of costsOf
  // serves every task instead of working them all out again for each.
  const [parts, labor] = [usedParts(records), laborWithCost(records)]
  // The order of the two names decides the meaning: vendor parts land in charged, vendor labor in
  // worked.
  const [charged, worked] = ['PartUsage', 'LaborItem'].map((name) => records.all(`ExternalWorkOrder${name}`))

  // When isOff is set, only the vendor parts drop out. Vendor labor and everything from the own
  // workshop still count, because that work was really done.
  return (taskId: unknown, isOff: boolean) => {
    const ofTask = (rows: Row[]) => rows.filter((row) => row.taskId === taskId)
    // Nobody pays the parts of work that was called off.
    const [vendorParts, vendorLabor] = [isOff ? [] : ofTask(charged), ofTask(worked)]
    // sum starts at 0, so a task without rows costs nothing. It turns values into numbers: null
    // adds 0, but a missing field makes the running total NaN.
    const internalPartCost = sum(ofTask(parts), 'totalCost')
    // The fee is the supplies share of 3 percent on labor: a total of 200 brings a fee of 6, which
    // makes 206.
    const internalLaborCost = inCents(sum(ofTask(labor), 'total') + sum(ofTask(labor), 'feeCost'))
    const externalPartCost = sum(vendorParts, 'partCost')
    const externalLaborCost = sum(vendorLabor, 'laborCost')
    // Called-off parts are already gone from vendorParts, so their tax disappears along with them.
    const externalTaxCost = sum([...vendorParts, ...vendorLabor], 'taxCost')
    const totalPartCost = inCents(internalPartCost + externalPartCost)
    const totalLaborCost = inCents(internalLaborCost + externalLaborCost)
    // Tax stays out of the part and labor totals and enters only totalCost: parts of 150, labor of
    // 286 and tax of 10 make 446.
    return {
      internalPartCost,
      internalLaborCost,
      externalPartCost,
      externalLaborCost,
      externalTaxCost,
      totalPartCost,
      totalLaborCost,
      totalCost: inCents(totalPartCost + totalLaborCost + externalTaxCost),
    }
  }
}

/** A line for each task: of the own workshop once its order is closed, of vendors from the first charge on. */
const history = (records: Sources) => {
  const { all, find } = records
  const costs = costsOf(records)
  const isCharged = new Set(
    ['PartUsage', 'LaborItem'].flatMap((name) => all(`ExternalWorkOrder${name}`).map(({ taskId }) => taskId)),
  )
  const siteName = (row?: Row) => nameOf(records, 'Site', row?.siteId, 'name')

  return all('Task').flatMap((task) => {
    const order = orderOf(records, task.taskId)
    const { status, disposition } = stateOf(records, order)
    // A vendor line lets a task through while its order is still open, and the card below then
    // leaves it out by its status. An empty array adds no line to the flatMap.
    if (!order || (status !== 'Closed' && !isCharged.has(task.taskId))) return []
    const asset = find('Asset', order.assetId)
    const store = find('VendorStore', order.vendorStoreId)
    // Unfinished segments count here too, unlike in laborWithCost, so a task can have a start
    // before it has any labor cost.
    const labor = all('TimeSegment').filter(({ taskId }) => taskId === task.taskId)
    // The task lends its id to the line, so an order with three tasks gives three lines that share
    // one workOrderId.
    return {
      workOrderHistoryId: task.taskId,
      workOrderId: order.workOrderId,
      assetId: order.assetId,
      workOrderIdentifier: order.workOrderIdentifier,
      workOrderTypeName: nameOf(records, 'WorkOrderType', order.workOrderTypeId, 'name'),
      workOrderSite: siteName(order),
      workOrderStatus: status,
      workOrderDisposition: disposition,
      workOrderClassName: find('WorkRequest', task.workRequestId)?.pmIntervalId ? 'Scheduled' : 'Unscheduled',
      primaryAssetIdentifier: asset?.primaryAssetIdentifier,
      secondaryAssetIdentifier: asset?.secondaryAssetIdentifier,
      assetSite: siteName(asset),
      workAccomplishedCodeName: nameOf(records, 'WorkAccomplishedCode', task.workAccomplishedCodeId, 'name'),
      workReason: nameOf(records, 'WorkReason', task.workReasonId, 'name'),
      systemCode: nameOf(records, 'SystemCode', task.systemCodeId, 'description'),
      billingMethodName: nameOf(records, 'BillingMethod', order.billingMethodId, 'billingMethodName'),
      vendorName: nameOf(records, 'Vendor', store?.vendorId, 'name'),
      vendorStore: store?.name,
      dateTimeStarted: labor[0]?.startTime,
      dateTimeCreated: order.dateTimeCreated,
      dateTimeCompleted: order.dateTimeCompleted,
      postingDate: order.dateTimeCompleted,
      ...costs(task.taskId, ['Not Needed', 'Not Approved'].includes(String(disposition))),
    }
  })
}

/** What was done on the fleet's assets, with what it has cost. */
export const workOrderHistory: Feature = {
  kinds: [
    kind('WorkOrderHistory', 'analytics', 'workOrderHistory', {
      entityId: 373,
      figures: history,
      shownBy: ['workOrderIdentifier'],
      references: referTo('WorkOrder'),
      fields: {
        workOrderIdentifier: text('Work Order', { column: true }),
        primaryAssetIdentifier: text('Asset', { column: true }),
        workOrderSite: text('Site', { column: true }),
        systemCode: text('System', { column: true }),
        workReason: text('Work Reason', { column: true }),
        workOrderStatus: text('Status'),
        dateTimeCreated: instant('Created', { column: true }),
        dateTimeCompleted: instant('Completed', { column: true }),
        totalCost: money('Total Cost', { column: true }),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'workorderanalytics-list',
      title: 'Finished Work',
      for: managers,
      section: 'analytics',
      icon: 'analytics',
      lists: 'WorkOrderHistory',
      details: 'work-order-details',
      key: 'workOrderId',
      canAdd: false,
      rows: [
        ['workOrderIdentifier', 'primaryAssetIdentifier'],
        ['systemCode', 'workReason'],
        ['dateTimeCompleted', 'totalCost'],
      ],
      orderBy: 'dateTimeCompleted',
      dir: 'desc',
      where: [is('workOrderStatus', 'Closed')],
      actions: [{ action: 'WorkHistoryDetailsPanel', icon: 'analytics' }],
    }),
  ],
}
