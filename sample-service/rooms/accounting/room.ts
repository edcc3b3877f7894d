import { join } from '../../definitions/feature.ts'
import { costs } from './costs.ts'
import { currencies } from './currencies.ts'
import { glAccounts } from './glAccounts.ts'
import { glSpecs } from './glSpecs.ts'
import { recurringCosts } from './recurringCosts.ts'
import { workCosts } from './workCosts.ts'
import { workOrderHistory } from './workOrderHistory.ts'

export const accounting = join(currencies, glAccounts, glSpecs, costs, workCosts, workOrderHistory, recurringCosts)
