import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, number, text } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { choiceId } from './choices.ts'

/** What is always done in the same way, with the codes that it brings along. */
const repairs = {
  'Brake Pad Replacement': { reason: 'Driver Report', failure: 'Worn', accomplished: 'Replaced', hours: 2 },
  'Oil Leak Repair': { reason: null, failure: 'Leaking', accomplished: null, hours: 3 },
}

const fill = (records: Records) => {
  const codeId = (code: string, name: string | null) => (name ? choiceId(records, code, name) : null)
  for (const [name, { reason, failure, accomplished, hours }] of Object.entries(repairs)) {
    records.add('StandardRepair', {
      name,
      workReasonId: codeId('WorkReason', reason),
      failureCodeId: codeId('FailureCode', failure),
      workAccomplishedCodeId: codeId('WorkAccomplishedCode', accomplished),
      estimatedHours: hours,
    })
  }
}

export const standardRepairs: Feature = {
  kinds: [
    kind('StandardRepair', 'maintenance', 'standardRepairs', {
      shownBy: ['name'],
      fields: {
        name: text('Standard Repair', { required: true }),
        workReasonId: lookUp('Work Reason', 'WorkReason'),
        failureCodeId: lookUp('Failure Code', 'FailureCode'),
        workAccomplishedCodeId: lookUp('Work Accomplished', 'WorkAccomplishedCode'),
        estimatedHours: number('Estimated Hours'),
      },
    }),
  ],
  fill,
}
