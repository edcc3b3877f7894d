import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, managers, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { region, regionId } from './locations.ts'

const names = ['Harbor Street Yard', 'North Depot', 'Mill Road Workshop', 'Airport Garage']

export const sites: Feature = {
  kinds: [
    kind('OrganizationalUnit', 'sites', 'organizationalUnits', { shownBy: ['organizationalUnitName'] }),
    kind('Site', 'sites', 'sites', {
      entityId: 3,
      shownBy: ['name'],
      references: referTo('OrganizationalUnit'),
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      fields: {
        name: text('Name', { required: true, column: true }),
        regionId: region('Region'),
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
      related: [{ lists: 'Asset', by: 'siteId', orderBy: 'primaryAssetIdentifier' }],
    }),
  ],
  fill: (records) => {
    const { organizationalUnitId } = records.add('OrganizationalUnit', { organizationalUnitName: 'Brightwater County' })
    const place = { organizationalUnitId, regionId: regionId(records, 'Minnesota') }
    for (const name of names) {
      records.add('Site', { name, ...place, dispositionId: dispositionId(records, 'Site', 'Active') })
    }
  },
}
