/*
 * Describes the form for replacing the device of a meter: when it was changed, the final reading,
 * the new reading and a description.
 */
import type { Schema } from '../../core/schema'

export const physicalMeterChangeSchema: Schema = {
  name: 'physical-meter-change',
  properties: {
    changedDateTime: { title: 'Date/Time Changed', type: 'date', format: 'g', inputType: 'InputDateTime' },
    finalMeterReading: { title: 'Final Meter Reading', type: 'number', format: 'n', inputType: 'InputNumber' },
    newMeterReading: { title: 'New Meter Reading', type: 'number', format: 'n', inputType: 'InputNumber' },
    description: { title: 'Description', type: 'string', inputType: 'InputString' },
  },
}
