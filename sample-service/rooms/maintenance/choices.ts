/*
 * Defines the short lists for describing work, such as complaints, priorities and reasons, and
 * fills them. Most of these codes come in pairs: the code itself and a config that says whether
 * this fleet uses it, both added by addCode. The GET actions replace the plain lists with
 * offerInUse, which leaves out codes whose config is inactive. Numbers and keys follow the order
 * of the arrays and objects here, so the order is part of the data.
 */
import type { Feature } from '../../definitions/feature.ts'
import { disposition, hasStatus, kind, text } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { addCode, configOf, described, inUse, named, offerInUse } from './codeConfigs.ts'

/** The key of a choice, by its name. */
export const choiceId = ({ all, kindNamed }: Records, kind: string, name: string) => {
  // A name may match whichever field the kind is shown by: for FailureCode both '01' and 'Worn'
  // find the same record. Without a match the result is undefined.
  const { key, shownBy } = kindNamed(kind)
  return all(kind).find((choice) => shownBy.some((field) => choice[field] === name))?.[key]
}

/**
 * The code comes from the position: '01' for the engine warning light up to '08' for the service.
 * An entry put in between would shift the codes after it.
 */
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
/**
 * The order gives priorityId its result, 1 for 'Emergency' and 4 for 'Low', so fill has to add
 * them in this same order. The kind is sorted by that key, too.
 */
const priorities = ['Emergency', 'High', 'Normal', 'Low'] as const
/** As they are numbered, from 1. */
export const priorityId = (name: (typeof priorities)[number]) => priorities.indexOf(name) + 1

/**
 * Each name also serves as its own definition.
 */
const accomplished = ['Inspected', 'Adjusted', 'Repaired', 'Replaced', 'Cleaned']
/** Why something broke. */
const failures = ['Worn', 'Broken', 'Leaking', 'Out of Adjustment']
/**
 * The value becomes the repairType. The order of the keys sets both the codes and workReasons, so
 * new reasons belong at the end.
 */
const reasons = {
  Breakdown: 'Unscheduled',
  'Driver Report': 'Unscheduled',
  'Preventive Maintenance': 'Scheduled',
  Accident: 'Unscheduled',
  Recall: 'Scheduled',
}
/** As they are numbered, from 1. */
export const workReasons = Object.keys(reasons)
/** Where on the asset a part went. */
const positions = { LF: 'Left Front', RF: 'Right Front', LR: 'Left Rear', RR: 'Right Rear' }
/**
 * Added without a code or a config, so they can't be switched off by a fleet.
 */
const dueTypes = ['Specific Month', 'Month Last Completed', 'Specific Day', 'Day Last Completed']

/** What the fleet has added goes by letters. */
const ownComplaint = { code: 'X1', description: 'Lift gate is stuck' }

const fill = (records: Records) => {
  // Turns an index from 0 into two digits: 0 gives '01', 9 gives '10'.
  const number = (index: number) => String(index + 1).padStart(2, '0')
  // For codes in use: it passes no state, so addCode makes the config active.
  const add = (name: string, fields: object) => addCode(records, name, fields)

  complaints.forEach((description, index) => add('Complaint', { code: number(index), description }))
  add('Complaint', ownComplaint)
  // Calls addCode directly to pass a state. The complaint exists and can be read by its key, but
  // offerInUse leaves it out.
  addCode(records, 'Complaint', { code: '90', description: 'Radio is out of order' }, 'Inactive')
  priorities.forEach((priorityName) => add('Priority', { priorityName }))
  accomplished.forEach((name, index) => add('WorkAccomplishedCode', { code: number(index), name, definition: name }))
  failures.forEach((name, index) => add('FailureCode', { code: number(index), name }))
  Object.entries(reasons).forEach(([name, repairType], index) =>
    add('WorkReason', { code: number(index), name, repairType }),
  )
  // 'LF' also yields the longer code 'LF01'. Position codes have dispositions of their own, so
  // addCode gives the code a state besides the one of its config.
  for (const [code2D, description] of Object.entries(positions)) {
    add('AssetPositionCode', { code2D, code4DAlpha: `${code2D}01`, description })
  }
  // Work order types and due types have no config kind, so they skip addCode, which would look for
  // one.
  for (const name of ['Internal', 'External']) records.add('WorkOrderType', { name })
  dueTypes.forEach((annualDueTypeName) => records.add('AnnualDueType', { annualDueTypeName }))
}

/**
 * For configOf, which shows the description unless told otherwise; these codes have a name
 * instead.
 */
const shownByName = { code: 'Code', name: 'Name' }

/** The short lists that people choose from when they describe work. */
export const choices: Feature = {
  kinds: [
    kind('Complaint', 'maintenance', 'complaints', { shownBy: ['description'], fields: described }),
    kind('AnnualDueType', 'maintenance', 'annualDueTypes', { shownBy: ['annualDueTypeName'] }),
    kind('FailureCode', 'maintenance', 'failureCodes', {
      shownBy: ['code', 'name'],
      fields: { ...named, example: text('Example') },
    }),
    kind('Priority', 'maintenance', 'priorities', {
      shownBy: ['priorityName'],
      orderedBy: 'priorityId',
      fields: { priorityName: text('Priority Name', { required: true }) },
    }),
    kind('WorkAccomplishedCode', 'maintenance', 'workAccomplishedCodes', {
      shownBy: ['code', 'name'],
      fields: { ...named, definition: text('Definition') },
    }),
    kind('WorkReason', 'maintenance', 'workReasons', {
      shownBy: ['code', 'name'],
      fields: { ...named, repairType: text('Work Type') },
    }),
    kind('AssetPositionCode', 'maintenance', 'assetPositionCodes', {
      entityId: 266,
      shownBy: ['description'],
      dispositions: inUse,
      fields: {
        code2D: text('Code 2D'),
        code4DAlpha: text('Code 4D Alpha'),
        description: text('Description', { required: true }),
        dispositionId: disposition(),
      },
    }),
    kind('WorkOrderType', 'maintenance', 'workOrderTypes', { shownBy: ['name'] }),
    {
      ...configOf('Complaint', 258),
      queries: { 'Complaints Not in Use': [hasStatus('Inactive')] },
    },
    configOf('FailureCode', 259, { shows: shownByName }),
    configOf('Priority', 260, { shows: { priorityName: 'Priority Name' } }),
    configOf('WorkAccomplishedCode', 261, { shows: shownByName }),
    configOf('WorkReason', 171, { shows: { ...shownByName, repairType: 'Work Type' } }),
    configOf('AssetPositionCode', 262, {
      shows: { code2D: 'Code 2D', code4DAlpha: 'Code 4D Alpha', description: 'Description' },
    }),
  ],
  actions: {
    'GET maintenance/complaints': offerInUse('Complaint'),
    'GET maintenance/failurecodes': offerInUse('FailureCode'),
    'GET maintenance/priorities': offerInUse('Priority'),
    'GET maintenance/workaccomplishedcodes': offerInUse('WorkAccomplishedCode'),
    'GET maintenance/workreasons': offerInUse('WorkReason'),
    'GET maintenance/assetpositioncodes': offerInUse('AssetPositionCode'),
  },
  fill,
}
