import { constants } from '../../core/constants'
import type { Schema, SchemaProperty } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { exact } from '../../core/values'

const { Types, TypePrimaryKeys, Periods } = constants.Maintenance.PM.Interval

/** When the work of an interval falls due: every so many miles or days, once a year, or by days with exclusions. */
export type IntervalType = (typeof Types)[number]
/** What begins before the end of an interval, or after it. */
export type Period = 'comingDue' | 'duePeriod' | 'critical'

const labels = { comingDue: Periods.COMING_DUE, duePeriod: Periods.DUE_PERIOD, critical: Periods.CRITICAL }
const titles = { comingDue: 'Coming Due', duePeriod: 'Due Period', critical: 'Critical' }

const early: Period[] = ['comingDue', 'duePeriod']
const periodsOf = (type: IntervalType): Period[] => (type === 'ANNUAL' ? early : [...early, 'critical'])

/** Where an interval holds the record of its type, beside that record's id. */
export const recordField = (type: IntervalType) => TypePrimaryKeys[type].replace(/Id$/, '')

/** The type that an interval is stored with. */
export const storedType = (interval: DataRecord) => Types.find((type) => interval[TypePrimaryKeys[type]])

/** How long the interval is. */
export function lengthOf(type: IntervalType, { interval, intervalDays }: DataRecord) {
  if (type === 'ANNUAL') return 365
  return Number(type === 'STANDARD' ? interval : intervalDays) || 0
}

/** What the length of an interval is counted in. */
export const unitOf = ({ measureId, measure }: DataRecord): string => (measureId && measure?.measureName) || 'Days'

/** How the form says when each period begins, to start with: in the unit, or as a share of the interval. */
export const firstChoices = (type: IntervalType, record: DataRecord): DataRecord =>
  Object.fromEntries(
    periodsOf(type).map((period) => {
      const isShare = !Number(record[`${period}Fixed`]) && Number(record[`${period}Percentage`])
      return [`_${period}Type`, isShare ? 'Percent' : 'Fixed']
    }),
  )

/** The fields of one period as its choice demands: what stands in the other field is converted. */
function converted(period: Period, length: number, record: DataRecord): DataRecord {
  const [fixedField, shareField] = [`${period}Fixed`, `${period}Percentage`]
  const [fixed, share] = [Number(record[fixedField]), Number(record[shareField])]
  if (record[`_${period}Type`] === 'Percent') {
    return fixed ? { [fixedField]: 0, [shareField]: length && fixed / length } : {}
  }
  return share ? { [fixedField]: Math.round(exact(length * share)), [shareField]: 0 } : {}
}

/** How far from the end of the interval a period begins. */
export function distanceOf(period: Period, type: IntervalType, record: DataRecord) {
  const share = Number(record[`${period}Percentage`])
  return share ? exact(lengthOf(type, record) * share) : Number(record[`${period}Fixed`]) || 0
}

function sentence(period: Period, type: IntervalType, record: DataRecord) {
  const side = period === 'critical' ? 'AFTER' : 'BEFORE'
  const distance = `${distanceOf(period, type, record)} ${unitOf(record)}`
  return `${labels[period]} Period will begin ${distance} ${side} end of interval`
}

/** What an interval of this type means, in a sentence for each period. */
export const sentencesOf = (type: IntervalType, record: DataRecord) =>
  periodsOf(type).map((period) => sentence(period, type, record))

/** What follows from the entries of a type record: its conversions, and the sentences that sum it up. */
export function consequences(type: IntervalType, record: DataRecord): DataRecord {
  const length = lengthOf(type, record)
  const changes: DataRecord = Object.assign({}, ...periodsOf(type).map((period) => converted(period, length, record)))
  const next = { ...record, ...changes }
  const sentences = periodsOf(type).map((period) => [`_${period}Actual`, sentence(period, type, next)])
  return { ...changes, ...Object.fromEntries(sentences) }
}

/** What the form locks, and the titles that name the unit. */
export function fieldRules(type: IntervalType, record: DataRecord): Record<string, Partial<SchemaProperty>> {
  const rules = periodsOf(type).flatMap((period) => {
    const isShare = record[`_${period}Type`] === 'Percent'
    return [
      [`${period}Fixed`, { title: `${titles[period]} ${unitOf(record)}`, readonly: isShare }],
      [`${period}Percentage`, { readonly: !isShare }],
    ]
  })
  return Object.fromEntries(rules)
}

/** The form in parts: how long the interval is, and then each period with its choice, its values and what they mean. */
export function formParts(type: IntervalType, schema: Schema): Schema[] {
  const periods = periodsOf(type).map((period) =>
    [`_${period}Type`, `${period}Fixed`, `${period}Percentage`, `_${period}Actual`].filter(
      (name) => name in schema.properties,
    ),
  )
  const others = Object.keys(schema.properties).filter((name) => !periods.flat().includes(name))
  return [others, ...periods].map((names) => ({
    ...schema,
    properties: Object.fromEntries(names.map((name) => [name, schema.properties[name]])),
  }))
}

/**
 * Set on an interval while its type has unsaved entries: the details screen looks past nested records when it asks
 * whoever leaves.
 */
export const TYPE_EDITED = '_isTypeEdited'
