import type { Locator } from '@playwright/test'

/** As a date and time field takes it. */
export const now = () => new Date().toLocaleString('sv').slice(0, 16).replace(' ', 'T')

/** Into the form of the only meter there. */
export async function enterReading(meters: Locator, field: string, reading: number) {
  await meters.getByLabel(field).fill(String(reading))
  await meters.getByLabel('Reading Time').fill(now())
  await meters.getByRole('button', { name: 'Add' }).click()
}
