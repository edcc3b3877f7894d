/*
 * Describes the form fields for the first reading of a meter, which fittingSchema places beside
 * those of the association. The person can be seen but not changed there, since meterFitting fills
 * in the user on screen.
 */
import type { InputResource, Schema } from '../../core/schema'

/**
 * The second row shows site.name, which comes from the Site that the operation expands.
 */
const person: InputResource = {
  service: 'personnel',
  resource: 'personnel',
  value: 'personId',
  labels: {
    selected: { fields: [{ field: 'lastName' }, { text: ', ' }, { field: 'firstName' }] },
    rows: [
      { columns: [{ field: 'lastName' }, { text: ', ' }, { field: 'firstName' }] },
      { columns: [{ field: 'site.name' }] },
    ],
  },
  operation: {
    orderBy: ['lastName', 'firstName', 'site.name'].map((field) => ({ field, dir: 'asc' })),
    expands: [{ name: 'Site' }],
  },
}

/** What a meter showed when it was fitted. */
export const firstReadingSchema: Schema = {
  name: 'first-meter-reading',
  entity: 'MeterReading',
  entityId: 'meterReadingId',
  properties: {
    reading: { title: 'Reading', type: 'number', format: 'n', inputType: 'InputNumber' },
    readingTime: { title: 'Reading Date/Time', type: 'date', format: 'g', inputType: 'InputDateTime' },
    personId: { title: 'Personnel', type: 'number', inputType: 'InputDropDown', readonly: true, resource: person },
  },
}
