const months = new Map([
  ['year', 12],
  ['quarter', 3],
  ['month', 1],
])
const days = new Map([
  ['week', 7],
  ['day', 1],
])
const milliseconds = new Map([
  ['hour', 3_600_000],
  ['minute', 60_000],
  ['second', 1000],
  ['millisecond', 1],
])

const toWhole = (count: number) => Math.sign(count) * Math.round(Math.abs(count))

/** The same day so many months later, or the last one of a month that is too short for it. */
function addMonths(start: Date, count: number) {
  const month = start.getMonth() + count
  const lastDay = new Date(start.getFullYear(), month + 1, 0).getDate()
  const end = new Date(start)
  end.setMonth(month, Math.min(start.getDate(), lastDay))
  return end
}

function addDays(start: Date, count: number) {
  const end = new Date(start)
  end.setDate(start.getDate() + count)
  return end
}

/**
 * When something ends that lasts for 2 "Years" or 90 "Days". Months and days are those of the device's calendar, so that
 * it ends at the same hour, also across a change of the clocks. What is no measure of time lasts for no time.
 */
export function expirationDate(start: Date, count: number, measureName: string) {
  const unit = measureName.toLowerCase().replace(/s$/, '')
  const [inMonths, inDays] = [months.get(unit), days.get(unit)]
  if (inMonths) return addMonths(start, toWhole(count * inMonths))
  if (inDays) return addDays(start, toWhole(count * inDays))
  return new Date(start.getTime() + count * (milliseconds.get(unit) ?? 0))
}
