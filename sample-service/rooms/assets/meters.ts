import type { Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  everyone,
  instant,
  is,
  kind,
  lookUp,
  now,
  number,
  referTo,
  text,
  workshop,
  yesNo,
} from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { ownedAssets } from './models.ts'

/** Lists of assets show the newest reading of each meter as columns of their own. */
const showReading = ({ find }: Records, { meterAssociationId, reading, readingTime }: Row) => {
  const { assetId, meterId } = find('MeterAssociation', meterAssociationId) ?? {}
  const meter = find('Meter', meterId)?.meterName
  const asset = find('Asset', assetId)
  if (!asset || String(asset[`${meter}_Last_Updated`] ?? '') > String(readingTime)) return
  Object.assign(asset, { [`${meter}_Reading`]: reading, [`${meter}_Last_Updated`]: readingTime })
}

export const withReadingShown = (reading: Row, call: Call) => {
  showReading(call.fleet.records, reading)
  return answer('MeterReading', reading, call)
}

const ofSameAsset = { field: 'assetId', operator: 'eq', sourceValue: 'assetId' }

/** One reading a week for a year. */
const addReadings = (records: Records, meterAssociationId: unknown, total: number, aYear: number, day: number) => {
  const people = records.all('Person').filter(({ isDriver, isTechnician }) => isDriver || isTechnician)
  for (let week = 51; week >= 0; week--) {
    const reading = Math.round(total - (week * aYear) / 52)
    const readingTime = daysAgo(week * 7 + day)
    const { personId } = people[(week + day) % people.length]
    const fields = { meterAssociationId, reading, lifeTotal: reading, readingTime, personId }
    showReading(records, records.add('MeterReading', { ...fields, suspect: (total + week) % 97 === 0 }))
  }
}

const fill = (records: Records) => {
  const { add } = records
  const meters = new Map(['Odometer', 'Hours'].map((meterName) => [meterName, add('Meter', { meterName }).meterId]))
  for (const { assetId, number, age, meter, use } of ownedAssets) {
    const { meterAssociationId } = add('MeterAssociation', { assetId, meterId: meters.get(meter) })
    addReadings(records, meterAssociationId, age * use, use, 1 + (number % 6))
  }
}

export const meters: Feature = {
  kinds: [
    kind('Meter', 'assets', 'meters', { shownBy: ['meterName'] }),
    kind('MeterAssociation', 'assets', 'meterAssociations', {
      shownBy: ['asset.primaryAssetIdentifier', 'meter.meterName'],
      references: referTo('Asset', 'Meter'),
    }),
    kind('MeterReading', 'assets', 'meterReadings', {
      entityId: 184,
      shownBy: ['meterAssociation.asset.primaryAssetIdentifier', 'reading'],
      may: { create: everyone, update: ['technician', 'manager'], delete: ['manager'] },
      references: referTo('WorkOrder'),
      columns: {
        'meterAssociation.asset.primaryAssetIdentifier': text('Asset'),
        'meterAssociation.meter.meterName': text('Meter'),
      },
      queries: { Suspect: [is('suspect', true)] },
      fields: {
        meterAssociationId: lookUp('Meter', 'MeterAssociation', { required: true }),
        reading: number('Reading', { required: true, column: true, rules: { NumericMinimum: 0 } }),
        readingTime: instant('Read At', { required: true, column: true, initially: now }),
        personId: lookUp('Read By', 'Person', { column: true, initially: ({ personId }) => personId }),
        suspect: yesNo('Suspect'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'meter-readings-list',
      title: 'Meter Readings',
      for: workshop,
      icon: 'meter_readings',
      lists: 'MeterReading',
      rows: [
        ['meterAssociation.asset.primaryAssetIdentifier', 'meterAssociation.meter.meterName'],
        ['reading', 'readingTime'],
      ],
      orderBy: 'readingTime',
      dir: 'desc',
    }),
    detailsCard({
      for: everyone,
      shows: 'MeterReading',
      // Whoever comes from an asset reads one of its own meters.
      more: {
        relatedItem: { meterAssociationId: { resource: { operation: { filter: { filters: [ofSameAsset] } } } } },
      },
    }),
  ],
  actions: {
    'GET assets/assets/:id/meterreadings': (call) => {
      const { records } = call.fleet
      const { assetId } = existing('Asset', call.place.id, call)
      const isOfAsset = ({ meterAssociationId }: Row) =>
        records.find('MeterAssociation', meterAssociationId)?.assetId === assetId
      return list('MeterReading', call, records.all('MeterReading').filter(isOfAsset))
    },
    'POST assets/meterreadings/create': (call) => withReadingShown(create('MeterReading', call.body, call), call),
    'PUT assets/meterreadings/:id/update': (call) =>
      withReadingShown(update('MeterReading', call.place.id, call.body, call), call),
  },
  fill,
}
