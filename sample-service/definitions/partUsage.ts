import { field } from './kind.ts'

/** One of the parts that the task of the same record can use. */
export const fittedPart = field('InputAssetPart', 'number', { to: 'Part' })

/** A measure that the part of the same record is counted in. */
export const partMeasure = field('InputMeasure', 'number', {
  to: 'Measure',
  control: { resource: { value: 'measureId', text: 'measureName', sourceValue: 'partId' } },
})
