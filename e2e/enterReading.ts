import type { Locator } from '@playwright/test'

/** A time as a date and time field takes it. */
export const daysAgo = (days: number) =>
  new Date(Date.now() - days * 86_400_000).toLocaleString('sv').slice(0, 16).replace(' ', 'T')
export const now = () => daysAgo(0)

/** Into the form of the only meter there. */
export async function enterReading(meters: Locator, field: string, reading: number) {
  await meters.getByLabel(field).fill(String(reading))
  await meters.getByLabel('Reading Time').fill(now())
  await meters.getByRole('button', { name: 'Add' }).click()
}
