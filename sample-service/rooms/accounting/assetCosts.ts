/*
 * Joins the costs from before the service began with those that its own bookings add, and sums
 * them by month. Booked costs are worked out from the transactions at each call, so a new booking
 * shows up at once. The monthly totals build on the same two sources, which keeps them in step
 * with the single costs.
 */
import type { Sources } from '../../definitions/kind.ts'
import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { formerCosts, hourlyRate, once } from './figures.ts'
import { groupsOf } from './groups.ts'
import { nameOf, sum } from './workCosts.ts'

/** What work orders have cost that were closed since the service began, as it stands in the books. */
const bookedCosts = (records: Sources): Row[] => {
  const { all, find } = records
  const isDebit = ({ financialTransactionDetailTypeId: id }: Row) =>
    nameOf(records, 'FinancialTransactionDetailType', id, 'name') === 'Debit'
  // Picked once for all headers, as the name of the type is looked up for each line.
  const debits = all('FinancialTransactionDetail').filter(isDebit)

  return all('FinancialTransactionHeader')
    .filter(({ workOrderId, isFormer }) => workOrderId && !isFormer)
    .map(({ financialTransactionHeaderId: id, transactionDate, workOrderId, taskId, timeSegment }) => {
      const lines = debits.filter((line) => line.financialTransactionHeaderId === id)
      const cost = sum(lines, 'transactionCurrencyValue')
      const onTop = lines.filter(({ detailName }) => /^(Tax|Fee): /.test(String(detailName)))
      const taxesAndFees = sum(onTop, 'transactionCurrencyValue')
      // The debits include taxes and fees: with debits of 110, of which 10 are a tax, 100 remain.
      const costBeforeTaxes = inCents(cost - taxesAndFees)
      const assetId = find('WorkOrder', workOrderId)?.assetId
      const task = find('Task', taskId)
      const [year, month] = String(transactionDate).split('-').map(Number)
      // Ids go on after the former costs: with 200 of those, header 3 becomes 203.
      return {
        assetCostId: formerCosts().length + Number(id),
        assetId,
        year,
        month,
        organizationalUnitId: find('Site', find('Asset', assetId)?.siteId)?.organizationalUnitId,
        transactionDate,
        category: timeSegment ? 'Labor' : 'Parts',
        workReasonId: task?.workReasonId,
        systemCodeId: task?.systemCodeId,
        hours: timeSegment ? inCents(costBeforeTaxes / hourlyRate) : 0,
        costBeforeTaxes,
        taxesAndFees,
        cost,
      }
    })
}

/** Behind everything that shows costs of assets. */
export const assetCosts = (records: Sources) => [...formerCosts(), ...bookedCosts(records)]

const monthsOf = (costs: Row[]) =>
  groupsOf(costs, 'assetId', 'year', 'month').map((group) => {
    const [{ assetId, year, month }] = group
    return { assetId, year, month, cost: sum(group, 'cost') }
  })
const formerMonths = once(() => monthsOf(formerCosts()))

/** The totals of each month: one row for each asset, and one without an asset for the whole fleet. */
export const monthlyCosts = (records: Sources) => {
  // Former months are sums already, but have the fields that `monthsOf` reads. An asset with 300
  // from before and 50 booked in the same month ends up in one row of 350.
  const ofAssets = monthsOf([...formerMonths(), ...bookedCosts(records)])
  // With the asset set to null, all rows of a month fall into one group.
  const ofFleet = monthsOf(ofAssets.map((total) => ({ ...total, assetId: null })))
  // Ids follow the position in the list, so they can shift when a booking opens a new month for an
  // asset.
  return [...ofAssets, ...ofFleet].map((total, index) => ({ monthlyCostId: index + 1, ...total }))
}
