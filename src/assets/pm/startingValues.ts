import { equals, narrow } from '../../core/api/query'
import type { Schema, SchemaProperty } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import { storedType } from './intervalTypes'

/** An interval with the values from which it is counted for one asset. */
export interface PmIntervalRow extends DataRecord {
  pmIntervalId: number
  name: string
  /** The form changes it in place, and keeps in `valid` what it says of it. */
  pmIntervalAssociation: DataRecord
}

const annualTexts: Record<string, string> = {
  'Specific Month': 'Annually, no later than the last day of the chosen month',
  'Month Last Completed': 'Annually, no later than the last day of the month last completed',
  'Day Last Completed': 'Annually, no later than the following year on the same day it was previously completed',
  'Specific Day': 'Annually, no later than the chosen day each year',
}

const annualDueType = (interval: DataRecord): string | undefined =>
  interval.pmIntervalTypeAnnual?.annualDueType?.annualDueTypeName

/** When the interval falls due, in words. */
export function typeText(interval: DataRecord) {
  const { pmIntervalTypeStandard: standard, pmIntervalTypeFlexDate: flexDate } = interval
  if (standard) return `Every ${standard.interval} ${standard.measure?.measureName ?? 'Days'}`
  if (flexDate) return `Every ${flexDate.intervalDays} Days (flex date)`
  return annualTexts[annualDueType(interval) ?? ''] ?? 'Invalid PM Metric'
}

/** From now on, the field shows and must be filled in. */
const asked = { detailVisible: true, hidden: false, readonly: false, required: true }

/** In a year without a leap day. */
const daysIn = (month?: number | null) => (month ? new Date(2022, month, 0).getDate() : 31)

/** What the form of an association asks for. */
export function valueRules(
  { pmIntervalAssociation: association, ...interval }: PmIntervalRow,
  { properties }: Schema,
): Record<string, Partial<SchemaProperty>> {
  const measureId = interval.pmIntervalTypeStandard?.measureId
  if (measureId) {
    const resource = properties.meterAssociationId?.resource
    const ofMeasure = [equals('AssetId', association.assetId), equals('Meter.MeterTypeMeasure.MeasureId', measureId)]
    const operation = narrow(resource?.operation, ofMeasure)
    return { meterAssociationId: { ...asked, resource: { ...resource, operation } }, initialLastCompletionValue: asked }
  }

  const byDate = { meterAssociationId: { hidden: true }, initialLastCompletionValue: { hidden: true } }
  const dueType = storedType(interval) === 'ANNUAL' && annualDueType(interval)
  if (dueType === 'Specific Month') return { ...byDate, dueMonth: asked }
  if (dueType !== 'Specific Day') return byDate
  const data = Array.from({ length: daysIn(association.dueMonth) }, (_, index) => ({ day: index + 1 }))
  return { ...byDate, dueMonth: asked, dueDay: { ...asked, data, valueName: 'day', displayValueName: 'day' } }
}

const MISSING = 'Not all Metrics have been entered.'

/**
 * What keeps the values from being saved. As soon as a group counts in a measure, one interval is entered for each
 * measure, and one for all that go by dates; otherwise all are.
 */
export function findFault(rows: PmIntervalRow[]) {
  const isEntered = ({ pmIntervalAssociation }: PmIntervalRow) => Boolean(pmIntervalAssociation.valid)
  if (!rows.some((row) => row.pmIntervalTypeStandardId)) return rows.every(isEntered) ? undefined : MISSING

  const counts = new Map<string, number>()
  for (const row of rows) {
    const measure = row.pmIntervalTypeStandard?.measure?.measureName ?? 'Days'
    counts.set(measure, (counts.get(measure) ?? 0) + Number(isEntered(row)))
  }
  const isMissing = [...counts.values()].includes(0)
  const isRepeated = [...counts.values()].some((count) => count > 1)
  if (isMissing && isRepeated) return 'Please double-check that all measures are filled in and only once.'
  if (isRepeated) return 'Please double-check that all measures are filled in only once.'
  return isMissing ? MISSING : undefined
}
