/*
 * Browser tests of what a work order asks for and what it costs. One enters a missing meter
 * reading and sees the summary stop asking for it; the other lays the report out for print and
 * measures its tables.
 */
import { expect, openRecord, test } from './client'
import { enterReading } from './enterReading'

test('a manager takes the meter reading that a work order misses', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Orders', 'WO-1032')
  const summary = page.getByRole('region', { name: 'Summary' })
  const missing = summary.getByRole('button', { name: 'Missing required meter readings' })
  // The hint is a button that brings the block of readings into sight.
  await missing.click()
  const readings = page.locator('[data-title="Meter Readings"]')
  await expect(readings).toBeInViewport()

  await enterReading(readings, 'WO Meter Reading', 126_000)
  await expect(readings).toContainText(/Reading:\s*126000/)
  await expect(summary).toContainText('No costs to display')
  await expect(summary).toContainText('Open Tasks')
  await expect(missing).toBeHidden()
})

test('the report of a work order fits on letter paper with all its tables', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Order Reports', 'WO-1003')
  await expect(page.getByRole('region', { name: 'Work Order', exact: true })).toContainText('2200 Depot Road')
  const tables = page.getByRole('region', { name: 'Parts and Labor' }).getByRole('region')
  await expect(tables).toHaveCount(3)
  // The second of the three tables ends with its sum.
  await expect(tables.nth(1).getByRole('row').last()).toHaveText('Total $262.66')

  await page.emulateMedia({ media: 'print' })
  // Letter paper between the usual margins.
  await page.setViewportSize({ width: 739, height: 979 })
  for (const table of await tables.all()) {
    // The difference is how far the content reaches beyond its box: 760 pixels in a box of 739
    // would give 21, and be cut off on paper.
    expect(await table.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
  }
})
