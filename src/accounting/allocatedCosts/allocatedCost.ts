import type { DataRecord } from '../../core/types'
import { type Amount, priceDecimals, rounded, totalOf } from '../../maintenance/workOrders/amounts'

/**
 * Something must be spread, and fuel never without parts. Labor and fuel lock each other, but only what is empty: a
 * record that came with both can be put right.
 */
export function costRules({ partsCost, laborCost, fuelQuantity }: DataRecord) {
  const [hasParts, hasLabor, hasFuel] = [partsCost, laborCost, fuelQuantity].map(Boolean)
  const isLocked = hasLabor && !hasFuel
  return {
    partsCost: { required: hasFuel || (!hasParts && !hasLabor) },
    laborCost: { required: !hasParts && !hasLabor && !hasFuel, readonly: hasFuel && !hasLabor },
    fuelQuantity: { readonly: isLocked },
    fuelMeasureId: { required: hasFuel, readonly: isLocked },
  }
}

export const isShared = ({ costAllocationMethod }: DataRecord) =>
  costAllocationMethod?.costAllocationMethodName === 'Incremental'

/** What each of so many assets bears, and all of them together. */
export function sharesOf(cost: DataRecord, assets: number) {
  const share = (amount: Amount) => (assets ? (amount ?? 0) / (isShared(cost) ? assets : 1) : 0)
  const decimals = priceDecimals()
  const parts = rounded(share(cost.partsCost), decimals)
  const labor = rounded(share(cost.laborCost), decimals)
  const each = totalOf(parts, labor)
  return { parts, labor, each, total: rounded(each * assets, decimals), fuel: share(cost.fuelQuantity) }
}
