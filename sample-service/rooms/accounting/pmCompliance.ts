/*
 * Makes up a year of preventive maintenance and tells in several ways how well it was kept.
 * `completions` builds the rows of PmCompletion month by month from the owned assets. Three of the
 * actions read them back through `chosen`, which passes on the filter of the request and nothing
 * else of its query, then group them with `groupsOf` and count. The detail list hands the whole
 * call to `list` instead.
 */
import type { Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, managers, type Sources } from '../../definitions/kind.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { ownedAssets } from '../assets/models.ts'
import { chance } from './figures.ts'
import { byMonth, groupsOf } from './groups.ts'

/** The work of each month: how it went, in how many of a hundred cases. */
const outcomes = { completedEarly: 15, completedOnTime: 60, completedLate: 15, notCompleted: 10 }
type Outcome = keyof typeof outcomes

const outcomeOf = (share: number): Outcome => {
  // Takes the shares off one after another until the rest falls below 0, so the order of the names
  // decides. 0.5 gives 50 − 15 = 35, then 35 − 60 < 0: completedOnTime. At 0.95 a rest of 5 is
  // left after all three, and the work was not completed.
  let rest = share * 100
  for (const outcome of ['completedEarly', 'completedOnTime', 'completedLate'] as const) {
    rest -= outcomes[outcome]
    if (rest < 0) return outcome
  }
  return 'notCompleted'
}

/** The first site services everything each month, and sees to its brakes, too; the others do so each quarter. */
const worksIn = (site: number, monthsAgo: number) => {
  if (site === 0) return ['Safety Check', 'Tires and Brakes']
  // Site 1 has its turn 0, 3, 6 and 9 months ago, site 2 at 1, 4, 7 and 10, so their work doesn't
  // fall into the same months.
  return monthsAgo % 3 === site - 1 ? ['Safety Check'] : []
}

/** The preventive maintenance that was due in the last year, and what became of it. */
const completions = ({ find }: Sources) => {
  const rows = Array.from({ length: 12 }, (_, monthsAgo) =>
    ownedAssets.flatMap(({ assetId, site, use }) =>
      worksIn(site, monthsAgo).map((pmName, place) => {
        // Month, asset and place alone make the seed. The day is drawn with `seed + 1`, apart from
        // the outcome.
        const seed = monthsAgo * 211 + assetId * 7 + place * 3
        const outcome = outcomeOf(chance(seed))
        const days = 3 + monthsAgo * 30 + Math.floor(chance(seed + 1) * 20)
        const isDone = outcome !== 'notCompleted'
        // At most as many days late as have passed since it was due. Due 3 days ago, it is 1 to 3
        // days late, so `days - daysLate` doesn't drop below 0 and the completion doesn't lie in
        // the future.
        const daysLate = outcome === 'completedLate' ? 1 + (seed % Math.min(9, days)) : 0
        const date = daysAgo(days)
        const asset = find('Asset', assetId)
        return {
          siteId: site + 1,
          siteName: find('Site', site + 1)?.name,
          assetId,
          primaryAssetIdentifier: asset?.primaryAssetIdentifier,
          pmName,
          interval: site === 0 ? '1 Month' : '3 Months',
          date,
          year: Number(date.slice(0, 4)),
          month: Number(date.slice(5, 7)),
          dateCompleted: isDone ? daysAgo(days - daysLate + (outcome === 'completedEarly' ? 2 : 0)) : null,
          readingCompleted: isDone ? Math.round((use * (24 - monthsAgo)) / 12) : null,
          outcome,
          inCompliance: daysLate === 0 && isDone,
          amountOutOfCompliance: daysLate ? `${daysLate} Days` : null,
        }
      }),
    ),
  )
  return rows.flat().map((row, index) => ({ pmCompletionId: index + 1, ...row }))
}

/** What the request asks for. */
const chosen = ({ fleet, query, clock }: Call): Row[] =>
  [fleet.records.list('PmCompletion', { filter: query.filter }, clock).data].flat()

const countOf = (rows: Row[], outcome: string) => rows.filter((row) => row.outcome === outcome).length

const statusByAsset = (call: Call) =>
  groupsOf(chosen(call), 'year', 'month', 'assetId').map((rows) => {
    const { year, month, assetId } = rows[0]
    // The names come from `outcomes` and not from the rows, so an outcome that did not occur still
    // gets its count of 0.
    const counts = Object.keys(outcomes).map((outcome) => [`${outcome}Count`, countOf(rows, outcome)])
    return { year, month, assetId, ...Object.fromEntries(counts) }
  })

const siteCompliance = (call: Call) =>
  groupsOf(chosen(call), 'year', 'month', 'siteId')
    .map((rows) => {
      const { year, month, siteId, siteName } = rows[0]
      const pmsInCompliance = rows.filter(({ inCompliance }) => inCompliance).length
      const pmsOutOfCompliance = rows.length - pmsInCompliance
      // A share between 0 and 1: 3 of 4 give 0.75. A group holds at least one row, so nothing is
      // divided by 0.
      const percentageCompliant = pmsInCompliance / rows.length
      return { year, month, siteId, siteName, percentageCompliant, pmsInCompliance, pmsOutOfCompliance }
    })
    .toSorted(byMonth)

/** An asset is in compliance once all of its work is. */
const assetCompliance = (call: Call) =>
  groupsOf(chosen(call), 'year', 'month').map((rows) => {
    // Grouped once more, so an asset with two pieces of work in a month counts once, and a single
    // missed one puts it out of compliance.
    const assets = groupsOf(rows, 'assetId')
    const assetsInCompliance = assets.filter((own) => own.every(({ inCompliance }) => inCompliance)).length
    const { year, month } = rows[0]
    return { year, month, assetsInCompliance, assetsOutOfCompliance: assets.length - assetsInCompliance }
  })

const menu = { for: managers, section: 'analytics', icon: 'analytics' } as const

/** How well the preventive maintenance of the last year was kept. All of it follows from one list. */
export const pmCompliance: Feature = {
  kinds: [kind('PmCompletion', 'analytics', 'pmCompletions', { figures: completions })],
  cards: [
    plainCard('pm-compliance', 'PM Compliance', 'PmCompliance', menu),
    plainCard('pm-compliance-analytics', 'PMs by Status', 'PmComplianceAnalytics', menu),
  ],
  actions: {
    'GET analytics/pmstatuscountbyasset': statusByAsset,
    'GET analytics/sitepmcompliance': siteCompliance,
    'GET analytics/sitepmcompliancedetail': (call) => list('PmCompletion', call),
    'GET analytics/pmassetcompliancebysite': assetCompliance,
  },
}
