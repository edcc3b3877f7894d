/*
 * Stores the units of measure and the factors between them. fill works out a factor for each
 * ordered pair within a type from the sizes in types, and factorTo reads it back from the stored
 * conversions.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo, type Sources } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'

/**
 * Gives undefined when no measure has that name, which must match exactly, case included.
 */
export const measureId = ({ all }: Records, name: string) =>
  all('Measure').find(({ measureName }) => measureName === name)?.measureId

/** How many of the first measure of its type each one holds. */
const types = {
  Count: { Each: 1, Pair: 2, Box: 12 },
  Volume: { Liter: 1, Quart: 0.946352946, Gallon: 3.785411784, Drum: 208.19764812 },
  Length: { Meter: 1, Foot: 0.3048 },
  Distance: { Kilometers: 1, Miles: 1.609344 },
  Time: { Hours: 1 },
  Events: { Cycles: 1 },
}

/** How many of the other measure one holds. */
export const factorTo = ({ all }: Sources, toMeasureId: unknown, measureId: unknown) => {
  const conversion = all('MeasureConversion').find(
    (one) => one.measureId === measureId && one.toMeasureId === toMeasureId,
  )
  // A pair without a stored conversion gives 1, which is right for a measure and itself, a pair
  // that fill leaves out.
  return Number(conversion?.factor ?? 1)
}

export const measures: Feature = {
  kinds: [
    kind('MeasureType', 'measures', 'measureTypes', { shownBy: ['measureTypeName'] }),
    kind('Measure', 'measures', 'measures', { shownBy: ['measureName'], references: referTo('MeasureType') }),
    kind('MeasureConversion', 'measures', 'measureConversions', {
      references: { ...referTo('Measure'), toMeasureId: 'Measure' },
    }),
  ],
  fill: ({ add }) => {
    for (const [measureTypeName, sizes] of Object.entries(types)) {
      const { measureTypeId } = add('MeasureType', { measureTypeName })
      // All measures of the type are added before the pairs are made, since a conversion needs the
      // ids of both.
      const measures = Object.entries(sizes).map(([measureName, size]) => ({
        id: add('Measure', { measureName, measureTypeId }).measureId,
        size,
      }))
      for (const from of measures) {
        for (const to of measures.filter((one) => one !== from)) {
          // Multiply an amount by the factor to convert it. From Box to Pair it is 12 / 2 = 6, so
          // 3 boxes are 18 pairs; from Pair to Box it is 2 / 12, about 0.167.
          add('MeasureConversion', { measureId: from.id, toMeasureId: to.id, factor: from.size / to.size })
        }
      }
    }
  },
}
