/*
 * Puts a meter on an asset and swaps the device behind a meter, while the life total goes on. Both
 * actions work through createReading, which books a reading on the newest device of the meter, so
 * the order in which devices and readings are added decides where a reading lands. The offset of a
 * device carries over what was counted before it.
 */
import { asRecord, type Call } from '../../call.ts'
import { plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { instant, kind, lookUp, notes, number, workshop } from '../../definitions/kind.ts'
import { answer, create, existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import { createReading, isIncremental, presentReadings } from './meters.ts'

/** A device of its own begins to count, with the first reading. */
const addMeterToAsset = (call: Call) => {
  const { records } = call.fleet
  const { meterAssociation, meterReading, offset } = asRecord(call.body)
  const association = create('MeterAssociation', meterAssociation, call)
  const { meterAssociationId } = association
  // The device has to exist before the first reading, which takes its physicalMeterId and offset
  // from it. A missing or null offset counts as 0.
  const { physicalMeterId } = records.add('PhysicalMeter', { meterAssociationId, offset: Number(offset ?? 0) })
  try {
    createReading({ ...asRecord(meterReading), meterAssociationId }, call)
  } catch (refusal) {
    // A refused reading takes the device and the association with it, so no meter is left without
    // a first reading.
    records.remove('PhysicalMeter', physicalMeterId)
    records.remove('MeterAssociation', meterAssociationId)
    throw refusal
  }
  return answer('MeterAssociation', association, call)
}

/** The old device is read for the last time and the new one for the first. What the meter has counted in all goes on. */
const changePhysicalMeter = (call: Call) => {
  const { records } = call.fleet
  const sent = asRecord(call.body)
  const { meterAssociationId } = existing('MeterAssociation', sent.meterAssociationId, call)
  const addsUp = isIncremental(records, meterAssociationId)
  // The 0 covers a device without readings, for which Math.max would otherwise give -Infinity.
  const shown = Math.max(0, ...presentReadings(records, meterAssociationId).map(({ reading }) => Number(reading)))
  // Null is let through to create, because Number(null) is 0 and would be refused here as too low
  // instead of as missing.
  if (!addsUp && sent.finalMeterReading !== null && Number(sent.finalMeterReading) < shown) {
    throw new Refusal(400, { finalMeterReading: [`Final Meter Reading must not be less than ${shown}.`] })
  }

  const change = create('PhysicalMeterChange', sent, call)
  const read = (reading: unknown) => {
    const { changedDateTime: readingTime, description } = change
    const { personId } = call.account
    return createReading({ meterAssociationId, reading, readingTime, description, personId }, call)
  }
  // The last reading must come before the new device is added, or it would be booked on that one.
  const { lifeTotal } = read(change.finalMeterReading)
  // A cumulative meter at a life total of 150 whose new device starts at 5 gets the offset 145, so
  // that the first reading gives 150 again. An incremental one keeps the full total, since its
  // first entry adds to it.
  const offset = Number(lifeTotal) - (addsUp ? 0 : Number(change.newMeterReading))
  records.add('PhysicalMeter', { meterAssociationId, offset })
  read(change.newMeterReading)
  return change
}

const firstOrLast = { required: true, rules: { NumericMinimum: 0 } }

export const meterFitting: Feature = {
  kinds: [
    kind('PhysicalMeterChange', 'assets', 'physicalMeterChanges', {
      may: { create: ['technician', 'manager'] },
      fields: {
        meterAssociationId: lookUp('Meter', 'MeterAssociation', { required: true }),
        changedDateTime: instant('Date/Time Changed', { required: true }),
        finalMeterReading: number('Final Meter Reading', firstOrLast),
        newMeterReading: number('New Meter Reading', firstOrLast),
        description: notes('Description'),
      },
    }),
  ],
  cards: [
    plainCard('meter-association-details', 'Meter of an Asset', 'MeterAssociationDetails', {
      for: workshop,
      view: () => ({
        name: 'MeterAssociationDetails',
        title: 'Meter of an Asset',
        type: 'DETAIL',
        schema: 'meter-association',
      }),
    }),
  ],
  actions: {
    'POST assets/meterassociations/addmetertoasset': addMeterToAsset,
    'POST assets/physicalmeters/changephysicalmeter': changePhysicalMeter,
  },
}
