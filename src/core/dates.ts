import type { DataValue } from './types'

const timeWithoutZone = /[T ]\d{2}:\d{2}[\d:.]*$/

/** The instant that a date-time text names. The service leaves the zone away: its times are UTC. */
export function convertToDateObject(text: string) {
  return new Date(timeWithoutZone.test(text) ? `${text}Z` : text)
}

/** The text with its zone. In the conditions of queries, other than in records, a time without one is the device's own. */
export function withZone(text: string) {
  const time = timeWithoutZone.test(text) ? new Date(text) : undefined
  return time && !Number.isNaN(time.getTime()) ? time.toISOString() : text
}

/** The date that any value of a record names. A day without a time is that day in every zone. */
export function readDate(value: DataValue) {
  if (typeof value !== 'string') return new Date(value)
  return /^\d{4}-\d{2}-\d{2}$/.test(value) ? new Date(`${value}T00:00`) : convertToDateObject(value)
}

/** The device's clock at an instant, as date and time fields take it: "2024-03-05T08:07:09". */
export function localDateTimeText(date: Date) {
  // Not by the zone's offset: it comes in whole minutes, and clocks of old differed by seconds, too.
  const clock = new Date(date)
  clock.setUTCFullYear(date.getFullYear(), date.getMonth(), date.getDate())
  clock.setUTCHours(date.getHours(), date.getMinutes(), date.getSeconds())
  return convertToUtcDateTimeString(clock).slice(0, 19)
}

/** The instant in UTC as the service writes it, without a zone: "2024-03-05T14:07:09.045". */
export function convertToUtcDateTimeString(date: Date) {
  return date.toISOString().replace('Z', '')
}
