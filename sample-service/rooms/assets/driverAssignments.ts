/*
 * Records who drives which asset and for how long, and derives from that who drives it at present.
 * PresentDriver is worked out from the assignments and never filled itself; the drivers' list of
 * their own assets selects by it. Filling gives drivers current and past assignments, and needs
 * assets, persons and templates to be there before.
 */
import type { Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard } from '../../definitions/card.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, lookUp, now, referTo, type Sources, workshop } from '../../definitions/kind.ts'
import { templateId } from '../../templates.ts'

/** For a driver who comes with a new asset: which one that is goes without saying. */
const schemaForNewAsset = ({ fleet: { records } }: Call) => {
  const { fields, ...assignment } = records.kindNamed('DriverAssignment')
  const { personId, startTime, stopTime } = fields
  // Leaving out assetId removes the question for the asset, while the kind itself keeps the field
  // for its ordinary schema.
  const ofDriver = { ...assignment, schema: 'driver-assignment', fields: { personId, startTime, stopTime } }
  return schemaOf(ofDriver, records.kinds)
}

/** Whoever has handed an asset back is not its driver any more. */
const presentDrivers = ({ all }: Sources) => {
  // This is a text and hides the imported now, which sets the initial start time below. Times in
  // the same ISO format and in UTC sort as text in order of time.
  const now = new Date().toISOString()
  // No stop time means still driving, and so does one that lies ahead. An assignment that stops at
  // this very moment is over.
  return all('DriverAssignment')
    .filter(({ stopTime }) => !stopTime || String(stopTime) > now)
    .map(({ personsAssetsId, assetId, personId }) => ({ presentDriverId: personsAssetsId, assetId, personId }))
}

export const driverAssignments: Feature = {
  kinds: [
    kind('PresentDriver', 'personnel', 'presentDrivers', {
      figures: presentDrivers,
      references: referTo('Asset', 'Person'),
    }),
    kind('DriverAssignment', 'personnel', 'personsAssets', {
      key: 'personsAssetsId',
      entityId: 104,
      schema: 'persons-assets',
      shownBy: ['person.firstName', 'person.lastName'],
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: {
        assetId: lookUp('Asset', 'Asset', { required: true, column: true }),
        personId: lookUp('Driver', 'Person', { required: true, column: true }),
        startTime: instant('Start Time', { column: true, initially: now }),
        stopTime: instant('Stop Time', { column: true }),
      },
    }),
  ],
  cards: [
    detailsCard({
      for: workshop,
      shows: 'DriverAssignment',
      more: { specificationsView: 'DriverAssignmentSpecifications' },
    }),
  ],
  actions: { 'GET uimanagement/schema/driver-assignment': schemaForNewAsset },
  // Drivers share the ordinary vehicles of their site.
  fill: (records) => {
    const { all, add } = records
    // Only the plain Vehicle template matches, so emergency vehicles and machines get no drivers
    // here.
    const vehicles = all('Asset').filter((asset) => asset.templateId === templateId(records, 'Vehicle'))
    // Every driver is paired with every such vehicle of the same site. Asset 12 has been driven
    // since 42 days ago, with no end.
    for (const { personId, siteId } of all('Person').filter(({ isDriver }) => isDriver)) {
      for (const { assetId } of vehicles.filter((vehicle) => vehicle.siteId === siteId)) {
        add('DriverAssignment', { personId, assetId, startTime: daysAgo(30 + Number(assetId)), stopTime: null })
      }
    }
    // All of them have had the same vehicles before.
    for (const { personId, assetId } of all('DriverAssignment')) {
      // For asset 12 and person 5 this gives 217, so the earlier assignment ran from 277 to 217
      // days ago. That ends well before the current one began, as 200 plus the person's id exceeds
      // the 30 used above.
      const days = 200 + Number(assetId) + Number(personId)
      add('DriverAssignment', { personId, assetId, startTime: daysAgo(days + 60), stopTime: daysAgo(days) })
    }
  },
}
