/*
 * Defines organizational units and the sites that belong to them, with the cards on which managers
 * list and open them. At the start, fill adds the units and then the sites of fleetSites, which
 * name their unit by a fixed number. Later, fillLast adds one more unit and a site that takes its
 * unit's id from the record just added. Both give their sites the same region and the Active
 * disposition.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, lookUp, managers, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { contactBlock } from './contactInfo.ts'
import { region, regionId } from './locations.ts'

/**
 * The position gives the id that fleetSites relies on: Brightwater County is unit 1, Brightwater
 * Airport is unit 2, where Airport Garage belongs. Add new units at the end, or the sites move to
 * other units.
 */
const units = ['Brightwater County', 'Brightwater Airport']
/** In the order of their ids. Units are numbered in theirs, from 1. */
export const fleetSites = [
  { name: 'Harbor Street Yard', organizationalUnitId: 1 },
  { name: 'North Depot', organizationalUnitId: 1 },
  { name: 'Mill Road Workshop', organizationalUnitId: 1 },
  { name: 'Airport Garage', organizationalUnitId: 2 },
]

/** Forms fill it in, and say whether it shows. */
const told = (title: string) => text(title, { control: { readonly: true, detailVisible: false } })

/** A site where nobody works yet. */
const fillLast = (records: Records) => {
  // The id comes from the new record instead of a fixed number, so it holds however many units
  // were added before.
  const { organizationalUnitId } = records.add('OrganizationalUnit', { organizationalUnitName: 'Brightwater Harbor' })
  const place = { regionId: regionId(records, 'Minnesota'), dispositionId: dispositionId(records, 'Site', 'Active') }
  records.add('Site', { name: 'Ferry Landing', organizationalUnitId, ...place })
}

/**
 * The details cards form a chain: a unit lists its sites by organizationalUnitId, and a site lists
 * its assets by siteId. Renaming either field means changing the related entry as well.
 */
export const sites: Feature = {
  kinds: [
    kind('OrganizationalUnit', 'sites', 'organizationalUnits', {
      entityId: 7,
      isNeverTemplated: true,
      shownBy: ['organizationalUnitName'],
      may: { update: managers },
      fields: {
        organizationalUnitName: text('Name', { required: true, column: true }),
        fleetManagerId: lookUp('Fleet Manager', 'Person'),
        noAssignedUsers: told('Fleet Manager'),
      },
    }),
    kind('Site', 'sites', 'sites', {
      entityId: 3,
      shownBy: ['name'],
      may: { update: managers },
      references: referTo('OrganizationalUnit'),
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      fields: {
        name: text('Name', { required: true, column: true }),
        regionId: region('Region'),
        fleetManagerId: lookUp('Fleet Manager', 'Person'),
        noAssignedUsers: told('Fleet Manager'),
        customerCurrencyName: told('Currency'),
        dispositionId: disposition(),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'sites-list',
      title: 'Sites',
      for: managers,
      section: 'admin',
      icon: 'site',
      lists: 'Site',
      orderBy: 'name',
    }),
    detailsCard({
      for: managers,
      shows: 'Site',
      more: { specificationsView: 'SiteSpecifications' },
      blocks: [contactBlock, { name: 'SiteSettings', title: 'Site Settings' }],
      related: [{ lists: 'Asset', by: 'siteId', orderBy: 'primaryAssetIdentifier' }],
    }),
    detailsCard({
      for: managers,
      shows: 'OrganizationalUnit',
      more: { specificationsView: 'OrganizationalUnitSpecifications' },
      blocks: [contactBlock, { name: 'OrgUnitSettings', title: 'Settings' }],
      related: [{ lists: 'Site', by: 'organizationalUnitId', orderBy: 'name' }],
    }),
  ],
  fill: (records) => {
    // Units go in before sites and in the order of the list, since their ids have to come out as 1
    // and 2.
    for (const organizationalUnitName of units) records.add('OrganizationalUnit', { organizationalUnitName })
    // Looked up once, because all of fleetSites share the same region and disposition.
    const place = { regionId: regionId(records, 'Minnesota'), dispositionId: dispositionId(records, 'Site', 'Active') }
    for (const site of fleetSites) records.add('Site', { ...site, ...place })
  },
  fillLast,
}
