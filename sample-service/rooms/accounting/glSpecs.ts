/*
 * Sets up the names and values by which costs are sorted, and the kinds that record which value an
 * asset, a person, a stock or a store has chosen. Each unit gets its own copy of the names, a
 * value belongs to one name, and a choice points to a value. So the unit of a value is found by
 * way of its name.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, referTo, type Role } from '../../definitions/kind.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/** How the county sorts its costs: names, each with the values that can be chosen. */
const specs: Record<string, string[][]> = {
  Fund: [
    ['100', 'General Fund'],
    ['220', 'Road and Bridge'],
    ['510', 'Fleet Services'],
  ],
  'Cost Center': [
    ['4100', 'Public Works'],
    ['4200', 'Parks'],
    ['4300', 'Fire and Rescue'],
  ],
  'Grant Project': [
    ['G-7', 'Clean Diesel'],
    ['G-9', 'Rural Roads'],
  ],
}

/**
 * Units, sites and assets have to be there before this runs, as it goes through what it finds.
 */
const fill = (records: Records) => {
  const { all, add, find } = records
  for (const { organizationalUnitId } of all('OrganizationalUnit')) {
    for (const [glSpecName, values] of Object.entries(specs)) {
      // The id is needed at once, as the values below refer to it.
      const { glSpecId } = add('GlSpec', { glSpecName, organizationalUnitId })
      for (const [glSpecValue, glSpecValueName] of values) {
        add('GlSpecAllowedValue', { glSpecId, glSpecValue, glSpecValueName })
      }
    }
  }
  const unitOf = ({ glSpecId }: Row) => find('GlSpec', glSpecId)?.organizationalUnitId
  // There is one such value for each unit, all with the same number but different ids.
  const fleetFunds = all('GlSpecAllowedValue').filter(({ glSpecValue }) => glSpecValue === '510')
  for (const { assetId, siteId } of all('Asset')) {
    const unit = find('Site', siteId)?.organizationalUnitId
    // The fund has to be that of the asset's own unit. With two units there are two values of 510,
    // and an asset in the second gets the id of the second.
    const fund = fleetFunds.find((value) => unitOf(value) === unit)
    // An asset whose unit has no such fund still gets a row, with no value chosen.
    add('AssetGlSpecValue', { assetId, glSpecAllowedValueId: fund?.glSpecAllowedValueId })
  }
}

/** What a record of that kind has chosen, one row for each. */
const valuesOf = (owner: string, roles: Role[]) =>
  kind(`${owner}GlSpecValue`, 'accounting', `${owner}GlSpecValues`, {
    title: 'GL Value',
    references: referTo(owner, 'GlSpecAllowedValue'),
    may: { create: roles, update: roles, delete: roles },
  })

/** Where the costs of assets, people and stock go in the books. */
export const glSpecs: Feature = {
  kinds: [
    kind('GlSpec', 'accounting', 'glSpecs', { references: referTo('OrganizationalUnit') }),
    kind('GlSpecAllowedValue', 'accounting', 'glSpecAllowedValues', { references: referTo('GlSpec') }),
    valuesOf('Asset', ['technician', 'manager']),
    valuesOf('Person', ['manager']),
    valuesOf('PartInventory', ['clerk', 'manager']),
    // Screens look up where these are kept.
    {
      ...valuesOf('VendorStoreSite', ['manager']),
      schema: 'vendor-store-site-gl-spec',
      fields: { glSpecAllowedValueId: lookUp('GL Value', 'GlSpecAllowedValue') },
    },
  ],
  fill,
}

export const glBlock = { name: 'GlSpecValuesForEntity', title: 'GL Specifications' }
