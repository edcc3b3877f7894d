import type { Row } from '../../query.ts'
import { ownedAssets } from '../assets/models.ts'

export const hourlyRate = 85
/** What part of the costs each one makes up, and for which reasons. */
const categories = { Labor: 0.34, Parts: 0.3, Contractors: 0.18, Fluids: 0.12, Disposal: 0.06 }
const reasons = ['Breakdown', 'Driver Report', 'Preventive Maintenance', 'Accident', 'Recall']
/** Each asset has 25 rows a month: 50,000 in all. */
const assetMonths = 2_000

/** Looks like chance, but is the same each time: between 0 and 1. */
const chance = (number: number) => {
  const large = Math.sin(number) * 10_000
  return large - Math.floor(large)
}

/** The latest months of the assets, newest first, as far back as the fleet had them. */
const months = () => {
  const today = new Date()
  const found = []
  for (let ago = 0; found.length < assetMonths; ago++) {
    const date = new Date(Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - ago))
    const month = { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1 }
    found.push(
      ...ownedAssets.filter(({ age }) => ago < age * 12).map(({ assetId, upkeep }) => ({ assetId, upkeep, ...month })),
    )
  }
  return found.slice(0, assetMonths)
}

/** What each asset has cost in each month, by category and reason. */
const costs = () =>
  months()
    .toReversed()
    .flatMap(({ upkeep, ...month }) =>
      Object.entries(categories).flatMap(([category, share], kind) =>
        reasons.map((reason, cause) => {
          const part = chance((month.year * 12 + month.month) * 2_000 + month.assetId * 25 + kind * 5 + cause)
          // Most are small, and a few are large.
          const cost = ((upkeep * share) / 12 / reasons.length) * (part + 10 * part ** 19)
          const hours = category === 'Labor' ? Math.ceil((cost / hourlyRate) * 10) / 10 : 0
          return { ...month, category, reason, hours, cost: hours ? hours * hourlyRate : Math.round(cost * 100) / 100 }
        }),
      ),
    )

const numbered = (key: string, rows: Row[]) => rows.map((row, index) => ({ [key]: index + 1, ...row }))

const once = (make: () => Row[]) => {
  let rows: Row[] | undefined
  return () => (rows ??= make())
}

export const assetCosts = once(() => numbered('assetCostId', costs()))

/** The totals of each month: one row for each asset, and one without an asset for the whole fleet. */
export const monthlyCosts = once(() => {
  const totals = new Map<string, { assetId: unknown; year: unknown; month: unknown; cost: number }>()
  for (const { assetId, year, month, cost } of assetCosts()) {
    for (const owner of [assetId, null]) {
      const key = `${year}-${month}-${owner}`
      const total = totals.get(key) ?? { assetId: owner, year, month, cost: 0 }
      totals.set(key, { ...total, cost: Math.round((total.cost + Number(cost)) * 100) / 100 })
    }
  }
  return numbered('monthlyCostId', [...totals.values()])
})
