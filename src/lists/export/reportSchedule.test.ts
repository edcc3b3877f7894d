import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { isFilledIn } from '../../screens/form/formOf'
import { scheduleForm, type ScheduleOptions, scheduleOf, scheduleText } from './reportSchedule'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: new Date('2026-12-20T11:37:14Z') })
})

const until = { endDate: '2027-03-01' }
const begins = { StartDate: '2026-12-20T11:37:14.000Z' }
const open = { ...begins, EndDate: null }

// Each lacks something before its last choice.
it.each<[type: string, chosen: Partial<ScheduleOptions>, last: Partial<ScheduleOptions>, name: string, sent: object]>([
  [
    'OnceSchedule',
    { startDate: null },
    { startDate: new Date('2027-01-02T08:00Z') },
    'OnceSchedule',
    { StartDate: '2027-01-02T08:00:00.000Z' },
  ],
  ['HourSchedule', { time: '0:00' }, { time: '1:30' }, 'HourSchedule', { ...open, Hours: 1, Minutes: 30 }],
  [
    'DaySchedule',
    { subType: 'DayIntervalSchedule', interval: 7 },
    { interval: 6 },
    'DayIntervalSchedule',
    { ...open, Interval: 6 },
  ],
  [
    'DaySchedule',
    { subType: 'DaySpecificSchedule', includedDays: [] },
    { includedDays: ['Sunday', 'Saturday'] },
    'DaySpecificSchedule',
    { ...open, IncludedDays: [0, 6] },
  ],
  [
    'WeekSchedule',
    { interval: 2 },
    { includedDays: 'Monday', ...until },
    'WeekSchedule',
    { ...begins, EndDate: '2027-03-01', Interval: 2, IncludedDays: 1 },
  ],
  [
    'MonthSchedule',
    { subType: 'MonthCalendarDaysSchedule', calendarDays: '1, 3-5' },
    { includedMonths: ['Jan', 'Dec'] },
    'MonthCalendarDaysSchedule',
    { ...open, IncludedMonths: ['Jan', 'Dec'], CalendarDays: '1, 3-5' },
  ],
  [
    'MonthSchedule',
    { subType: 'MonthDayOfWeekSchedule', includedMonths: ['May'] },
    { includedDays: 'Sunday' },
    'MonthDayOfWeekSchedule',
    { ...open, IncludedMonths: ['May'], DayOfWeek: 0 },
  ],
  [
    'MonthSchedule',
    { includedMonths: ['May'] },
    { subType: 'MonthDayOfWeekSchedule', includedDays: 'Friday', includedWeeks: 'Last' },
    'MonthDayOfWeekSchedule',
    { ...open, IncludedMonths: ['May'], WeekOfMonth: 'Last', DayOfWeek: 5 },
  ],
])('%s with %o is sent only once it also has %o', (type, chosen, last, name, sent) => {
  const unfinished = { ...scheduleOf(type), ...chosen }
  expect(isFilledIn(scheduleForm(unfinished), unfinished)).toBe(false)

  const schedule = { ...unfinished, ...last }
  expect(isFilledIn(scheduleForm(schedule), schedule)).toBe(true)
  const $type = `VantrelSystems.Schedules.ScheduleTypes.${name}, Schedules`
  expect(scheduleText(schedule)).toBe(JSON.stringify({ $type, ...sent }))
})

it('must not end before it begins', () => {
  const daily = { ...scheduleOf('DaySchedule'), subType: 'DayIntervalSchedule', interval: 1 }
  const ends = (endDate: string) => isFilledIn(scheduleForm(daily), { ...daily, endDate })
  expect([ends('2026-12-19'), ends('2026-12-20')]).toEqual([false, true])
})
