/*
 * Follows one spreadsheet import from end to end: a clerk maps the columns of a file to fields,
 * uploads it, and corrects the refused rows in two rounds until all five are booked. The helpers
 * cover the steps that recur: adding a mapping, waiting for an outcome, finding refused rows by
 * their reason and saving corrections. The page runs on a clock the test controls, so waiting for
 * the importer takes little real time.
 */
import type { Page } from '@playwright/test'
import { choose, closeToasts, expect, openFromMenu, test } from './client'

/**
 * Only S-1 can be booked as it stands. S-4 names an unknown vehicle and S-5 an unknown storeroom,
 * which are stage errors; S-2 and S-3 ask for more fuel than there is, which are import errors.
 */
const csv = `Vehicle,Day,Pump,Slip,Gallons
2203,01/04/2027,Fuel Island,S-1,40
2204,01/04/2027,Fuel Island,S-2,9000
2205,01/05/2027,Fuel Island,S-3,9500
9999,01/05/2027,Fuel Island,S-4,25
2201,01/06/2027,Fool Island,S-5,30
`

async function addMapping(page: Page, destination: string, source: string) {
  await page.getByRole('button', { name: 'Add Field Mapping' }).click()
  const editor = page.getByRole('region', { name: 'Add Field Mapping' })
  await choose(page, 'Destination Column Name', destination)
  await editor.getByLabel('Source Column Name').fill(source)
  // Only the date needs a format. With this one, 01/04/2027 is the fourth of January.
  if (destination === 'Transaction Date') await editor.getByLabel('Date Format').fill('MM/dd/yyyy')
  await editor.getByRole('button', { name: 'Save' }).click()
  // Handed back because a refused mapping leaves the editor open, and the caller then has to
  // cancel it.
  return editor
}

/** The importer is asked every ten seconds. */
async function waitForImport(page: Page, outcome: string) {
  const said = page.getByText(outcome).first()
  await expect(async () => {
    // Each try moves the page's clock on by one round of asking, then leaves 300 ms of real time
    // for the answer to show. This works only after the clock has been installed.
    await page.clock.fastForward(10_000)
    await expect(said).toBeVisible({ timeout: 300 })
  }).toPass({ intervals: [0] })
}

const correction = (page: Page, sheet: string, reason: string) =>
  page.getByRole('grid', { name: sheet }).getByRole('row').filter({ hasText: reason })

async function saveCorrections(page: Page) {
  await page.getByRole('navigation', { name: 'Correction commands' }).getByRole('button', { name: 'Save' }).click()
}

test('a clerk defines how a file is read, imports it, and corrects what is refused', async ({ page, client }) => {
  // Has to come before the page loads, so that its timers run on this clock from the start.
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Piotr')
  await openFromMenu(page, 'Fuel and Meter Spreadsheet')
  await page.getByRole('button', { name: 'Import' }).click()

  await page.getByRole('tab', { name: 'Import Definitions' }).click()
  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByLabel('Name', { exact: true }).fill('Pump Sheet')
  await choose(page, 'Default Site', 'North Depot')
  await choose(page, 'Default Person', 'Reyes, Dana')
  await page.getByRole('switch', { name: 'Default to In House?' }).click()
  await choose(page, 'Default Part Storeroom', 'Fuel Island')
  await page.getByRole('navigation', { name: 'Definition commands' }).getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Import Definition created.')).toBeVisible()
  await closeToasts(page)
  for (const [destination, source] of [
    ['Asset ID', 'Vehicle'],
    ['Transaction Date', 'Day'],
    ['Part Store Name', 'Pump'],
    ['Invoice Number', 'Slip'],
    ['Fuel Quantity', 'Gallons'],
  ]) {
    await addMapping(page, destination, source)
    // Waits until the mapping is in the table before the next editor is opened.
    await expect(page.getByRole('gridcell', { name: source, exact: true })).toBeVisible()
  }
  // Fuel Quantity already has Gallons as its source, so a second source is refused.
  const editor = await addMapping(page, 'Fuel Quantity', 'Liters')
  const refusal = page.locator('.toast').filter({ hasText: 'Mapping for "Liters" already exists' })
  // On a phone it lies over the editor's buttons.
  await refusal.getByRole('button', { name: 'Close' }).click()
  await editor.getByRole('button', { name: 'Cancel' }).click()

  await page.getByRole('tab', { name: 'Import Now' }).click()
  await choose(page, 'Import Definition', 'Pump Sheet')
  const file = page.locator('input[type=file]')
  await file.setInputFiles({ name: 'pump.txt', mimeType: 'text/plain', buffer: Buffer.from(csv) })
  await expect(page.getByText('File type must be CSV.')).toBeVisible()
  // The same bytes pass under another name and type, and the ending may be in capitals.
  await file.setInputFiles({ name: 'PUMP.CSV', mimeType: 'text/csv', buffer: Buffer.from(csv) })
  await client.behave({ fail: { 'importer/imports/getimportstatus': 500 } })
  await page.getByRole('navigation', { name: 'Import commands' }).getByRole('button', { name: 'Import' }).click()
  await expect(page.getByText('The service does not say how far it is.')).toBeVisible()
  await client.behave()
  // Leaves the tab while the import is still running; the result has to arrive all the same.
  await page.getByRole('tab', { name: 'Import Definitions' }).click()
  await waitForImport(page, 'Result: Complete with Errors')

  await correction(page, 'Stage Errors', '9999 is unknown.').getByRole('combobox').click()
  await page.getByRole('option', { name: '2202' }).click()
  await page.getByRole('tab', { name: 'Import Errors' }).click()
  // Two rows are refused for this reason, S-2 and S-3. Only the first is corrected now, so that
  // one is left for the second round.
  const quantity = correction(page, 'Import Errors', 'only has').first().getByLabel('Quantity')
  // This is no number, and its tab is out of sight when the corrections are saved.
  await quantity.fill('90 gal')
  await page.getByRole('tab', { name: 'Stage Errors' }).click()
  await saveCorrections(page)
  // The tab with the fault has opened.
  await quantity.fill('90')
  await saveCorrections(page)
  // Booked are S-1, S-4 with its new vehicle, and the row cut to 90. The storeroom of S-5 and the
  // other large quantity are still open.
  await waitForImport(page, '3 booked, 2 refused.')

  await page.getByTitle('Close').click()
  await expect(page.getByText('Leave the refused rows?')).toBeVisible()
  await page.getByRole('button', { name: 'Stay' }).click()
  await correction(page, 'Stage Errors', 'Fool Island is unknown.').getByRole('combobox').click()
  await page.getByRole('option', { name: 'Fuel Island' }).first().click()
  await page.getByRole('tab', { name: 'Import Errors' }).click()
  // Needs no first() any more: a second row with this reason would make the locator ambiguous and
  // fail the test.
  await correction(page, 'Import Errors', 'only has').getByLabel('Quantity').fill('95')
  await saveCorrections(page)
  await waitForImport(page, 'Complete 5 booked, 0 refused.')
  await expect(page.getByRole('dialog')).toBeHidden()
})
