/*
 * Gives each organizational unit its own set of the same four ledger accounts.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'

const accounts = ['5100 Parts Used', '5150 Shop Supplies', '5190 Inventory Shrinkage', '1400 Parts on Hand']

/** What the organizational unit books its costs on. */
export const glAccounts: Feature = {
  kinds: [
    kind('GlAccount', 'accounting', 'glAccounts', {
      shownBy: ['glAccountName'],
      references: referTo('OrganizationalUnit'),
    }),
  ],
  // The units have to exist by now, as accounts are added only for those found: two units give
  // eight accounts.
  fill: ({ all, add }) => {
    for (const { organizationalUnitId } of all('OrganizationalUnit')) {
      accounts.forEach((glAccountName) => add('GlAccount', { glAccountName, organizationalUnitId }))
    }
  },
}
