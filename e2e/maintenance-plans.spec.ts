/*
 * Sets up preventive maintenance in the browser: a repair is tied to a group of intervals, an
 * asset is given a PM, and readings move its status. The long test builds on itself, as the
 * interval saved first is updated, then judged by a new meter reading and at last replaced. In
 * between, the service is made to fail or to answer late, to see that entries survive an error and
 * that a double click saves once. Blocks found early are used again after the screen has changed,
 * since a locator looks anew on each use.
 */
import type { Page } from '@playwright/test'
import { choose, closeToasts, expect, openFromMenu, openRecord, showBlock, test } from './client'
import { showAssetSummary } from './assetSummary'
import { enterReading } from './enterReading'

const back = (page: Page) => page.getByRole('button', { name: 'Back' }).click()

test('a standard repair does the work of a group of PM intervals', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Standard Repairs')
  await page.getByRole('link').filter({ hasText: 'Oil Leak Repair' }).click()
  await page.getByRole('button', { name: 'Add PM Interval Group' }).click()
  await choose(page, 'PM Interval', 'Light Trucks')

  await client.behave({ fail: { 'maintenance/pmintervalgroups': 500 } })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  // The delay keeps the first save under way while the second click arrives, which is when a
  // second group could be added.
  await client.behave({ delay: 300 })
  await page.getByRole('button', { name: 'Save' }).dblclick()
  await client.behave()
  // Back where it was added, once.
  const group = page.getByRole('list', { name: 'PM Intervals' }).getByRole('listitem')
  // This expectation accepts a single element only, so two groups would fail it even with the
  // right text.
  await expect(group).toHaveText(/Light Trucks/)
  await group.click()
  await page.reload()
  await expect(page.getByRole('combobox', { name: 'PM Interval' })).toHaveText('Light Trucks (Truck Service)')
})

test('an asset follows a PM with all those above, and its readings say what is due', async ({ page, client }) => {
  // Triples the time allowed, as this test goes through many saves and screens.
  test.slow()
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2205')
  const status = await showBlock(page, 'PM Status')
  await expect(status).toContainText('No PMs assigned to this asset.')
  const pms = await showBlock(page, 'PMs')
  await pms.getByRole('button', { name: 'Add Asset PM' }).click()
  await choose(page, 'PM', 'Truck Service')
  await client.behave({ delay: 300 })
  // Without the exact name, "Save PM Interval" would match as well.
  await page.getByRole('button', { name: 'Save', exact: true }).dblclick()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await client.behave()

  await choose(page, 'PM Interval', 'Heavy Trucks')
  const save = page.getByRole('button', { name: 'Save PM Interval' })
  // Saving is refused until the chosen interval's metrics have their last date and reading, which
  // are entered next.
  await save.click()
  await expect(page.getByText('Not all Metrics have been entered.')).toBeVisible()
  await page.getByRole('button', { name: 'Oil and Filters' }).click()
  await expect(page.getByRole('combobox', { name: 'Meter' })).toHaveText('2205 Odometer')
  await page.getByLabel('Last Completed On').fill('2026-06-01')
  await page.getByLabel('Last Completed At').fill('33200')
  await client.behave({ fail: { 'maintenance/pmintervalassociations/create': 500 } })
  await save.click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  // The failed save must leave the entries unsaved but in place: going back asks first, and after
  // Stay the same values are saved without being typed again.
  await back(page)
  await page.getByRole('button', { name: 'Stay' }).click()
  await client.behave()
  await save.dblclick()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  // An old "Saved successfully" would satisfy the check after the next save before that save is
  // done.
  await closeToasts(page)
  // As the service has it now: the next Save changes it.
  const changed = page.waitForResponse(/pmintervalassociations\/\d+\/update/)
  // The first save created the interval; this one must go to an update address with a number in
  // it, so the page has to know the record it just made.
  await save.click()
  await changed
  await expect(page.getByText('Saved successfully')).toBeVisible()

  await back(page)
  await showBlock(page, 'PMs')
  // Only Truck Service was chosen, yet the two PMs above it are listed too.
  await expect(pms.getByRole('listitem')).toHaveText([/General Service/, /Safety Check/, /Truck Service/])
  await showBlock(page, 'PM Status')
  const service = status.getByRole('row').filter({ hasText: 'Truck Service' })
  await expect(service).toContainText('Coming Due')
  // The work was last done at 33,200, so this reading puts 14,400 behind it and turns Coming Due
  // into Due.
  await enterReading(await showBlock(page, 'Meter Readings'), 'Update Meter Reading', 47_600)
  // Only white space may stand between the PM's name and "Due", so "Coming Due" does not match.
  await expect(service).toHaveText(/Service\s*Due/)

  await pms.getByRole('link').filter({ hasText: 'Truck Service' }).click()
  await expect(page.getByRole('combobox', { name: 'PM Interval', exact: true })).toHaveText('Heavy Trucks')
  await choose(page, 'PM Interval', 'Light Trucks')
  await page.getByRole('button', { name: 'Oil Change' }).click()
  await page.getByLabel('Last Completed On').fill('2026-12-01')
  await page.getByLabel('Last Completed At').fill('47000')
  // Another interval takes the place of the saved one, so this save waits for a confirmation
  // before anything is reported as saved.
  await save.click()
  await expect(page.getByText('The old PM Interval will be removed.')).toBeVisible()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('combobox', { name: 'PM Interval', exact: true })).toHaveText('Light Trucks')
})

test('the summary of a row says how its asset stands with its PMs', async ({ page, client, isMobile }) => {
  await showAssetSummary({ page, client, isMobile })
  await expect(page.getByRole('region', { name: 'PM Status' })).toContainText('Safety Check')
})
