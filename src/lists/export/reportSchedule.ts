/*
 * Holds a report's schedule from its first choice to the text that is sent. A form is built from
 * the current options, and the same options are later turned into JSON. Two tables, one of fields
 * to ask for and one of details to send, are both looked up by the subtype if there is one and
 * otherwise by the type, so a new kind of schedule with fields of its own needs an entry in each.
 */
import { constants } from '../../core/constants'
import { localDateTimeText } from '../../core/dates'
import { type KnownField, type KnownForm, formOf, rule } from '../../screens/form/formOf'

const { DayOfWeek, Months, ScheduleTypes, WeekOfMonth } = constants.Reports.Schedules
/**
 * These values are at once the keys of the tables below, the values behind the radio buttons and
 * the name inside $type, so a changed value also changes what is sent.
 */
const { NOW, ONCE, HOUR, DAY, DAY_INTERVAL, DAY_SPECIFIC, WEEK, MONTH, MONTH_CALENDAR_DAY, MONTH_DAY_OF_WEEK } =
  ScheduleTypes
const { MINIMUM, MAXIMUM, MAXIMUM_DECIMAL_PLACES } = constants.RuleOperators.Number
const { DATE_MINIMUM } = constants.RuleOperators.Date

/** When the service makes a report. What the chosen type doesn't ask for may hold anything. */
export interface ScheduleOptions {
  type: string
  /**
   * Goes before the type wherever both are looked up, so it has to be null for a type without
   * subtypes.
   */
  subType: string | null
  /** Hours and minutes, as "1:30". */
  time: string | null
  /**
   * Counts weeks for WEEK and days for DAY_INTERVAL.
   */
  interval: number | null
  /** By their names: one, or a list where several can be chosen. */
  includedDays: string | string[] | null
  includedWeeks: string | null
  includedMonths: string[] | null
  /**
   * Sent as it was typed, such as "1, 3-5"; nothing here takes it apart.
   */
  calendarDays: string | null
  startDate: Date | null
  /**
   * A day such as "2027-03-01". Null or empty means that the schedule has no end.
   */
  endDate: string | null
}

/** Another type asks for other things, and begins now. */
export const scheduleOf = (type: string): ScheduleOptions => ({
  type,
  subType: null,
  time: null,
  interval: null,
  includedDays: null,
  includedWeeks: null,
  includedMonths: null,
  calendarDays: null,
  startDate: type === NOW ? null : new Date(),
  endDate: null,
})

/**
 * Shared by the types that repeat. ONCE takes a start alone, and NOW has no entry below, so it
 * asks for nothing beyond the type.
 */
const period = ['startDate', 'endDate']
/** The fields of each type, and of each subtype once it is chosen. */
const asked: Record<string, string[] | undefined> = {
  [ONCE]: ['startDate'],
  [HOUR]: ['time', ...period],
  [DAY]: ['subType', ...period],
  [DAY_INTERVAL]: ['subType', 'interval', ...period],
  [DAY_SPECIFIC]: ['subType', 'includedDays', ...period],
  [WEEK]: ['interval', 'includedDays', ...period],
  [MONTH]: ['subType', 'includedMonths', ...period],
  [MONTH_CALENDAR_DAY]: ['subType', 'includedMonths', 'calendarDays', ...period],
  [MONTH_DAY_OF_WEEK]: ['subType', 'includedMonths', 'includedDays', 'includedWeeks', ...period],
}

const choices = (labels: Record<string, string>) => Object.entries(labels).map(([value, label]) => ({ value, label }))
/**
 * The name is both the stored value and the shown text, so the options hold names like "Monday"
 * until the schedule is written. What is passed as more comes last and can replace a default.
 */
const oneOf = (names: readonly string[], more: object = {}) => ({
  inputType: 'InputDropDown',
  type: 'string',
  data: names.map((name) => ({ name })),
  valueName: 'name',
  displayValueName: 'name',
  clearable: true,
  ...more,
})

const types = {
  [NOW]: 'Now',
  [ONCE]: 'Once',
  [HOUR]: 'Hourly',
  [DAY]: 'Daily',
  [WEEK]: 'Weekly',
  [MONTH]: 'Monthly',
}
const subTypes = {
  [DAY]: { [DAY_INTERVAL]: 'Every # Days', [DAY_SPECIFIC]: 'Specific Days' },
  [MONTH]: { [MONTH_CALENDAR_DAY]: 'Calendar Day', [MONTH_DAY_OF_WEEK]: 'nth Week/Day' },
}

/**
 * Depends on the type, the subtype and the start, so it has to be built again when one of them
 * changes. The end may fall on the day of the start: a start on 2026-12-20 by the local clock
 * allows "2026-12-20" and refuses the day before.
 */
export function scheduleForm({ type, subType, startDate }: ScheduleOptions): KnownForm {
  const [unit, most] = type === WEEK ? ['Weeks', 51] : ['Days', 6]
  // Must agree with the details below: DAY_SPECIFIC sends a list of days, the others that ask for
  // a day send a single number.
  const hasSeveralDays = subType === DAY_SPECIFIC
  const fields: Record<string, KnownField> = {
    type: { title: 'Schedule Type', inputType: 'InputRadioGroup', options: choices(types) },
    subType: {
      title: 'When should this run?',
      inputType: 'InputRadioGroup',
      options: choices(subTypes[type === MONTH ? MONTH : DAY]),
    },
    time: {
      title: 'Repeat every',
      inputType: 'InputHoursMinutes',
      validationRules: [rule(constants.RuleOperators.DOES_NOT_EQUAL, '0:00')],
    },
    interval: {
      title: `Every # ${unit}`,
      inputType: 'InputNumber',
      format: 'n0',
      validationRules: [rule(MINIMUM, 1), rule(MAXIMUM, most), rule(MAXIMUM_DECIMAL_PLACES, 0)],
    },
    includedMonths: { title: 'Select Months', ...oneOf(Object.values(Months), { multiple: true }) },
    calendarDays: { title: 'Calendar Days', inputType: 'InputText', placeholder: 'e.g. "1, 3-5"' },
    includedDays: {
      title: hasSeveralDays ? 'Select Days' : 'Day of Week',
      ...oneOf(DayOfWeek, { multiple: hasSeveralDays }),
    },
    includedWeeks: { title: 'Select Week', ...oneOf(Object.values(WeekOfMonth)), isOptional: true },
    startDate: { title: type === ONCE ? 'Schedule' : 'Start', inputType: 'InputDateTime', format: 'g' },
    endDate: {
      title: 'End',
      inputType: 'InputDate',
      format: 'd',
      isOptional: true,
      validationRules: startDate ? [rule(DATE_MINIMUM, localDateTimeText(startDate).slice(0, 10))] : [],
    },
  }
  // DAY without a subtype shows the type, the subtype and the period; once DAY_INTERVAL is chosen,
  // the interval joins them.
  const shown = ['type', ...(asked[subType ?? type] ?? [])]
  // Fields that aren't asked for stay in the form but hidden, and don't keep it from being filled
  // in: a ONCE schedule is complete while its time is null.
  const ruled = Object.entries(fields).map(([name, field]) => [name, { ...field, hidden: !shown.includes(name) }])
  return formOf('report-schedule', Object.fromEntries(ruled))
}

/**
 * The position in DayOfWeek, which gives 0 for Sunday and 5 for Friday. Null or an unknown name
 * gives -1.
 */
const dayNumber = (name: unknown) => DayOfWeek.findIndex((day) => day === name)

/** What the service keeps of a schedule beside its period, by its type or subtype. */
const details: Record<string, ((options: ScheduleOptions) => object) | undefined> = {
  // "1:30" becomes 1 and 30. Without a time both are 0, since Number('') is 0 and the missing
  // minutes fall back to 0.
  [HOUR]({ time }) {
    const [hours, minutes] = (time ?? '').split(':')
    return { Hours: Number(hours ?? 0), Minutes: Number(minutes ?? 0) }
  },
  [DAY_INTERVAL]: ({ interval }) => ({ Interval: Number(interval) }),
  // Takes a list, one name or null alike: Sunday and Saturday become [0, 6], and null becomes an
  // empty list.
  [DAY_SPECIFIC]: ({ includedDays }) => ({ IncludedDays: [includedDays ?? []].flat().map(dayNumber) }),
  [WEEK]: ({ interval, includedDays }) => ({ Interval: Number(interval), IncludedDays: dayNumber(includedDays) }),
  [MONTH_CALENDAR_DAY]: ({ includedMonths, calendarDays }) => ({
    IncludedMonths: includedMonths,
    CalendarDays: calendarDays,
  }),
  // The week is optional. Undefined makes JSON.stringify leave the key out, where null would be
  // written.
  [MONTH_DAY_OF_WEEK]: ({ includedMonths, includedWeeks, includedDays }) => ({
    IncludedMonths: includedMonths,
    WeekOfMonth: includedWeeks ?? undefined,
    DayOfWeek: dayNumber(includedDays),
  }),
}

/** The schedule as JSON text, in which the service expects its type first. */
export function scheduleText(options: ScheduleOptions) {
  const { type, subType, startDate, endDate } = options
  const name = subType ?? type
  // Keys are written in the order they have here, so the type must stay on top. The start becomes
  // UTC text through the date's own toJSON. Spreading false or undefined adds nothing: ONCE gets
  // no EndDate at all, and a type without details gets no further keys.
  return JSON.stringify({
    $type: `VantrelSystems.Schedules.ScheduleTypes.${name}, Schedules`,
    StartDate: startDate,
    ...(type !== ONCE && { EndDate: endDate || null }),
    ...details[name]?.(options),
  })
}
