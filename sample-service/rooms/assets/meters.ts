/*
 * Keeps meters, the devices behind them and their readings, and works out what a meter has counted
 * over its life. A reading belongs to a device, and its lifeTotal is the offset of that device
 * plus the reading, with the earlier entries added for an incremental meter. Creating, correcting
 * or removing a reading also refreshes the copy of the newest reading on the asset. Readings that
 * are suspect and not approved are left out of that copy and of later sums. The seed follows the
 * same order as the actions: association, device, then readings.
 */
import { asRecord, type Call } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  everyone,
  instant,
  is,
  kind,
  lookUp,
  managers,
  now,
  number,
  referTo,
  type Sources,
  text,
  yesNo,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, remove, update } from '../../editing.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { measureId } from '../reference/measures.ts'
import { ownedAssets } from './models.ts'

/** What the meter shows now, and since when. With a condition, the newest of the readings that are meant. */
export const newestReading = (
  { all }: Sources,
  meterAssociationId: unknown,
  isMeant: (reading: Row) => boolean = () => true,
) =>
  all('MeterReading')
    .filter((one) => one.meterAssociationId === meterAssociationId && (!one.suspect || one.suspectApproved))
    .filter(isMeant)
    .reduce<Row | undefined>(
      (newest, one) => (newest && String(newest.readingTime) > String(one.readingTime) ? newest : one),
      undefined,
    )

/** Lists of assets show the newest reading of each meter that counts, as columns of their own. */
const showNewest = (records: Records, meterAssociationId: unknown) => {
  // The empty objects here and below let a missing association, asset or reading pass without an
  // error.
  const { assetId, meterId } = records.find('MeterAssociation', meterAssociationId) ?? {}
  const meter = records.find('Meter', meterId)?.meterName
  // Without a reading that counts, both columns are set to null, which clears what a removed
  // reading had left there.
  const { reading = null, readingTime = null } = newestReading(records, meterAssociationId) ?? {}
  Object.assign(records.find('Asset', assetId) ?? {}, {
    [`${meter}_Reading`]: reading,
    [`${meter}_Last_Updated`]: readingTime,
  })
}

/**
 * Call this once the reading has its final values, since the asset copies them and a suspect flag
 * set later would come too late to keep the reading out.
 */
export const withReadingShown = (reading: Row, call: Call) => {
  showNewest(call.fleet.records, reading.meterAssociationId)
  return answer('MeterReading', reading, call)
}

/** The device that counts at present: the newest one behind the meter. */
const deviceOf = ({ all }: Records, meterAssociationId: unknown) =>
  all('PhysicalMeter').findLast((device) => device.meterAssociationId === meterAssociationId)

/**
 * INCREMENTAL is declared further down, which works because this runs only after the whole module
 * has loaded. An unknown meter counts as cumulative.
 */
export const isIncremental = ({ find }: Records, meterAssociationId: unknown) =>
  find('Meter', find('MeterAssociation', meterAssociationId)?.meterId)?.meterMethodId === INCREMENTAL

/** How much more the meter has counted over its life than it shows. */
export const meterOffset = (records: Records, meterAssociationId: unknown) =>
  isIncremental(records, meterAssociationId) ? 0 : Number(deviceOf(records, meterAssociationId)?.offset ?? 0)

/** The same for what it once showed: by the device with which that comes nearest to what it had counted by then. */
export const offsetAt = (records: Records, meterAssociationId: unknown, lifeTotal: unknown, shown: unknown) => {
  // Readings of an incremental meter are amounts, not positions, so there is nothing to shift.
  if (isIncremental(records, meterAssociationId)) return 0
  const devices = records.all('PhysicalMeter').filter((device) => device.meterAssociationId === meterAssociationId)
  // With devices at offsets 0 and 145, a shown 20 and a life total of 165 are 145 apart for the
  // first and 0 for the second, so 145 is chosen. A shown 130 with a total of 130 picks 0.
  const distance = (offset: number) => Math.abs(Number(shown) + offset - Number(lifeTotal))
  const offsets = devices.map(({ offset }) => Number(offset))
  // The sort is stable, so of two equally near devices the one stored first wins. Without devices
  // the result is 0.
  return offsets.toSorted((one, other) => distance(one) - distance(other))[0] ?? 0
}

/** What the device that counts at present has shown, without what is doubted. */
export const presentReadings = (records: Records, meterAssociationId: unknown) => {
  // Without a device the list is empty. The check on device also keeps readings that have no
  // physicalMeterId from matching an undefined one.
  const device = deviceOf(records, meterAssociationId)
  return records
    .all('MeterReading')
    .filter(({ physicalMeterId }) => device && physicalMeterId === device.physicalMeterId)
    .filter(({ suspect, suspectApproved }) => !suspect || suspectApproved)
}

/** A reading by the device that counts at present. One that went backwards is suspect. */
export const createReading = (sent: unknown, call: Call) => {
  const { records } = call.fleet
  const reading = create('MeterReading', sent, call)
  const { meterAssociationId } = reading
  // A device must be there already, because its missing offset would turn lifeTotal into NaN.
  const device = deviceOf(records, meterAssociationId)
  // This is taken before the new reading gets its physicalMeterId below, so that the reading isn't
  // compared with itself or added twice.
  const before = presentReadings(records, meterAssociationId)
  const addsUp = isIncremental(records, meterAssociationId)
  // An equal reading is fine, since the vehicle may have stood still. After 130, a 120 is suspect.
  // Incremental entries may be smaller than earlier ones, so they are not compared.
  const isSuspect = !addsUp && before.some((one) => Number(one.reading) > Number(reading.reading))
  // For an incremental meter the earlier entries of this device are added up, while those of older
  // devices are already in its offset. With offset 380 and an earlier 5, an entry of 20 gives 405.
  // A cumulative meter with offset 145 that shows 20 gives 165.
  const counted = addsUp ? before.reduce((sum, one) => sum + Number(one.reading), 0) : 0
  return withReadingShown(
    Object.assign(reading, {
      physicalMeterId: device?.physicalMeterId,
      suspect: reading.suspect || isSuspect,
      lifeTotal: Number(device?.offset) + counted + Number(reading.reading),
    }),
    call,
  )
}

/** What the meter has counted over its life changes by as much, and for an incremental one with all that came after. */
const correctReading = (call: Call) => {
  const { records } = call.fleet
  const stored = existing('MeterReading', call.place.id, call)
  const { rights, personId } = call.account
  // Drivers can't correct readings, but say for which usage they have taken one.
  if (!rights.has('MeterReadingObjects-Update') && stored.personId === personId) {
    // Only fluidUsageId is taken from the body, so a changed reading or time sent along with it
    // has no effect.
    return answer('MeterReading', Object.assign(stored, { fluidUsageId: asRecord(call.body).fluidUsageId }), call)
  }
  // The old value is kept as a number before update runs, because stored may be the very row that
  // update changes.
  const before = Number(stored.reading)
  const reading = update('MeterReading', call.place.id, call.body, call)
  // Later readings of the same device are picked by time, not by id, so one entered afterwards for
  // an earlier day stays as it is. Comparing as text works as long as the times share one ISO
  // format.
  const counted = records
    .all('MeterReading')
    .filter(({ physicalMeterId }) => physicalMeterId === reading.physicalMeterId)
    .filter(({ readingTime }) => String(readingTime) > String(reading.readingTime))
  const changed = isIncremental(records, reading.meterAssociationId) ? [reading, ...counted] : [reading]
  // Correcting 110 to 100 takes 10 off each total: for an incremental meter 110 and 240 become 100
  // and 230. A cumulative meter changes only the corrected one, as its later readings don't build
  // on it.
  for (const one of changed) one.lifeTotal = Number(one.lifeTotal) + Number(reading.reading) - before
  return withReadingShown(reading, call)
}

const removeReading = (call: Call) => {
  // The association is read first, since it is needed after the reading has gone.
  const { meterAssociationId } = existing('MeterReading', call.place.id, call)
  const removed = remove('MeterReading', call.place.id, call)
  // This has to follow the removal, or the removed reading could be shown again as the newest.
  showNewest(call.fleet.records, meterAssociationId)
  return removed
}

/** A meter counts in one measure, whichever system that belongs to. */
const withMeasure = (meter: Row, call: Call) => {
  // If both measures are given, the imperial one wins. The metric one is used only when the
  // imperial is null or undefined.
  const { imperialMeasureTypeId, metricMeasureTypeId } = meter
  return answer(
    'Meter',
    Object.assign(meter, { meterTypeMeasureId: imperialMeasureTypeId ?? metricMeasureTypeId }),
    call,
  )
}

/** Drivers read the meter in the yard, with a phone that knows where it is. */
const yard = { latitude: 46.7683, longitude: -92.1198 }

/** One reading a week for a year. */
const addReadings = (records: Records, meterAssociationId: unknown, total: number, aYear: number, day: number) => {
  // The device must have been added before, as fit does, or the readings would belong to none.
  const { physicalMeterId } = deviceOf(records, meterAssociationId) ?? {}
  const people = records.all('Person').filter(({ isDriver, isTechnician }) => isDriver || isTechnician)
  // Counting down from 51 to 0 stores the oldest of the 52 readings first, in order of time.
  for (let week = 51; week >= 0; week--) {
    // With a total of 52,000 and 10,400 a year, the oldest reading is 41,800, each week adds 200,
    // and the last one is the total itself.
    const reading = Math.round(total - (week * aYear) / 52)
    const readingTime = daysAgo(week * 7 + day)
    // The remainder goes round the list of people, so it must not be empty.
    const { personId, isDriver } = people[(week + day) % people.length]
    const place = isDriver ? yard : { latitude: null, longitude: null }
    const fields = { meterAssociationId, physicalMeterId, reading, lifeTotal: reading, readingTime, personId, ...place }
    // At most one reading in a series is suspect, because the 52 weeks are fewer than 97.
    // lifeTotal equals the reading here because the seeded devices have offset 0.
    records.add('MeterReading', { ...fields, suspect: (total + week) % 97 === 0 })
  }
  // Once at the end is enough, since only the newest reading is copied to the asset.
  showNewest(records, meterAssociationId)
}

/** Screens know this method by its id: each entry counts by itself, not from the beginning. */
const INCREMENTAL = 2
/**
 * The order matters: Incremental has to be added second to get the id 2 that isIncremental
 * compares with.
 */
const methods = ['Cumulative', 'Incremental']

/** What each one counts, and how. */
const counters = {
  Odometer: { measure: 'Miles', method: 'Cumulative' },
  Hours: { measure: 'Hours', method: 'Cumulative' },
  'Lift Cycles': { measure: 'Cycles', method: 'Incremental' },
}

/** Its meter was taken out together with the engine. */
const withoutMeter = 3302

const fill = (records: Records) => {
  const { add } = records
  const methodIds = new Map(methods.map((name) => [name, add('MeterMethod', { name }).meterMethodId]))
  const meters = new Map(
    Object.entries(counters).map(([meterName, { measure, method }]) => {
      const { meterTypeId } = add('MeterType', { meterTypeName: meterName })
      const { meterTypeMeasureId } = add('MeterTypeMeasure', { meterTypeId, measureId: measureId(records, measure) })
      // The measure is set both as the imperial one and as the one in use, which is the same
      // result that withMeasure gives for a meter sent by a screen.
      const meter = {
        meterName,
        meterTypeId,
        meterTypeMeasureId,
        meterMethodId: methodIds.get(method),
        imperialMeasureTypeId: meterTypeMeasureId,
      }
      return [meterName, add('Meter', meter).meterId]
    }),
  )
  // The first type is Odometer, the first entry of counters, so that one alone gets a second
  // measure. Moving the entries would give the kilometers to another type.
  const { meterTypeId } = records.all('MeterType')[0]
  add('MeterTypeMeasure', { meterTypeId, measureId: measureId(records, 'Kilometers') })

  const fit = (assetId: number, meter: string, disposition = 'Active') => {
    const association = {
      assetId,
      meterId: meters.get(meter),
      dispositionId: dispositionId(records, 'MeterAssociation', disposition),
    }
    const { meterAssociationId } = add('MeterAssociation', association)
    // Later readings need this device to book on, and the offset 0 means that the life total
    // begins with what it shows.
    add('PhysicalMeter', { meterAssociationId, offset: 0 })
    return meterAssociationId
  }
  for (const { assetId, number, age, meter, use } of ownedAssets) {
    const meterAssociationId = fit(assetId, meter, number === withoutMeter ? 'Inactive' : 'Active')
    // The last argument runs from 1 to 6, so the newest readings are between one and six days old
    // and don't all fall on the same day. For number 3302 it is 3. The inactive meter gets its
    // readings too.
    addReadings(records, meterAssociationId, age * use, use, 1 + (number % 6))
  }
  // Nobody has entered any lift cycles yet.
  for (const { assetId } of ownedAssets.filter(({ type }) => type === 'Wheel Loader')) fit(assetId, 'Lift Cycles')
}

/**
 * The reading fields leave out lifeTotal and physicalMeterId, which createReading sets, and the
 * meter fields leave out meterTypeMeasureId, which withMeasure derives. The mark in the list
 * follows the condition of newestReading, so an approved suspect reading counts again and loses
 * its mark. Both routes that create a reading lead to the same function.
 */
export const meters: Feature = {
  kinds: [
    kind('MeterMethod', 'assets', 'meterMethods', { shownBy: ['name'] }),
    kind('MeterType', 'assets', 'meterTypes', { shownBy: ['meterTypeName'] }),
    kind('MeterTypeMeasure', 'assets', 'meterTypeMeasures', {
      shownBy: ['measure.measureName'],
      references: referTo('MeterType', 'Measure'),
    }),
    kind('Meter', 'assets', 'meters', {
      entityId: 183,
      shownBy: ['meterName'],
      references: referTo('MeterTypeMeasure'),
      may: { create: managers, update: managers },
      fields: {
        meterName: text('Name', { required: true, column: true }),
        meterMethodId: lookUp('Method', 'MeterMethod', { required: true, column: true }),
        meterTypeId: lookUp('Type', 'MeterType', { column: true }),
        imperialMeasureTypeId: lookUp('Imperial Measure', 'MeterTypeMeasure', { within: 'meterTypeId' }),
        metricMeasureTypeId: lookUp('Metric Measure', 'MeterTypeMeasure', { within: 'meterTypeId' }),
      },
    }),
    kind('MeterAssociation', 'assets', 'meterAssociations', {
      entityId: 185,
      shownBy: ['asset.primaryAssetIdentifier', 'meter.meterName'],
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      may: { create: ['technician', 'manager'], update: ['technician', 'manager'] },
      fields: {
        assetId: lookUp('Asset', 'Asset', { required: true, control: { readonly: true } }),
        meterId: lookUp('Meter', 'Meter', { required: true, column: true }),
        dispositionId: disposition(),
      },
    }),
    // What counts behind a meter, until it is replaced.
    kind('PhysicalMeter', 'assets', 'physicalMeters', { references: referTo('MeterAssociation') }),
    kind('MeterReading', 'assets', 'meterReadings', {
      entityId: 184,
      shownBy: ['physicalMeter.meterAssociation.asset.primaryAssetIdentifier', 'reading'],
      may: { create: everyone, update: ['technician', 'manager', 'clerk'], delete: ['manager'] },
      references: referTo('WorkOrder', 'FluidUsage', 'PhysicalMeter', 'MeterMethod'),
      columns: {
        'physicalMeter.meterAssociation.asset.primaryAssetIdentifier': text('Asset'),
        'physicalMeter.meterAssociation.meter.meterName': text('Meter'),
        mark: text('Mark'),
      },
      // Rows mark suspect readings alone: a "No" beside each sound one would hide them.
      shownTo: (row) => ({ ...row, mark: row.suspect && !row.suspectApproved ? 'Suspect' : undefined }),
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
      name: 'meters-list',
      title: 'Meters',
      for: managers,
      section: 'admin',
      icon: 'meter',
      lists: 'Meter',
      rows: [['meterName'], ['meterType.meterTypeName', 'meterMethod.name']],
      orderBy: 'meterName',
    }),
    detailsCard({ for: managers, shows: 'Meter', more: { specificationsView: 'MeterDetails' } }),
    listCard({
      name: 'meter-readings-list',
      title: 'Meter Readings',
      for: everyone,
      icon: 'meter_readings',
      lists: 'MeterReading',
      rows: [
        [
          'physicalMeter.meterAssociation.asset.primaryAssetIdentifier',
          'physicalMeter.meterAssociation.meter.meterName',
        ],
        ['reading', 'readingTime', 'mark'],
      ],
      orderBy: 'readingTime',
      dir: 'desc',
    }),
    detailsCard({
      for: everyone,
      shows: 'MeterReading',
      blocks: [{ name: 'MeterReadingLocation', title: 'Location' }],
    }),
  ],
  actions: {
    'POST assets/meterreadings/create': (call) => createReading(call.body, call),
    'POST assets/meterreadings/createmeterreading': (call) => createReading(call.body, call),
    'PUT assets/meterreadings/:id/update': correctReading,
    'DELETE assets/meterreadings/:id/delete': removeReading,
    'POST assets/meters/create': (call) => withMeasure(create('Meter', call.body, call), call),
    'PUT assets/meters/:id/update': (call) => withMeasure(update('Meter', call.place.id, call.body, call), call),
  },
  fill,
}
