import { join } from '../../definitions/feature.ts'
import { costs } from './costs.ts'
import { currencies } from './currencies.ts'
import { recurringCosts } from './recurringCosts.ts'
import { workCosts } from './workCosts.ts'
import { workOrderHistory } from './workOrderHistory.ts'

export const accounting = join(currencies, costs, workCosts, workOrderHistory, recurringCosts)
