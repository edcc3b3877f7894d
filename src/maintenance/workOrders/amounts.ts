import { constants } from '../../core/constants'
import { useSettings } from '../../core/stores/settings'
import { exact, sum } from '../../core/values'

export type Amount = number | null | undefined

/** What is missing costs nothing. */
export const totalOf = (...amounts: Amount[]) => sum(amounts.map((amount) => amount ?? 0))

/** Half a cent counts as a cent, though 1.005 is stored as a little less. */
export function rounded(amount: number, decimals: number) {
  const factor = 10 ** decimals
  return Math.round(exact(amount * factor)) / factor
}

/** How exactly the fleet prices its parts. */
export const priceDecimals = () =>
  Number(useSettings().setting(constants.Inventory.PART_PRICING_ALLOWED_DECIMAL_PRECISION)?.value || 2)
