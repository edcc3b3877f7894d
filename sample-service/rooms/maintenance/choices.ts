import type { Feature } from '../../definitions/feature.ts'
import { kind } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'

/** The key of a choice, by its name. */
export const choiceId = ({ all, kindNamed }: Records, kind: string, name: string) => {
  const { key, shownBy } = kindNamed(kind)
  return all(kind).find((choice) => shownBy.some((field) => choice[field] === name))?.[key]
}

const complaints = [
  'Engine warning light is on',
  'Brakes squeal',
  'Leaks oil',
  'Does not start',
  'Tire is worn',
  'Light does not work',
  'Steering is stiff',
  'Service is due',
]
const priorities = ['Emergency', 'High', 'Normal', 'Low'] as const
/** As they are numbered, from 1. */
export const priorityId = (name: (typeof priorities)[number]) => priorities.indexOf(name) + 1

const accomplished = ['Inspected', 'Adjusted', 'Repaired', 'Replaced', 'Cleaned']
/** Why something broke. */
const failures = ['Worn', 'Broken', 'Leaking', 'Out of Adjustment']
/** As they are numbered, from 1. */
export const workReasons = ['Breakdown', 'Driver Report', 'Preventive Maintenance', 'Accident', 'Recall']
const dueTypes = ['Specific Month', 'Month Last Completed', 'Specific Day', 'Day Last Completed']

const fill = ({ add }: Records) => {
  const code = (index: number) => String(index + 1).padStart(2, '0')
  complaints.forEach((description, index) => add('Complaint', { code: code(index), description }))
  priorities.forEach((priorityName) => add('Priority', { priorityName }))
  accomplished.forEach((name, index) => add('WorkAccomplishedCode', { code: code(index), name, definition: name }))
  failures.forEach((name, index) => add('FailureCode', { code: code(index), name }))
  workReasons.forEach((name, index) => add('WorkReason', { code: code(index), name }))
  for (const name of ['Internal', 'External']) add('WorkOrderType', { name })
  dueTypes.forEach((annualDueTypeName) => add('AnnualDueType', { annualDueTypeName }))
}

/** The short lists that people choose from when they describe work. */
export const choices: Feature = {
  kinds: [
    kind('Complaint', 'maintenance', 'complaints', { shownBy: ['description'] }),
    kind('AnnualDueType', 'maintenance', 'annualDueTypes', { shownBy: ['annualDueTypeName'] }),
    kind('FailureCode', 'maintenance', 'failureCodes', { shownBy: ['code', 'name'] }),
    kind('Priority', 'maintenance', 'priorities', { shownBy: ['priorityName'], orderedBy: 'priorityId' }),
    kind('WorkAccomplishedCode', 'maintenance', 'workAccomplishedCodes', { shownBy: ['code', 'name'] }),
    kind('WorkReason', 'maintenance', 'workReasons', { shownBy: ['code', 'name'] }),
    kind('WorkOrderType', 'maintenance', 'workOrderTypes', { shownBy: ['name'] }),
  ],
  fill,
}
