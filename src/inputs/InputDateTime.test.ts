/*
 * Checks how the date and date-time fields fill in new records, take what is typed and show what
 * is stored. InputDate writes texts such as 2026-03-05; InputDateTime writes Date objects or,
 * depending on returnType, texts. The clock stands still, with only Date being faked, so ticks and
 * promises run as usual. Several expected values hold only in a time zone well behind UTC, where
 * the fixed moment still belongs to the evening of March 5.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import InputDate from './InputDate.vue'
import InputDateTime from './InputDateTime.vue'
import { mountInput } from './mountInput.fixture'

/**
 * Nine seconds past the minute, so that it shows whether the date-time field cuts the seconds off.
 */
const now = new Date('2026-03-06T03:00:09.000Z')
const thisMinute = new Date('2026-03-06T03:00:00.000Z')
beforeEach(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))
// Otherwise the time zone set in the last table would stay for whatever runs next.
afterEach(() => void vi.unstubAllEnvs())

// The year 1 stands for no date. For InputDateTime, null is kept as a deliberate blank, while
// undefined gets the current minute. A moment one day short of 51 years ago is kept, and one a day
// older gives way to now.
it.each([
  [InputDate, now, ['2026-03-05']],
  [InputDate, '2026-03-05', []],
  [InputDate, '1/1/0001', [null]],
  [InputDateTime, undefined, [thisMinute]],
  [InputDateTime, null, []],
  [InputDateTime, new Date('0001-01-01T00:00:00Z'), [thisMinute]],
  [InputDateTime, new Date('1975-03-07T03:00:09Z'), [new Date('1975-03-07T03:00:00Z')]],
  [InputDateTime, new Date('1975-03-05T03:00:09Z'), [thisMinute]],
  // The second half past one of the night in which summer time ends.
  [InputDateTime, new Date('2026-11-01T07:30:09Z'), [new Date('2026-11-01T07:30:00Z')]],
])('fills in a new record: %#', (component, modelValue, expected) => {
  // Read without waiting for a tick, so the filling in has to happen while the field mounts.
  expect(mountInput(component, { modelValue }, true).written).toEqual(expected)
})

it.each([
  ['object', new Date('0002-03-05T08:30:00')],
  ['string', '0002-03-05T08:30:00'],
])('lets a year be typed digit by digit, and writes an emptied field as null (%s)', async (returnType, early) => {
  const { input, written } = mountInput(InputDateTime, { modelValue: null, returnType }, true)
  const field = input.get('input')
  await field.setValue('0002-03-05T08:30')
  // The year 0002 is what the field holds after the first digit of 2026. Were the text rewritten
  // now, the next digit would meet another year.
  expect(field.element.value).toBe('0002-03-05T08:30')
  await field.setValue('')
  expect(written).toEqual([early, null])
})

it.each([
  ['0024-02-29', '2024-02-29', false],
  ['0046-01-01', '2046-01-01', false],
  ['0047-01-01', '1947-01-01', false],
  ['0202-01-01', '0202-01-01', true],
  ['0002-01-01', '0002-01-01', true],
])('reads a year of two digits as people mean it, and marks an odd one: %s', async (typed, meant, isMarked) => {
  const { input, value } = mountInput(InputDate, { modelValue: null })
  const field = input.get('input')
  await field.setValue(typed)
  expect(input.find('.error-message').exists()).toBe(false)
  // Only leaving the field completes the year, as more digits may follow until then. With the
  // clock in 2026, 46 becomes 2046 but 47 becomes 1947.
  await field.trigger('focusout')
  expect([value.value, input.find('.error-message').exists()]).toEqual([meant, isMarked])
})

it.each([
  ['1/3/2027', '0027-12-20', true],
  ['1/15/2027', '2027-11-05', true],
  ['3/5/2027', '2027-03-05', false],
  ['01/03/27', '0027-01-03', false],
  // The month is corrected afterwards, or the year typed anew.
  ['1/3/2027⌫04/03/2027', '2027-04-03', false],
  ['03/05/20262027', '2027-03-05', false],
  // A click leads to the time, back into the date, or to the calendar.
  ['1/3/2027↖0800AM', '0027-12-20', true],
  ['01/03/2027↖02↖0800AM', '2027-01-02', false],
  ['3/↖04/05/2027', '2027-04-05', false],
  ['03/05/2027↖', '2027-03-09', false],
])('marks %s, which browsers take for %s: %s', async (keys, text, isMarked) => {
  const { input } = mountInput(InputDate, { modelValue: null })
  const field = input.get('input')
  // Goes through the keys one character at a time: ↖ is a click and ⌫ is Backspace. These events
  // do not change the value themselves; setValue then supplies what a browser would have made of
  // them, for the field to compare with the keys.
  for (const key of keys) {
    if (key === '↖') await field.trigger('click')
    else await field.trigger('keydown', { key: key === '⌫' ? 'Backspace' : key })
  }
  await field.setValue(text)
  // Whoever passes the field again has not mended it.
  for (let pass = 1; pass <= 2; pass++) await field.trigger('focusout')
  expect(input.find('.error-message').exists()).toBe(isMarked)

  await field.setValue('2027-06-07')
  expect(input.find('.error-message').exists()).toBe(false)
})

it('follows a later value', async () => {
  const { input, value } = mountInput(InputDate, { modelValue: '2026-03-05' })
  value.value = '2026-04-01'
  await nextTick()
  expect(input.get('input').element.value).toBe('2026-04-01')
})

it.each([
  // Summer time begins at midnight.
  ['Asia/Beirut', '2026-03-29', '2026-03-28T22:30:09Z', '2026-03-29T01:30'],
  ['America/Chicago', '2026-11-01', '2026-11-01T07:30:09Z', '2026-11-01T01:30'],
  ['Pacific/Kiritimati', '2026-01-01', '2025-12-31T10:00:00Z', '2026-01-01T00:00'],
  // Its clocks were some seconds off the whole minute.
  ['Europe/Paris', '1900-01-01', '1899-12-31T23:50:39Z', '1900-01-01T00:00'],
])('shows stored dates by the clocks of %s and leaves them as they are', (zone, day, instant, shown) => {
  // Has to come before mounting, since the field works out local times by the zone that is set.
  vi.stubEnv('TZ', zone)
  for (const [component, modelValue, text] of [
    [InputDate, day, day],
    [InputDateTime, new Date(instant), shown],
  ] as const) {
    const { input, written } = mountInput(component, { modelValue })
    expect(input.get('input').element.value).toBe(text)
    // InputDateTime shows no seconds, yet the nine in some of these moments must not be cut from
    // the record just by looking at it. In Beirut 22:30:09Z shows as 01:30, because the hour after
    // midnight is skipped.
    expect(written).toEqual([])
  }
})
