/** When and where the person asks: "today" depends on both. */
export interface Clock {
  now: Date
  /** Writes the calendar day of an instant where the person is: "2026-03-05". */
  days: Intl.DateTimeFormat
  /** Writes also the time: "2026-03-05 08:07:09". */
  times: Intl.DateTimeFormat
}

export const createClock = (timeZone: string, now = new Date()): Clock => ({
  now,
  days: new Intl.DateTimeFormat('sv', { timeZone }),
  times: new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'medium' }),
})

const isDay = (value: unknown): value is string => typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value)

/** A time without a zone is meant in UTC. */
const instantOf = (value: unknown) => {
  const parts = typeof value === 'string' && /^(\d{4}-\d\d-\d\dT\d\d:\d\d[\d:.]*)(Z|[+-]\d\d:?\d\d)?$/.exec(value)
  const time = parts ? new Date(`${parts[1]}${parts[2] ?? 'Z'}`) : undefined
  return time && !Number.isNaN(time.getTime()) ? time : undefined
}

export const toUtc = (value: unknown) => instantOf(value)?.toISOString() ?? value

/** What a condition asks for: other than in records, a time without a zone is one by the person's clock. */
export const askedFor = (value: unknown, { times }: Pick<Clock, 'times'>): unknown => {
  if (Array.isArray(value)) return value.map((one) => askedFor(one, { times }))
  const time = instantOf(value)
  if (!time || /(Z|[+-]\d\d:?\d\d)$/.test(String(value))) return value
  // How far the clock is ahead of UTC. The second look is for the hours around a change to summer time.
  const ahead = (at: number) => Date.parse(`${times.format(at).replace(' ', 'T')}Z`) - at
  const about = time.getTime() - ahead(time.getTime())
  return new Date(time.getTime() - ahead(about)).toISOString()
}

/** The calendar day of an instant where the person is. */
export const dayIn = (value: unknown, { days }: Clock) => {
  const time = instantOf(value)
  return time ? days.format(time) : value
}

const texts = new Intl.Collator('en', { numeric: true, sensitivity: 'accent' })
export const isNothing = (value: unknown) => value === null || value === undefined
const isEmpty = (value: unknown) => isNothing(value) || value === ''

/** For putting in order: nothing comes first, numbers inside texts count as numbers. */
export const compare = (one: unknown, other: unknown, clock: Clock): number => {
  if (isNothing(one) || isNothing(other)) return Number(isNothing(other)) - Number(isNothing(one))
  if (isDay(one) || isDay(other)) return texts.compare(String(dayIn(one, clock)), String(dayIn(other, clock)))
  if (typeof one === 'number' || typeof other === 'number') {
    const difference = Number(one) - Number(other)
    if (!Number.isNaN(difference)) return difference
  }
  return texts.compare(String(toUtc(one)), String(toUtc(other)))
}

const lower = (value: unknown) => (isNothing(value) ? '' : String(value).toLowerCase())

/** 5 equals "5", and an instant equals the calendar day on which it lies. */
const equals = (value: unknown, wanted: unknown, clock: Clock) => {
  const hasDay = isDay(value) || isDay(wanted)
  const plain = (one: unknown) => lower(hasDay ? dayIn(one, clock) : toUtc(one))
  return isNothing(value) === isNothing(wanted) && plain(value) === plain(wanted)
}

type Operator = (value: unknown, wanted: unknown, clock: Clock) => boolean

/** A value that is not filled in must not let every row through. */
const needsValue =
  (operator: Operator): Operator =>
  (value, wanted, clock) =>
    !isEmpty(wanted) && operator(value, wanted, clock)

/** Every text contains an empty one, though. */
const textual =
  (holds: (text: string, wanted: string) => boolean): Operator =>
  (value, wanted) =>
    !isNothing(wanted) && holds(lower(value), lower(wanted))

const ordered = (holds: (difference: number) => boolean) =>
  needsValue((value, wanted, clock) => !isNothing(value) && holds(compare(value, wanted, clock)))

/** Days, months and years are compared as the beginnings of "2026-03-05". */
const calendar = ({ now, days }: Clock) => {
  const today = days.format(now)
  const shift = (months: number, days = 0) => {
    const [year, month, day] = today.split('-').map(Number)
    return new Date(Date.UTC(year, month - 1 + months, months ? 1 : day + days)).toISOString().slice(0, 10)
  }
  return { day: today, month: today.slice(0, 7), year: today.slice(0, 4), shift }
}
type Calendar = ReturnType<typeof calendar>

const dated =
  (holds: (day: string, now: Calendar, wanted: string) => boolean): Operator =>
  (value, wanted, clock) => {
    const day = dayIn(value, clock)
    return isDay(day) && holds(day, calendar(clock), String(dayIn(wanted, clock)))
  }
const datedBy = (holds: Parameters<typeof dated>[0]) => needsValue(dated(holds))
const monthOf = ({ year }: Calendar, wanted: string) => `${year}-${wanted.padStart(2, '0')}`

/** What each operator of a query means. */
export const operators: Record<string, Operator> = {
  eq: equals,
  neq: (value, wanted, clock) => !equals(value, wanted, clock),
  contains: textual((text, wanted) => text.includes(wanted)),
  doesnotcontain: textual((text, wanted) => !text.includes(wanted)),
  startswith: textual((text, wanted) => text.startsWith(wanted)),
  endswith: textual((text, wanted) => text.endsWith(wanted)),
  in: (value, wanted, clock) =>
    (Array.isArray(wanted) ? wanted : String(wanted ?? '').split(',')).some((one) =>
      equals(value, typeof one === 'string' ? one.trim() : one, clock),
    ),
  isempty: isEmpty,
  isnotempty: (value) => !isEmpty(value),
  isnull: isNothing,
  isnotnull: (value) => !isNothing(value),
  gt: ordered((difference) => difference > 0),
  lt: ordered((difference) => difference < 0),
  gte: ordered((difference) => difference >= 0),
  lte: ordered((difference) => difference <= 0),
  asoftoday: dated((day, now) => day <= now.day),
  asoflastmonth: dated((day, now) => day < now.month),
  asoflastyear: dated((day, now) => day < now.year),
  asofdate: datedBy((day, _, wanted) => day <= wanted),
  asofmonth: datedBy((day, now, wanted) => day.slice(0, 7) <= monthOf(now, wanted)),
  asofyear: datedBy((day, _, wanted) => day.slice(0, 4) <= wanted),
  ytd: dated((day, now) => day >= now.year && day <= now.day),
  mtd: dated((day, now) => day >= now.month && day <= now.day),
  currentyear: dated((day, now) => day.startsWith(now.year)),
  currentmonth: dated((day, now) => day.startsWith(now.month)),
  currentyearnumber: (value, _, clock) => Number(value) === Number(calendar(clock).year),
  currentmonthnumber: (value, _, clock) => Number(value) === Number(calendar(clock).month.slice(5)),
  lastyear: dated((day, now) => Number(day.slice(0, 4)) === Number(now.year) - 1),
  lastmonth: dated((day, now) => day.startsWith(now.shift(-1).slice(0, 7))),
  lastweek: dated((day, now) => {
    const weekday = new Date(now.day).getUTCDay()
    return day >= now.shift(0, -weekday - 7) && day < now.shift(0, -weekday)
  }),
  year: datedBy((day, _, wanted) => day.startsWith(wanted)),
  month: datedBy((day, now, wanted) => day.startsWith(monthOf(now, wanted))),
}
