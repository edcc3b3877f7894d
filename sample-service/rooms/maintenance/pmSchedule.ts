import type { Sources } from '../../definitions/kind.ts'
import type { Row } from '../../query.ts'
import { newestReading } from '../assets/meters.ts'

/** From the one with most time left to the one with none. */
export const states = ['NotDue', 'ComingDue', 'Due', 'Overdue', 'Critical'] as const
type State = (typeof states)[number]

/** When the work of one interval is due for an asset, and how far it is: in days, or in the measure of its meter. */
interface Schedule {
  due: number
  now: number
  length: number
  type: Row
  isInDays: boolean
}

const DAY = 86_400_000
const dayNumber = (value: unknown) => Math.floor(Date.parse(String(value)) / DAY)
export const dayText = (day: number) => new Date(day * DAY).toISOString().slice(0, 10)

/** What is done every year is due once in the next calendar year. */
const dueNextYear = (dueType: unknown, { initialLastCompletionDate, dueMonth, dueDay }: Row) => {
  const last = new Date(String(initialLastCompletionDate))
  const year = last.getUTCFullYear() + 1
  const month = dueMonth ? Number(dueMonth) - 1 : last.getUTCMonth()
  const day = { 'Specific Day': Number(dueDay), 'Day Last Completed': last.getUTCDate() }[String(dueType)]
  return (day ? Date.UTC(year, month, day) : Date.UTC(year, month + 1, 0)) / DAY
}

/** Nothing until its starting values are known. */
export const scheduleOf = (records: Sources, association: Row): Schedule | undefined => {
  const { find } = records
  const { pmIntervalId, meterAssociationId, initialLastCompletionValue, initialLastCompletionDate } = association
  const interval = find('PmInterval', pmIntervalId) ?? {}

  const standard = find('PmIntervalTypeStandard', interval.pmIntervalTypeStandardId)
  if (standard?.measureId) {
    const reading = newestReading(records, meterAssociationId)
    if (!reading || initialLastCompletionValue === null) return undefined
    const length = Number(standard.interval)
    const due = Number(initialLastCompletionValue) + length
    return { due, now: Number(reading.lifeTotal), length, type: standard, isInDays: false }
  }

  if (!initialLastCompletionDate) return undefined
  const inDays = { now: dayNumber(new Date().toISOString()), isInDays: true }
  const annual = find('PmIntervalTypeAnnual', interval.pmIntervalTypeAnnualId)
  if (annual) {
    const { annualDueTypeName } = find('AnnualDueType', annual.annualDueTypeId) ?? {}
    return { ...inDays, due: dueNextYear(annualDueTypeName, association), length: 365, type: annual }
  }
  const type = standard ?? find('PmIntervalTypeFlexDate', interval.pmIntervalTypeFlexDateId)
  if (!type) return undefined
  const length = Number(type.interval ?? type.intervalDays)
  return { ...inDays, due: dayNumber(initialLastCompletionDate) + length, length, type }
}

export const stateOf = ({ due, now, length, type }: Schedule): State => {
  const period = (name: string) => Number(type[`${name}Fixed`]) || Number(type[`${name}Percentage`]) * length
  // What is done every year never turns critical.
  if ('criticalFixed' in type && now >= due + period('critical')) return 'Critical'
  if (now > due) return 'Overdue'
  if (now >= due - period('duePeriod')) return 'Due'
  return now >= due - period('comingDue') ? 'ComingDue' : 'NotDue'
}
