/*
 * Keeps warranties, the metrics they promise, which asset has which warranty, and the meter
 * reading at which such a warranty began. `fill` turns the terms into warranties first and then
 * hands them to the owned assets, so assets, meter associations and the other measures must exist
 * before it runs. The three actions read, create and update initial metrics, and their answers
 * carry the meter along.
 */
import { asRecord, type Call } from '../../call.ts'
import { detailsCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, lookUp, number, referTo, workshop } from '../../definitions/kind.ts'
import type { Related } from '../../definitions/related.ts'
import { answer, complete, create, existing, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { measureId } from '../reference/measures.ts'
import { ownedAssets } from './models.ts'

/** What makers promise: how many of which measure. */
const terms: [name: string, metric: number, measure: string][] = [
  ['Two Years on Parts', 2, 'Years'],
  ['Five Years on Rust', 5, 'Years'],
  ['Drive Train, 100,000 Miles', 100_000, 'Miles'],
]

/**
 * The kind, the card, the related list, `fill` and the actions all name this kind, so they share
 * one constant.
 */
const METRIC = 'AssetWarrantyInitialMetric'

/** For the screen of an asset. */
export const warrantiesOfAsset: Related = {
  lists: 'AssetWarranty',
  title: 'Warranties',
  by: 'assetId',
  rows: [['warranty.name'], ['From: activationDate', 'Until: expirationDate']],
  orderBy: 'activationDate',
  dir: 'desc',
}

/**
 * Needs a plain date, as the time is appended to it: '2021-03-15' and 2 give
 * '2023-03-15T14:00:00.000Z'. At 14:00 UTC it is the same calendar day all over America. A day
 * that cannot be parsed makes `toISOString` throw, and February 29 moves to March 1 in a year
 * without it.
 */
const yearsAfter = (day: unknown, years: number) => {
  const date = new Date(`${day}T14:00:00.000Z`)
  date.setUTCFullYear(date.getUTCFullYear() + years)
  return date.toISOString()
}

/** Each asset came with the first one, and whatever drives on roads also with the one in miles. */
const fill = (records: Records) => {
  const { add, all, find } = records
  // No meter counts years, so only warranties have them.
  const { measureTypeId } = find('Measure', measureId(records, 'Hours')) ?? {}
  // Has to come before the terms, since two of them ask for the id of 'Years'. The measure type is
  // that of 'Hours', as both measure time.
  add('Measure', { measureName: 'Years', measureTypeId })
  // The ids come back in the order of `terms`, and are picked by position: the first and the
  // third. The one on rust is created as well, but no asset gets it here. Reordering `terms` would
  // hand out other warranties.
  const [parts, , driveTrain] = terms.map(([name, metric, measure]) => {
    const { warrantyId } = add('Warranty', { name })
    add('WarrantyMetric', { warrantyId, metric, measureId: measureId(records, measure) })
    return warrantyId
  })

  for (const { assetId, meter } of ownedAssets) {
    const bought = find('Asset', assetId)?.purchaseDate
    // Zero years only turn the day into an instant, so that start and end have the same time of
    // day.
    const activationDate = yearsAfter(bought, 0)
    // The 2 repeats the two years of the first term; it is not read from there, so both have to
    // change together.
    add('AssetWarranty', { assetId, warrantyId: parts, activationDate, expirationDate: yearsAfter(bought, 2) })
    if (meter !== 'Odometer') continue
    // No date can be given for the end of this one, as it depends on the miles driven.
    const inMiles = add('AssetWarranty', { assetId, warrantyId: driveTrain, activationDate, expirationDate: null })
    // Ties the warranty to the asset's first meter association and says that the meter stood at 12
    // when the warranty began.
    add(METRIC, {
      assetWarrantyId: inMiles.assetWarrantyId,
      meterAssociationId: all('MeterAssociation').find((one) => one.assetId === assetId)?.meterAssociationId,
      metric: 12,
      readingTime: activationDate,
    })
  }
}

/** A metric comes with the meter that it belongs to. */
const withMeter = (call: Call): Call => ({ ...call, query: { ...call.query, expands: ['MeterAssociation.Meter'] } })
/**
 * Only the answer is built with the meter expanded, in place of any `expands` in the request.
 * Creating and updating still get the call as it came.
 */
const answerMetric = (metric: Row, call: Call) => answer(METRIC, metric, withMeter(call))

export const warranties: Feature = {
  kinds: [
    kind('Warranty', 'warranties', 'warranties', { shownBy: ['name'] }),
    kind('WarrantyMetric', 'warranties', 'warrantyMetrics', { references: referTo('Warranty', 'Measure') }),
    kind('AssetWarranty', 'warranties', 'assetWarranties', {
      entityId: 370,
      shownBy: ['warranty.name'],
      references: referTo('Asset'),
      may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
      fields: {
        warrantyId: lookUp('Warranty', 'Warranty', { required: true, column: true }),
        activationDate: instant('Activation Date', { required: true, column: true }),
        expirationDate: instant('Expiration Date', { column: true }),
      },
    }),
    kind(METRIC, 'warranties', 'assetWarrantyInitialMetrics', {
      entityId: 371,
      title: 'Initial Metric',
      shownBy: ['metric'],
      references: referTo('AssetWarranty'),
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        meterAssociationId: lookUp('Meter', 'MeterAssociation', { required: true, column: true }),
        metric: number('Metric', { required: true, column: true }),
        readingTime: instant('Reading Date', { required: true, column: true }),
      },
    }),
  ],
  cards: [
    detailsCard({
      for: workshop,
      shows: 'AssetWarranty',
      expands: ['Asset'],
      related: [
        {
          lists: METRIC,
          title: 'Initial Metrics',
          by: 'assetWarrantyId',
          rows: [['meterAssociation.meter.meterName'], ['Reading: metric', 'readingTime']],
          orderBy: 'readingTime',
        },
      ],
      more: { specificationsView: 'AssetWarrantyDetails' },
    }),
    plainCard('asset-warranty-initial-metric-details', 'Initial Metric', METRIC, { for: workshop }),
  ],
  actions: {
    'GET warranties/assetwarrantyinitialmetrics/:id/getex': (call) =>
      complete(METRIC, existing(METRIC, call.place.id, call), withMeter(call)),
    'POST warranties/assetwarrantyinitialmetrics/createex': (call) =>
      answerMetric(create(METRIC, asRecord(call.body), call), call),
    'PUT warranties/assetwarrantyinitialmetrics/:id/updateex': (call) =>
      answerMetric(update(METRIC, call.place.id, asRecord(call.body), call), call),
  },
  fill,
}
