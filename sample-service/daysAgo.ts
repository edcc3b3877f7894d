/** A working hour some days before today; below zero it lies ahead. */
export const daysAgo = (days: number, hour = 14) => {
  const day = new Date()
  day.setUTCDate(day.getUTCDate() - days)
  day.setUTCHours(hour, (days * 7) % 60, 0, 0)
  return day.toISOString()
}
