/*
 * Types fuel and meter readings into a sheet row by row, as a clerk at a desk would, and checks
 * what is saved, refused or carried over from the row before. Every test starts signed in, with
 * the focus in the Asset field, because the typing helper sends its keys to whatever has the
 * focus. Two of the tests end by counting the rows of the usage list, which shows lost or doubled
 * records that the sheet itself might hide.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, test } from './client'

test.skip(({ isMobile }) => isMobile, 'Whole days are typed at a desk.')

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openFromMenu(page, 'Fuel and Meter Spreadsheet')
  await expect(page.getByRole('combobox', { name: 'Asset' })).toBeFocused()
})

/** As fast as the keyboard goes: each text in its field, and with Tab to the next. */
async function type(page: Page, ...texts: string[]) {
  for (const text of texts) {
    // An empty text types nothing, so its Tab passes over the field and leaves the value it
    // already has.
    await page.keyboard.type(text)
    await page.keyboard.press('Tab')
  }
}

/**
 * A row counts as saved only once it carries the success mark; one being typed or refused has
 * none.
 */
const savedRows = (page: Page) => page.getByRole('row').filter({ has: page.getByRole('img', { name: 'Success' }) })
const save = (page: Page) => page.getByRole('button', { name: 'Save' }).click()

test('a day’s sheet is typed with the keyboard alone, on a slow line, and nothing gets lost', async ({
  page,
  client,
}) => {
  // The keys are still far ahead of the answers.
  await client.behave({ delay: 150 })
  // Asset, date, site, in house, meter, reading, storeroom, fuel, quantity.
  await type(page, '2203', '', 'Harbor Street', '', '', '200000', 'Fuel', 'Diesel', '40')
  await page.keyboard.press('Enter')
  await expect(savedRows(page)).toHaveCount(1)
  // The cost was not typed: 40 at $3.08 gives $123.20. The short texts for storeroom and fuel have
  // found their full entries.
  await expect(savedRows(page)).toContainText(/2203.*Odometer.*200000.*Fuel Island.*Diesel, In House.*40.*\$123\.20/)

  // The next row begins at once: `expect` would look again only after half a second.
  const nextRow = () => page.waitForFunction(() => document.activeElement?.ariaLabel === 'Asset')
  // Seven more rows, in which only the reading and the quantity are typed, such as 200002 and 2.
  // Asset, site, storeroom and fuel have to come from the row before.
  for (let row = 2; row <= 8; row++) {
    await nextRow()
    await type(page, '', '', '', '', '', String(200_000 + row), '', '', String(row))
    await page.keyboard.press('Enter')
    await expect(page.getByRole('gridcell', { name: String(200_000 + row), exact: true })).toBeVisible()
  }
  await nextRow()
  // Only the part after the # changes, so the page is not loaded anew and a save still under way
  // can finish.
  await page.goto('/#/mobile/cards/fluid-usage-list')
  // The eight rows come on top of 125. The next test adds a single usage and expects 126.
  await expect(page.getByRole('status').filter({ hasText: '133 rows' })).toBeVisible()
})

test('a reading alone, fuel from a vendor, and a row that is refused and mended', async ({ page, client }) => {
  const reading = page.getByLabel('Reading', { exact: true })
  await choose(page, 'Asset', '2203')
  await expect(page.getByRole('combobox', { name: 'Meter' })).toHaveText('Odometer')
  await reading.fill('10')
  await save(page)
  const suspect = 'The meter reading of 10 was not valid and was marked suspect.'
  await expect(page.getByRole('img', { name: suspect })).toBeVisible()

  await choose(page, 'Site', 'Harbor Street Yard')
  await page.getByRole('switch', { name: 'In House' }).click()
  await choose(page, 'Vendor Store', 'Tollgate Harbor')
  await choose(page, 'Fuel', 'D-1244')
  await page.getByLabel('Quantity').fill('20')
  await save(page)
  // Fuel from a vendor has no cost worked out for it, so the row is refused until a total is
  // typed.
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  await page.getByLabel('Total Cost').fill('78')
  await reading.fill('200000')
  // Only the call that stores the reading fails, so the row is left half done at most.
  await client.behave({ fail: { 'assets/meterreadings/createmeterreading': 500 } })
  await save(page)
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  // The quantity changes between the failed save and the next, so the list can show which one was
  // kept: a single usage with 21, and none with 20.
  await page.getByLabel('Quantity').fill('21')
  await save(page)
  await expect(savedRows(page)).toContainText(/200000.*Tollgate Harbor.*21.*\$78\.00/)

  await page.goto('/#/mobile/cards/fluid-usage-list')
  // One usage in all, whatever has failed.
  await expect(page.getByRole('status').filter({ hasText: '126 rows' })).toBeVisible()
  await expect(page.getByRole('row').filter({ hasText: /2203.*Diesel.*21.*\$78\.00.*Tollgate Harbor/ })).toBeVisible()
})

test('a vehicle that can’t be found is not taken for the one of the row before', async ({ page }) => {
  const asset = page.getByRole('combobox', { name: 'Asset' })
  // The texts fill the first six fields up to the reading; the four empty ones keep what is there.
  const typeReading = async (vehicle: string, reading: string) => {
    await type(page, vehicle, '', '', '', '', reading)
    await save(page)
  }
  await typeReading('2203', '200000,5')
  // The comma was taken as a decimal sign, not as a separator of thousands.
  await expect(savedRows(page)).toContainText(/2203.*200000\.5/)
  await expect(asset).toBeFocused()
  await typeReading('2234', '200001')
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  // The unknown number stays in the field. Falling back to 2203 would book the reading on the
  // wrong vehicle.
  await expect(asset).toHaveText('2234')

  // Escape gives up the search and brings back the asset carried over from the row before.
  await asset.press('Escape')
  await expect(asset).toHaveText(/2203/)
  // A scanner types, and presses Enter. What was typed for the wrong vehicle stays.
  await page.keyboard.type('2234')
  await page.getByRole('combobox', { name: 'Search' }).press('Enter')
  await expect(page.getByText('Nothing found. Try another word.')).toBeVisible()
  await page.keyboard.type('2204')
  await page.keyboard.press('Enter')
  await expect(asset).toHaveText(/2204/)
  await save(page)
  await expect(savedRows(page).last()).toContainText(/2204.*Odometer.*200001/)
})
