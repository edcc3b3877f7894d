/*
 * Defines the three ways in which a PM interval can fall due (standard, annual and flex date),
 * each with a kind of its own, and the days excluded from flex date intervals. An interval and its
 * type record point at each other by id, and storeWithType keeps both ends in step when a client
 * creates or updates them together. The exclusion actions check the dates before they store
 * anything. For sample data, addIntervalType picks the type by the name of the interval and makes
 * the same double link.
 */
import { asRecord, type Call } from '../../call.ts'
import { dayIn } from '../../conditions.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Actions, Feature } from '../../definitions/feature.ts'
import {
  day,
  disposition,
  type Field,
  field,
  kind,
  lookUp,
  lowerFirst,
  managers,
  number,
  referTo,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import { member, type Records } from '../../records.ts'
import { measureId } from '../reference/measures.ts'
import { choiceId } from './choices.ts'

/** An interval has one of these, which says when its work falls due. */
const types = ['PmIntervalTypeStandard', 'PmIntervalTypeAnnual', 'PmIntervalTypeFlexDate'] as const
/**
 * Derived from the array, so a name added there also becomes part of this union and of the loops
 * in storeWithType.
 */
type IntervalType = (typeof types)[number]
/**
 * Gives the name of the id field, which is the same on the type record and on the interval:
 * PmIntervalTypeAnnual becomes pmIntervalTypeAnnualId.
 */
const keyOf = (type: IntervalType) => `${lowerFirst(type)}Id`

const choice = field('InputButtonGroup', 'string', { control: { data: ['Fixed', 'Percent'] } })
const sentence = field('InputLabel', 'string')
const length = (title: string) => number(title, { rules: { NumericMinimum: 0 } })
const share = (title: string) => number(title, { format: 'p', rules: { NumericMinimum: 0 } })

/** What begins before or after the end of an interval. Screens keep the fields with a leading "_" for themselves. */
const period = (prefix: string, title: string): Record<string, Field> => ({
  [`_${prefix}Type`]: choice(`${title} As`),
  [`${prefix}Fixed`]: length(title),
  [`${prefix}Percentage`]: share(`${title} Percentage`),
  [`_${prefix}Actual`]: sentence(`${title} Begins`),
})
/**
 * Each call to period gives four fields, so these are eight. The annual type takes just these; the
 * critical fields stand apart because only the standard and flex date types add them.
 */
const early = { ...period('comingDue', 'Coming Due'), ...period('duePeriod', 'Due Period') }
const late = period('critical', 'Critical')

/** Each interval keeps a type record of its own; what it had of another type goes. */
const storeWithType = (call: Call, store: (sent: Row) => Row) => {
  // The type record is stored before the interval, so a refusal there stops the request while the
  // interval is still untouched. The link between them can be set only afterwards, when the id of
  // the interval is known.
  const { records } = call.fleet
  const sent = asRecord(call.body)
  // The type is told by which member was sent. If there are several, the first in the order of
  // types counts.
  const type = types.find((name) => member(sent, lowerFirst(name)))
  if (!type) throw new Refusal(400, 'This PM Interval has no type.')

  const described = asRecord(member(sent, lowerFirst(type)))
  // Drops what screens keep for themselves, such as _comingDueType, so that it is not stored.
  const fields = Object.fromEntries(Object.entries(described).filter(([name]) => !name.startsWith('_')))
  const key = keyOf(type)
  // An id among the fields means that the type record exists and is updated; without one, a new
  // record is created.
  const stored = fields[key] ? update(type, fields[key], fields, call) : create(type, fields, call)
  const interval = store(sent)
  stored.pmIntervalId = interval.pmIntervalId
  // When a standard interval becomes annual, its standard record is removed,
  // pmIntervalTypeAnnualId is set and the other two ids become null. Comparing with stored spares
  // the record just written, which by now carries the same pmIntervalId.
  for (const other of types) {
    const former = records.all(other).find((row) => row !== stored && row.pmIntervalId === interval.pmIntervalId)
    if (former) records.remove(other, former[keyOf(other)])
    interval[keyOf(other)] = other === type ? stored[key] : null
  }
  return answer('PmInterval', interval, call)
}

/**
 * Compares whole days as text, so the order holds as long as dayIn gives the year first. The same
 * day for both passes, which allows an exclusion of a single day. Without a startDate nothing is
 * checked here.
 */
const requireEnd = ({ startDate, endTime }: Row, { clock }: Call) => {
  if (startDate && String(dayIn(endTime, clock)) < String(dayIn(startDate, clock)))
    throw new Refusal(400, { endTime: ['Until is before From.'] })
}

const createExclusion = (call: Call) => {
  requireEnd(asRecord(call.body), call)
  return answer('PmFlexDaysExclusion', create('PmFlexDaysExclusion', call.body, call), call)
}

const updateExclusion = (call: Call) => {
  // What was sent is laid over the stored row, so a request that changes one of the two dates is
  // still checked against the other.
  requireEnd({ ...existing('PmFlexDaysExclusion', call.place.id, call), ...asRecord(call.body) }, call)
  return answer('PmFlexDaysExclusion', update('PmFlexDaysExclusion', call.place.id, call.body, call), call)
}

const actions: Actions = {
  'POST maintenance/pmflexdaysexclusions/create': createExclusion,
  'PUT maintenance/pmflexdaysexclusions/:id/update': updateExclusion,
  'POST maintenance/pmintervals/createwithintervaltype': (call) =>
    storeWithType(call, (sent) => create('PmInterval', sent, call)),
  'PUT maintenance/pmintervals/updatewithintervaltype': (call) => {
    // This route has no id in its path, so the interval is found by the id in the body. Looking it
    // up comes first, before storeWithType writes a type record.
    const { pmIntervalId } = existing('PmInterval', member(asRecord(call.body), 'pmIntervalId'), call)
    return storeWithType(call, (sent) => update('PmInterval', pmIntervalId, sent, call))
  },
}

/** By the names of the intervals: those in a measure, once a year, and by days. */
const inMeasure: Record<string, [interval: number, measure: string | null]> = {
  'Oil and Filters': [15_000, 'Miles'],
  'Chassis Lubrication': [7_500, 'Miles'],
  'Oil Change': [10_000, 'Miles'],
  'Tires and Brakes': [5_000, 'Miles'],
  'Hydraulic Oil': [500, 'Hours'],
  'Walk-Around': [30, null],
}
/**
 * The value is the name of an AnnualDueType choice, which addIntervalType turns into its id.
 */
const yearly: Record<string, string> = { 'Annual Inspection': 'Specific Month' }
const inDays: Record<string, number> = { 'Winter Check': 180 }

const begins = {
  comingDueFixed: 0,
  comingDuePercentage: 0.1,
  duePeriodFixed: 0,
  duePeriodPercentage: 0.05,
}
const turnsCritical = { criticalFixed: 0, criticalPercentage: 0.1 }

/** Says when the work of this interval falls due. */
export const addIntervalType = (records: Records, interval: Row) => {
  // Adds the type record and then writes its id back onto the interval, so the interval must
  // already be stored and have its pmIntervalId.
  const { add } = records
  const { pmIntervalId } = interval
  const name = String(interval.name)
  if (name in yearly) {
    const annualDueTypeId = choiceId(records, 'AnnualDueType', yearly[name])
    const type = add('PmIntervalTypeAnnual', { pmIntervalId, annualDueTypeId, ...begins })
    Object.assign(interval, { pmIntervalTypeAnnualId: type.pmIntervalTypeAnnualId })
  } else if (name in inDays) {
    const lengths = { intervalDays: inDays[name], ...begins, ...turnsCritical }
    const { pmIntervalTypeFlexDateId } = add('PmIntervalTypeFlexDate', { pmIntervalId, ...lengths })
    Object.assign(interval, { pmIntervalTypeFlexDateId })
    // Negative counts lie ahead: the exclusion starts 60 days from now and ends 74 days from now.
    // The slice keeps the date and drops the time.
    add('PmFlexDaysExclusion', {
      pmIntervalTypeFlexDateId,
      startDate: daysAgo(-60).slice(0, 10),
      endTime: daysAgo(-74).slice(0, 10),
      dispositionId: dispositionId(records, 'PmFlexDaysExclusion', 'Active'),
    })
  } else {
    // Whatever is neither yearly nor in days must be listed in inMeasure. Another name gives
    // undefined here, and taking it apart throws, so a new sample interval needs an entry in one
    // of the three tables.
    const [length, measure] = inMeasure[name]
    // Walk-Around has no measure, so its measureId stays null and nothing is looked up. Oil and
    // Filters gets 15,000 and the id of Miles.
    const counted = { interval: length, measureId: measure && measureId(records, measure) }
    const type = add('PmIntervalTypeStandard', { pmIntervalId, ...counted, ...begins, ...turnsCritical })
    Object.assign(interval, { pmIntervalTypeStandardId: type.pmIntervalTypeStandardId })
  }
}

const may = { create: managers, update: managers }

export const intervalTypes: Feature = {
  kinds: [
    kind('PmIntervalTypeStandard', 'maintenance', 'pmIntervalTypeStandards', {
      title: 'Standard Interval',
      references: referTo('PmInterval'),
      may,
      fields: {
        interval: number('Interval', { required: true, rules: { NumericMinimum: 1 } }),
        measureId: lookUp('Measure', 'Measure'),
        ...early,
        ...late,
      },
    }),
    kind('PmIntervalTypeAnnual', 'maintenance', 'pmIntervalTypeAnnuals', {
      title: 'Annual Interval',
      references: referTo('PmInterval'),
      may,
      fields: {
        annualDueTypeId: field('InputAnnualDueType', 'number')('Due', { to: 'AnnualDueType', required: true }),
        ...early,
      },
    }),
    kind('PmIntervalTypeFlexDate', 'maintenance', 'pmIntervalTypeFlexDates', {
      title: 'Flex Date Interval',
      schema: 'pm-interval-type-flexdate',
      references: referTo('PmInterval'),
      may,
      fields: {
        intervalDays: number('Interval Days', { required: true, rules: { NumericMinimum: 1 } }),
        ...early,
        ...late,
      },
    }),
    kind('PmFlexDaysExclusion', 'maintenance', 'pmFlexDaysExclusions', {
      entityId: 324,
      title: 'Exclusion',
      shownBy: ['startDate', 'endTime'],
      references: referTo('PmIntervalTypeFlexDate'),
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      may: { ...may, delete: managers },
      fields: {
        startDate: day('From', { required: true, column: true }),
        endTime: day('Until', { required: true, column: true }),
        dispositionId: disposition(),
      },
    }),
  ],
  cards: [detailsCard({ for: managers, shows: 'PmFlexDaysExclusion', title: 'Exclusion' })],
  actions,
}
