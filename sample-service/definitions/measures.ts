/*
 * Registers measures, their types and their conversions, where toMeasureId leads to a second
 * Measure beside the one from referTo.
 */
import { kind, referTo } from './kind.ts'

export const measureKinds = [
  kind('MeasureType', 'measures', 'measureTypes', { shownBy: ['measureTypeName'] }),
  kind('Measure', 'measures', 'measures', { shownBy: ['measureName'], references: referTo('MeasureType') }),
  kind('MeasureConversion', 'measures', 'measureConversions', {
    references: { ...referTo('Measure'), toMeasureId: 'Measure' },
  }),
]
