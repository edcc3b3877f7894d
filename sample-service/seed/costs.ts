import type { Row } from '../query.ts'

const assets = 40
const months = 50
const categories = ['Labor', 'Parts', 'Contractors', 'Fluids', 'Disposal']
const reasons = ['Breakdown', 'Driver Report', 'Preventive Maintenance', 'Accident', 'Recall']

const list = <Item>(length: number, make: (index: number) => Item) => Array.from({ length }, (_, index) => make(index))

/** Some years end in this month: each with its number, for the column and for counting. */
const period = () => {
  const today = new Date()
  return list(months, (index) => {
    const month = new Date(Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - months + 1 + index))
    return { year: month.getUTCFullYear(), month: month.getUTCMonth() + 1 }
  })
}

/** Looks like chance, but is the same each time: between 0 and 1. */
const chance = (number: number) => {
  const { sin, floor } = Math
  const large = sin(number) * 10_000
  return large - floor(large)
}

/** 50,000 rows: what each asset has cost in each month, by category and reason. */
const costs = () =>
  period().flatMap((month) =>
    list(assets, (asset) => asset + 1).flatMap((assetId) =>
      categories.flatMap((category, kind) =>
        reasons.map((reason, cause) => {
          const part = chance(assetId * 31 + month.year * 12 + month.month + kind * 977 + cause * 7_919)
          const hours = kind ? 0 : Math.round(part * 40) / 10
          return {
            assetId,
            ...month,
            category,
            reason,
            hours,
            cost: Math.round(part ** 3 * (5_000 + 45_000 * chance(assetId))) / 100,
          }
        }),
      ),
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
