/*
 * Follows an asset's record through its status, its drivers, its weekly hours and what a
 * technician may see of it. The tests sign in, open the asset and bring up one of its blocks,
 * whose entries open on pages of their own; Back then returns to the asset, where the block has to
 * be shown again. Locators taken before such a trip keep working, since they are looked up anew at
 * each use.
 */
import type { Page } from '@playwright/test'
import { expect, openRecord, save, saveRecord, showBlock, test } from './client'
import { showAssetSummary } from './assetSummary'
import { enterReading } from './enterReading'

/**
 * Picking a status such as “Closed” opens a second list by itself, so the disposition is clicked
 * without opening a box first. The exact names keep “Active” from matching “Inactive”.
 */
async function setStatus(page: Page, status: string, disposition?: string) {
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: status, exact: true }).click()
  if (disposition) await page.getByRole('option', { name: disposition, exact: true }).click()
}

test('an asset leaves the fleet once its last work is closed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '1101')
  await setStatus(page, 'Inactive')
  await save(page)
  await expect(page.getByText('Before this Asset can be set to Inactive')).toBeVisible()
  // The refusal links to the work that is in the way, so the test needs no number of its own for
  // it.
  const request = page.getByRole('alert').getByRole('link')
  const address = await request.getAttribute('href')

  // The attribute comes as it is written in the page, without the origin, so a slash is put before
  // it.
  const colleague = await client.invite('Theo', `/${address}`)
  await setStatus(colleague, 'Closed', 'Not Needed')
  await save(colleague)
  await expect(colleague.getByText('Saved successfully')).toBeVisible()

  // Nothing is entered again: the form still holds “Inactive” and goes through now that the work
  // is closed.
  await saveRecord(page)
  await expect(request).toBeHidden()
  await page.reload()
  await expect(page.getByRole('combobox', { name: 'Status', exact: true })).toHaveText('Inactive')
})

test('a driver takes an asset and hands it back, and its meter is read both times', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2203')
  const drivers = await showBlock(page, 'Drivers')
  await drivers.getByRole('button', { name: 'Add Driver Assignment' }).click()
  await page.getByRole('combobox', { name: 'Driver' }).click()
  await page.getByRole('option', { name: 'Theo Lindqvist' }).click()
  await page.getByLabel('Start Time').fill('2026-03-05T08:00')

  const meters = page.getByRole('region', { name: 'Asset Meters' })
  await enterReading(meters, 'Update Meter Reading', 900000)
  await expect(meters).toContainText('Current Reading: 900000')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()

  await showBlock(page, 'Drivers')
  await drivers.getByRole('link').filter({ hasText: 'Theo' }).click()
  // With the assignment still open there is nothing to read yet. The meters only come up once a
  // valid stop time is entered.
  await expect(page.getByLabel('Stop Time')).toBeVisible()
  await expect(meters).toBeHidden()
  // The same minute as the start is refused too, so the stop has to be later, and the meters stay
  // hidden.
  await page.getByLabel('Stop Time').fill('2026-03-05T08:00')
  await expect(page.getByText('Stop Time cannot be before Start Time')).toBeVisible()
  await expect(meters).toBeHidden()
  await page.getByLabel('Stop Time').fill('2026-03-05T16:00')
  await expect(page.getByText('Stop Time cannot be before Start Time')).toBeHidden()
  // 40 more than at the start, so the second reading cannot be mistaken for the first.
  await enterReading(meters, 'Update Meter Reading', 900040)
  await expect(meters).toContainText('Current Reading: 900040')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()
  await showBlock(page, 'Drivers')
  await expect(drivers.getByRole('link').filter({ hasText: 'Theo' })).toContainText('4:00 PM')
})

test('the summary of a row names those who have driven its asset', async ({ page, client, isMobile }) => {
  await showAssetSummary({ page, client, isMobile })
  const history = page.getByRole('region', { name: 'Driver History' })
  // Two entries are shown at first, and “more” brings the list to four.
  await expect(history.getByRole('listitem')).toHaveCount(2)
  await history.getByRole('button', { name: 'more' }).click()
  await expect(history.getByRole('listitem')).toHaveCount(4)
  await history.getByRole('link', { name: 'Carver, Ben' }).first().click()
  await expect(page.getByLabel('Last Name')).toHaveValue('Carver')
})

test('the hours of the week are added to an asset and changed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '1101')
  const hours = await showBlock(page, 'Operational Hours')
  await hours.getByRole('button', { name: 'Add Operational Hour' }).click()
  await page.getByLabel('Name').fill('Winter Shift')
  await page.getByRole('combobox', { name: 'Day' }).click()
  await page.getByRole('option', { name: 'Saturday' }).click()
  await page.getByLabel('Start').fill('06:00')
  await page.getByLabel('Hours').fill('4')

  // Only the creation fails. The call without arguments below lifts that again, and the same form
  // is then saved without being filled in anew.
  await client.behave({ fail: { 'assets/operationalhoursegments/create': 500 } })
  await save(page)
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()

  await showBlock(page, 'Operational Hours')
  const winter = hours.getByRole('link').filter({ hasText: 'Winter Shift' })
  await winter.click()
  await page.getByLabel('Name').fill('Snow Shift')
  await page.getByLabel('Start').fill('05:30')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()
  await showBlock(page, 'Operational Hours')
  await expect(hours.getByRole('link').filter({ hasText: 'Snow Shift' })).toContainText('05:30')
  // No entry bears the old name any more, so the segment was changed and not added a second time.
  await expect(winter).toBeHidden()
})

test('a technician reads what belongs to an asset, and finds nothing to change there', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Theo')
  await openRecord(page, 'Assets', '2203')
  for (const [list, text] of [
    ['Drivers', 'Dana'],
    ['Operational Hours', 'Monday'],
    ['Warranties', 'Two Years on Parts'],
  ]) {
    const rows = await showBlock(page, list)
    // The name matches in part, so “Add Driver Assignment” would be counted too.
    await expect(rows.getByRole('button', { name: 'Add' })).toHaveCount(0)
    await rows.getByRole('link').filter({ hasText: text }).first().click()
    const commands = page.getByRole('navigation', { name: 'Commands' })
    // Waiting for Export shows that the commands are there. Otherwise the missing Save would also
    // be confirmed on a page that has not been drawn yet.
    await expect(commands.getByRole('button', { name: 'Export' })).toBeVisible()
    await expect(commands.getByRole('button', { name: 'Save' })).toHaveCount(0)
    // Fields may be shown, but each input has to be read-only.
    await expect(page.locator('.screen-body input:not([readonly])')).toHaveCount(0)
    await page.getByRole('button', { name: 'Back' }).click()
  }
})
