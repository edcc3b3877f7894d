/*
 * Puts the accounting features together with `join`, so that they can be used as one. A new
 * feature has to be imported here and named in the call; one that is left out of the list is no
 * part of `accounting`.
 */
import { join } from '../../definitions/feature.ts'
import { accountingMonths } from './accountingMonths.ts'
import { allocatedCosts } from './allocatedCosts.ts'
import { charts } from './charts.ts'
import { costs } from './costs.ts'
import { costSummary } from './costSummary.ts'
import { currencies } from './currencies.ts'
import { fees } from './fees.ts'
import { glAccounts } from './glAccounts.ts'
import { glSpecs } from './glSpecs.ts'
import { pmCompliance } from './pmCompliance.ts'
import { recurringCosts } from './recurringCosts.ts'
import { transactions } from './transactions.ts'
import { workCosts } from './workCosts.ts'
import { workOrderHistory } from './workOrderHistory.ts'

export const accounting = join(
  currencies,
  fees,
  glAccounts,
  glSpecs,
  costs,
  costSummary,
  charts,
  pmCompliance,
  workCosts,
  accountingMonths,
  transactions,
  workOrderHistory,
  recurringCosts,
  allocatedCosts,
)
