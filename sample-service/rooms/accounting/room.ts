import { join } from '../../definitions/feature.ts'
import { costs } from './costs.ts'
import { currencies } from './currencies.ts'
import { glAccounts } from './glAccounts.ts'
import { workCosts } from './workCosts.ts'

export const accounting = join(currencies, glAccounts, costs, workCosts)
