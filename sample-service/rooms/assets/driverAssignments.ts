import { daysAgo } from '../../daysAgo.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, lookUp, managers, now, referTo } from '../../definitions/kind.ts'
import { templateId } from '../../templates.ts'

export const driverAssignments: Feature = {
  kinds: [
    kind('DriverAssignment', 'personnel', 'personsAssets', {
      key: 'personsAssetsId',
      entityId: 104,
      schema: 'persons-assets',
      shownBy: ['person.firstName', 'person.lastName'],
      references: referTo('Asset'),
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: {
        personId: lookUp('Driver', 'Person', { required: true, column: true }),
        startTime: instant('From', { column: true, initially: now }),
        stopTime: instant('Until', { column: true }),
      },
    }),
  ],
  cards: [detailsCard({ for: managers, shows: 'DriverAssignment' })],
  // Drivers share the ordinary vehicles of their site.
  fill: (records) => {
    const { all, add } = records
    const vehicles = all('Asset').filter((asset) => asset.templateId === templateId(records, 'Vehicle'))
    for (const { personId, siteId } of all('Person').filter(({ isDriver }) => isDriver)) {
      for (const { assetId } of vehicles.filter((vehicle) => vehicle.siteId === siteId)) {
        add('DriverAssignment', { personId, assetId, startTime: daysAgo(30 + Number(assetId)), stopTime: null })
      }
    }
  },
}
