/*
 * Defines standard repairs, the cards on which managers keep them, and two first examples. A
 * repair holds the ids of its codes, which fill looks up from their names through choiceId. PM
 * interval groups point at a repair through their own standardRepairId, and the details card lists
 * them by that field.
 */
import { detailsCard, listCard, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, managers, number, text } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { choiceId } from './choices.ts'

/** What is always done in the same way, with the codes that it brings along. */
const repairs = {
  'Brake Pad Replacement': { reason: 'Driver Report', failure: 'Worn', accomplished: 'Replaced', hours: 2 },
  'Oil Leak Repair': { reason: null, failure: 'Leaking', accomplished: null, hours: 3 },
}

const fill = (records: Records) => {
  // A code without a name stays null and is not looked up at all. Oil Leak Repair thus gets a
  // failure code but neither a work reason nor a work accomplished.
  const codeId = (code: string, name: string | null) => (name ? choiceId(records, code, name) : null)
  // The key of each entry becomes the name of the repair, so a name can stand in the list just
  // once.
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

/**
 * The related list opens 'standard-repair-pm-interval' instead of the details card of the group,
 * so that name has to match the plain card defined below it.
 */
export const standardRepairs: Feature = {
  kinds: [
    kind('StandardRepair', 'maintenance', 'standardRepairs', {
      entityId: 363,
      shownBy: ['name'],
      may: { create: managers, update: managers },
      fields: {
        name: text('Standard Repair', { required: true }),
        workReasonId: lookUp('Work Reason', 'WorkReason'),
        failureCodeId: lookUp('Failure Code', 'FailureCode'),
        workAccomplishedCodeId: lookUp('Work Accomplished', 'WorkAccomplishedCode'),
        estimatedHours: number('Estimated Hours'),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'standard-repairs-list',
      title: 'Standard Repairs',
      for: managers,
      section: 'admin',
      icon: 'clipboard',
      lists: 'StandardRepair',
      rows: [['name']],
      orderBy: 'name',
    }),
    detailsCard({
      for: managers,
      shows: 'StandardRepair',
      related: [
        {
          lists: 'PmIntervalGroup',
          title: 'PM Intervals',
          by: 'standardRepairId',
          rows: [['pmIntervalGroupName'], ['pm.name']],
          orderBy: 'pmIntervalGroupName',
          opens: 'standard-repair-pm-interval',
        },
      ],
    }),
    plainCard('standard-repair-pm-interval', 'PM Interval', 'StandardRepairPmIntervalGroupMapping', { for: managers }),
  ],
  fill,
}
