import { cardAddress } from '../../core/navigation'
import type { DashboardCard } from '../../core/stores/dashboards'

/** Every browser takes addresses of this length. */
const LONGEST = 64_000

/** The page that shows a float by itself; none when what it opens with doesn't fit an address. */
export function floatAddress({ name, parameters }: DashboardCard) {
  try {
    const address = `#${cardAddress(name, parameters)}`
    return address.length <= LONGEST ? address : undefined
  } catch {
    return undefined
  }
}
