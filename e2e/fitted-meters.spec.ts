/*
 * Three tests of meters: one follows a meter on an asset from its first reading through a
 * correction to a new device, one adds a reading straight from a list, and one checks which
 * measures a new meter lets the user set. The first is a single story in which every figure rests
 * on the steps before it. Its dates have to run forward too, with the first reading two days ago
 * and the change of device one day ago.
 */
import { choose, expect, openFromMenu, save, saveRecord, showBlock, test } from './client'
import { daysAgo } from './enterReading'

test('a meter is fitted with its first reading, corrected, and goes on counting with another device', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Assets')
  await page.getByRole('list', { name: 'Assets' }).getByRole('link', { name: /1101/ }).click()

  await showBlock(page, 'Fitted Meters')
  await page.getByRole('button', { name: 'Add Meter Association' }).click()
  await choose(page, 'Meter', 'Hours')
  await page.getByLabel('Reading', { exact: true }).fill('100')
  await page.getByLabel('Reading Date/Time').fill(daysAgo(2))
  await saveRecord(page)

  await showBlock(page, 'Fitted Meters')
  await page.getByRole('link', { name: /Hours/ }).click()
  await expect(page.getByLabel('Reading', { exact: true })).toHaveValue('100')
  await page.getByLabel('Reading', { exact: true }).fill('120')
  await save(page)

  await showBlock(page, 'Meter Readings')
  const hours = page.getByRole('region', { name: 'Hours' })
  // The correction has replaced the 100. Had it been counted as a further reading, the two totals
  // could differ.
  await expect(hours).toContainText(/Current Reading:\s*120.*Life Total:\s*120/)
  await hours.getByRole('button', { name: 'Replace Device' }).click()
  const change = page.getByRole('dialog', { name: 'Replace Device' })
  await change.getByLabel('Date/Time Changed').fill(daysAgo(1))
  await change.getByLabel('Final Meter Reading').fill('110')
  await change.getByLabel('New Meter Reading').fill('5')
  await change.getByRole('button', { name: 'Save' }).click()
  // 110 lies below the last reading of 120, so the dialog stays open. The date and the new reading
  // are kept, and only the final reading is filled in again.
  await expect(page.getByText('Final Meter Reading must not be less than 120.')).toBeVisible()
  await change.getByLabel('Final Meter Reading').fill('150')
  await change.getByRole('button', { name: 'Save' }).click()
  await expect(change).toBeHidden()
  // The new device starts at 5 while the life total keeps the 150 reached by the old one. The
  // starting 5 is not added, so 155 would be wrong.
  await expect(hours).toContainText(/Current Reading:\s*5.*Life Total:\s*150/)

  await hours.getByRole('button', { name: 'History' }).click()
  // The array allows exactly these three, in this order. The replacement has left two readings,
  // 150 and 5, and the 100 is gone because it was changed to 120.
  await expect(page.getByRole('list', { name: 'Meter Readings' }).getByRole('link')).toHaveText([
    /Hours150/,
    /Hours5/,
    /Hours120/,
  ])
})

test('a reading is added from the row of an asset', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/assets-list')
  await client.signIn('Maya')
  await page.getByRole('button', { name: 'Add Meter Reading' }).first().click()
  const beside = page.getByRole('dialog', { name: 'Add Meter Reading' })
  await beside.getByLabel('Update Meter Reading').fill('400000')
  await beside.getByLabel('Reading Time').fill(daysAgo(0))
  await beside.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Meter Reading, 400000, saved successfully.')).toBeVisible()
  await expect(beside).toBeHidden()
})

test('the type of a meter decides which of its measures can be set', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Meters')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  const imperial = page.getByRole('combobox', { name: 'Imperial Measure' })
  const metric = page.getByRole('combobox', { name: 'Metric Measure' })
  await expect(imperial).toHaveAttribute('aria-readonly', 'true')
  await page.getByLabel('Name').fill('Hub Meter')
  await choose(page, 'Method', 'Cumulative')
  await choose(page, 'Type', 'Odometer')
  await choose(page, 'Metric Measure', 'Kilometers')
  // Choosing the type has not opened the imperial measure, so the record must be saved without one
  // being chosen.
  await expect(imperial).toHaveAttribute('aria-readonly', 'true')
  await expect(metric).not.toHaveAttribute('aria-readonly', 'true')
  await saveRecord(page)
})
