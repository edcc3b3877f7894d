/*
 * Defines costs that return at a fixed interval, and depreciations, shows both with their asset,
 * and books the recurring costs on request. `postCosts` picks the costs, `dueDays` works out their
 * days, and `enter` writes each day as a transaction of its own. What joins one posting to the
 * next is `postedUntil` on the cost: days up to it are left out. `fill` names the intervals after
 * the same table in which `postCosts` looks up their months.
 */
import { asRecord, type Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import { detailsCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, kind, type Kind, lookUp, managers, money, number, text } from '../../definitions/kind.ts'
import { relationship } from '../../definitions/related.ts'
import { Refusal } from '../../http.ts'
import { monthsLater } from '../../monthsLater.ts'
import type { Row } from '../../query.ts'
import { rightTo } from '../../rights.ts'
import { ownedAssets } from '../assets/models.ts'
import { dayOfMonth, requireOpenMonth } from './accountingMonths.ts'
import { enter } from './transactions.ts'
import { nameOf } from './workCosts.ts'

/** How many months lie between two costs. */
const intervals: Record<string, number> = { Month: 1, Quarter: 3, Year: 12 }

/** For the screen of an asset: what it costs again and again, and what it loses in value. */
export const recurringCostsOfAsset = (kinds: Kind[]) => ({
  name: 'RecurringCosts',
  title: 'Recurring Costs and Depreciation',
  recurringCosts: relationship(
    {
      lists: 'RecurringCost',
      title: 'Recurring Costs',
      by: 'assetId',
      rows: [['description'], ['cost', 'Every: recurringCostInterval.recurringCostIntervalName']],
      orderBy: 'description',
    },
    kinds,
  ),
  deprecations: relationship(
    {
      lists: 'Depreciation',
      title: 'Depreciations',
      by: 'assetId',
      rows: [['name'], ['amount', 'From: beginsOn']],
      orderBy: 'beginsOn',
    },
    kinds,
  ),
})

const may: Kind['may'] = { create: ['manager'], update: ['manager'], delete: ['manager'] }
const assetId = lookUp('Asset', 'Asset', { required: true })

/** The days on which it is due until that one, apart from those that have been posted. */
const dueDays = (cost: Row, monthsBetween: number, end: string) => {
  // Each day is reckoned from `beginsOn` and not from the day before it. Going on from April 30
  // would stay on the 30th, while two months from March 31 lead to May 31.
  const days = Array.from({ length: Number(cost.numberOfPeriods) }, (_, period) =>
    monthsLater(String(cost.beginsOn), period * monthsBetween),
  )
  // Days are compared as text, which works as long as they are written year first. The lower bound
  // is out, the upper one in: posted until April 30, with May 31 as the end, leaves May 31 but not
  // April 30.
  return days.filter((day) => day > String(cost.postedUntil ?? '') && day <= end)
}

/** Books what is due of the chosen costs, each once. */
const postCosts = (call: Call) => {
  const { clock, account, fleet } = call
  const { records } = fleet
  if (!account.rights.has(rightTo('update', records.kindNamed('RecurringCost')))) {
    throw new Refusal(403, 'You are not allowed to post costs.')
  }
  const { recurringCostId, organizationalUnitId, assetId, endDate } = asRecord(call.body)
  const end = String(dayIn(endDate ?? new Date().toISOString(), clock))
  // A choice that is left out takes in every cost. Otherwise it is made a number first, so '7'
  // from a form matches a stored 7.
  const isMeant = (wanted: unknown, value: unknown) => !wanted || Number(wanted) === value

  const due = records.all('RecurringCost').flatMap((cost) => {
    const asset = records.find('Asset', cost.assetId)
    const site = records.find('Site', asset?.siteId)
    // The choices narrow each other down: a cost has to meet all that were sent.
    if (!isMeant(recurringCostId, cost.recurringCostId) || !isMeant(assetId, cost.assetId)) return []
    if (!isMeant(organizationalUnitId, site?.organizationalUnitId)) return []
    // The name of the interval is the key to its months, so a new or renamed interval needs its
    // entry in `intervals`.
    const interval = String(
      nameOf(records, 'RecurringCostInterval', cost.recurringCostIntervalId, 'recurringCostIntervalName'),
    )
    return dueDays(cost, intervals[interval], end).map((date) => ({ cost, asset, site, date }))
  })
  // Checked in a pass of its own, so a refusal over the third day comes before the first one is
  // booked.
  for (const { date } of due) requireOpenMonth(date, call)

  return due.map(({ cost, asset, site, date }) => {
    const { description, cost: amountPosted } = cost
    // The description becomes the name of both lines in the books.
    const costs = { [String(description)]: amountPosted }
    const { header, debit, credit } = enter(records, { type: 'Recurring Cost', date, siteId: site?.siteId, costs })
    // Keeps the end, not the day that was booked. `due` is complete by now, so this doesn't cut
    // off the later days of the same cost. A cost with nothing due keeps the mark it had.
    cost.postedUntil = end
    return {
      recurringCostId: cost.recurringCostId,
      financialTransactionHeaderId: header.financialTransactionHeaderId,
      primaryAssetIdentifier: asset?.primaryAssetIdentifier,
      secondaryAssetIdentifier: asset?.secondaryAssetIdentifier,
      organizationalUnitName: nameOf(
        records,
        'OrganizationalUnit',
        site?.organizationalUnitId,
        'organizationalUnitName',
      ),
      siteName: site?.name,
      transactionDate: date,
      systemCode: '00',
      systemCodeDescription: 'Vehicle',
      recurringCostDescription: description,
      amountPosted,
      debitGlCode: debit,
      creditGlCode: credit,
    }
  })
}

export const recurringCosts: Feature = {
  kinds: [
    kind('RecurringCostInterval', 'assets', 'recurringCostIntervals', { shownBy: ['recurringCostIntervalName'] }),
    kind('RecurringCost', 'assets', 'recurringCosts', {
      entityId: 374,
      shownBy: ['description'],
      may,
      fields: {
        assetId,
        description: text('Description', { required: true, column: true }),
        cost: money('Cost', { required: true, column: true }),
        recurringCostIntervalId: lookUp('Every', 'RecurringCostInterval', { required: true, column: true }),
        numberOfPeriods: number('Number of Periods', { required: true, rules: { NumericMinimum: 1 } }),
        beginsOn: day('Begins On', { required: true, column: true }),
      },
    }),
    kind('Depreciation', 'accounting', 'depreciations', {
      entityId: 375,
      shownBy: ['name'],
      may,
      fields: {
        assetId,
        name: text('Method', { required: true, column: true }),
        amount: money('Value When Bought', { required: true, column: true }),
        years: number('Years', { required: true, column: true }),
        beginsOn: day('Begins On', { column: true }),
      },
    }),
  ],
  cards: [
    detailsCard({ for: managers, shows: 'RecurringCost' }),
    detailsCard({ for: managers, shows: 'Depreciation' }),
    plainCard('post-recurring-costs', 'Post Recurring Costs', 'PostRecurringCosts', {
      for: managers,
      section: 'admin',
      icon: 'chart',
    }),
  ],
  actions: { 'POST assets/recurringcosts/postcosts': postCosts },
  fill: ({ add }) => {
    // Relies on the order of `intervals`: the month comes first, the year third, and the quarter
    // between them is skipped.
    const [month, , year] = Object.keys(intervals).map(
      (recurringCostIntervalName) =>
        add('RecurringCostInterval', { recurringCostIntervalName }).recurringCostIntervalId,
    )
    // Counts the past as posted. Otherwise the first posting would book the periods since the
    // assets were bought.
    const postedUntil = dayOfMonth(0, 0)
    for (const { assetId, value, age } of ownedAssets) {
      const bought = { assetId, beginsOn: dayOfMonth(age * 12), postedUntil }
      // 2 % of the value each year: 600 for an asset of 30000. The 15 yearly periods here and the
      // 180 monthly ones below both span 15 years.
      const insurance = { description: 'Insurance', cost: value * 0.02, recurringCostIntervalId: year }
      add('RecurringCost', { ...bought, ...insurance, numberOfPeriods: 15 })
      const parking = { description: 'Parking Space', cost: 45, recurringCostIntervalId: month }
      add('RecurringCost', { ...bought, ...parking, numberOfPeriods: 180 })
      add('Depreciation', { assetId, name: 'Straight Line', amount: value, years: 10, beginsOn: bought.beginsOn })
    }
  },
}
