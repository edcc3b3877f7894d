const timeWithoutZone = /[T ]\d{2}:\d{2}[\d:.]*$/

/** The instant that a date-time text names. The service leaves the zone away: its times are UTC. */
export function convertToDateObject(text: string) {
  return new Date(timeWithoutZone.test(text) ? `${text}Z` : text)
}

/** The instant in UTC as the service writes it, without a zone: "2024-03-05T14:07:09.045". */
export function convertToUtcDateTimeString(date: Date) {
  return date.toISOString().replace('Z', '')
}

export function addMinutes(minutes: number, date = new Date()) {
  return new Date(date.getTime() + minutes * 60_000)
}
