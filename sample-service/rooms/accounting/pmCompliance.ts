import type { Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, managers, type Sources } from '../../definitions/kind.ts'
import { json } from '../../http.ts'
import type { Row } from '../../query.ts'
import { ownedAssets } from '../assets/models.ts'
import { chance } from './figures.ts'

/** The work of each month: how it went, in how many of a hundred cases. */
const outcomes = { completedEarly: 15, completedOnTime: 60, completedLate: 15, notCompleted: 10 }
type Outcome = keyof typeof outcomes

const outcomeOf = (share: number): Outcome => {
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
  return monthsAgo % 3 === site - 1 ? ['Safety Check'] : []
}

/** The preventive maintenance that was due in the last year, and what became of it. */
const completions = ({ find }: Sources) => {
  const rows = Array.from({ length: 12 }, (_, monthsAgo) =>
    ownedAssets.flatMap(({ assetId, site, use }) =>
      worksIn(site, monthsAgo).map((pmName, place) => {
        const seed = monthsAgo * 211 + assetId * 7 + place * 3
        const outcome = outcomeOf(chance(seed))
        const days = 3 + monthsAgo * 30 + Math.floor(chance(seed + 1) * 20)
        const isDone = outcome !== 'notCompleted'
        const daysLate = outcome === 'completedLate' ? 1 + (seed % 9) : 0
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
          dateCompleted: isDone ? date : null,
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

/** What the request asks for, in groups that share these fields. */
const groupsBy = (call: Call, ...fields: string[]) => {
  const { filter } = call.query
  const { data } = call.fleet.records.list('PmCompletion', { filter }, call.clock)
  const groups = new Map<string, Row[]>()
  for (const row of [data].flat() as Row[]) {
    const key = JSON.stringify(fields.map((field) => row[field]))
    groups.set(key, [...(groups.get(key) ?? []), row])
  }
  return [...groups.values()].map((rows) => ({
    shared: Object.fromEntries(fields.map((field) => [field, rows[0][field]])),
    rows,
  }))
}

const countOf = (rows: Row[], outcome: string) => rows.filter((row) => row.outcome === outcome).length

const statusByAsset = (call: Call) =>
  groupsBy(call, 'year', 'month', 'assetId').map(({ shared, rows }) => ({
    ...shared,
    ...Object.fromEntries(Object.keys(outcomes).map((outcome) => [`${outcome}Count`, countOf(rows, outcome)])),
  }))

const siteCompliance = (call: Call) => {
  const rows = groupsBy(call, 'year', 'month', 'siteId', 'siteName').map(({ shared, rows }) => {
    const pmsInCompliance = rows.filter(({ inCompliance }) => inCompliance).length
    const pmsOutOfCompliance = rows.length - pmsInCompliance
    return { ...shared, percentageCompliant: pmsInCompliance / rows.length, pmsInCompliance, pmsOutOfCompliance }
  })
  const monthNumber = ({ year, month }: Row) => Number(year) * 12 + Number(month)
  return rows.toSorted((one, other) => monthNumber(one) - monthNumber(other))
}

/** An asset is in compliance once all of its work is. */
const assetCompliance = (call: Call) => {
  const months = new Map<string, { year: unknown; month: unknown; in: number; out: number }>()
  for (const { shared, rows } of groupsBy(call, 'year', 'month', 'assetId')) {
    const { year, month } = shared
    const key = `${year}-${month}`
    const total = months.get(key) ?? { year, month, in: 0, out: 0 }
    total[rows.every(({ inCompliance }) => inCompliance) ? 'in' : 'out']++
    months.set(key, total)
  }
  return [...months.values()].map(({ year, month, ...total }) => ({
    year,
    month,
    assetsInCompliance: total.in,
    assetsOutOfCompliance: total.out,
  }))
}

const listDetail = (call: Call) => {
  const { data, total } = call.fleet.records.list('PmCompletion', call.query, call.clock)
  return json(data, 200, { 'vantrel-total-count': String(total) })
}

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
    'GET analytics/sitepmcompliancedetail': listDetail,
    'GET analytics/pmassetcompliancebysite': assetCompliance,
  },
}
