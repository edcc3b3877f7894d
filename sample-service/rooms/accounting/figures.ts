import { inCents } from '../../inCents.ts'
import type { Row } from '../../query.ts'
import { ownedAssets } from '../assets/models.ts'
import { systemNames } from '../maintenance/codes.ts'
import { workReasons } from '../maintenance/choices.ts'
import { fleetSites } from '../people/sites.ts'

export const hourlyRate = 85
/** What part of the costs each one makes up. Each asset has a row a month for every work reason in every category. */
const categories = { Labor: 0.34, Parts: 0.3, Contractors: 0.18, Fluids: 0.12, Disposal: 0.06 }
/** What others than the own workshop charge includes these. */
const taxes: Record<string, number> = { Parts: 0.07, Contractors: 0.07, Fluids: 0.07, Disposal: 0.15 }
/** Each asset has 25 rows a month: 50,000 in all. */
const assetMonths = 2_000

/** Looks like chance, but is the same each time: between 0 and 1. */
export const chance = (number: number) => {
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
    // Nothing has been spent after today.
    const days = ago ? 28 : today.getUTCDate()
    const running = ownedAssets.filter(({ age }) => ago < age * 12)
    found.push(...running.map(({ assetId, upkeep, site }) => ({ assetId, upkeep, site, days, ...month })))
  }
  return found.slice(0, assetMonths)
}

/** What each asset has cost in each month, by category and work reason. */
const costs = () =>
  months()
    .toReversed()
    .flatMap(({ upkeep, site, days, ...month }) =>
      Object.entries(categories).flatMap(([category, share], kind) =>
        workReasons.map((_, cause) => {
          const part = chance((month.year * 12 + month.month) * 2_000 + month.assetId * 25 + kind * 5 + cause)
          // Most amounts are small, and a few are large.
          const amount = ((upkeep * share) / 12 / workReasons.length) * (part + 10 * part ** 19)
          const hours = category === 'Labor' ? Math.ceil((amount / hourlyRate) * 10) / 10 : 0
          const cost = hours ? hours * hourlyRate : inCents(amount)
          const taxesAndFees = inCents(cost * (taxes[category] ?? 0))
          const day = 1 + Math.floor(part * days)
          return {
            ...month,
            organizationalUnitId: fleetSites[site].organizationalUnitId,
            transactionDate: [month.year, month.month, day].map((one) => String(one).padStart(2, '0')).join('-'),
            category,
            workReasonId: cause + 1,
            systemCodeId: 1 + (Math.floor(part * 997) % systemNames.length),
            hours,
            costBeforeTaxes: inCents(cost - taxesAndFees),
            taxesAndFees,
            cost,
          }
        }),
      ),
    )

/** For what takes long to make, and never changes. */
export const once = (make: () => Row[]) => {
  let rows: Row[] | undefined
  return () => (rows ??= make())
}

/** What was spent on assets before the service began. */
export const formerCosts = once(() => costs().map((row, index) => ({ assetCostId: index + 1, ...row })))
