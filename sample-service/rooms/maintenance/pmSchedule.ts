import type { Sources } from '../../definitions/kind.ts'
import { monthsLater } from '../../monthsLater.ts'
import type { Row } from '../../query.ts'
import { newestReading } from '../assets/meters.ts'

/** From the one with most time left to the one with none. */
export const states = ['NotDue', 'ComingDue', 'Due', 'Overdue', 'Critical'] as const
type State = (typeof states)[number]

/** When the work of one interval is due for an asset, and how far it is: in days, or by the life total of its meter. */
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

/** Done late or early, the work of a year counts for the due day that lies closest: the one after that is next. */
const dueNextYear = (dueType: unknown, { initialLastCompletionDate, dueMonth, dueDay }: Row) => {
  const done = String(initialLastCompletionDate)
  const [year, month, date] = done.split('-')
  const chosen: Record<string, unknown[]> = {
    'Specific Month': [dueMonth],
    'Specific Day': [dueMonth, dueDay],
    'Day Last Completed': [month, date],
  }
  const [dueIn, dueOn] = chosen[String(dueType)] ?? []
  // Work without a day of its own is due by the end of the month.
  const days = [0, 1, 2].map((years) => dayNumber(monthsLater(`${year}-${dueIn ?? month}-${dueOn ?? 31}`, 12 * years)))
  return days.find((day) => day > dayNumber(done) + 182) ?? days[2]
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
    const due = Number(initialLastCompletionValue) + Number(association.meterOffset ?? 0) + length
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
