/*
 * Two browser tests take a part into a storeroom through a form whose steps are tabs. Before each,
 * Piotr signs in, opens the Small Parts Store and presses Add Part, so a test starts on an empty
 * form. The first walks through the tabs in one sitting and ends on a fresh form for the next
 * part. The second lets a save fail halfway and counts the create requests, to show that the retry
 * picks up where the first try stopped.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, save, test } from './client'

const step = (page: Page, name: string) => page.getByRole('tab', { name })
/**
 * The exact name matters: the stocking levels have labels such as "Minimum Quantity, March", which
 * a loose match on "Quantity" would find too.
 */
const quantity = (page: Page) => page.getByRole('textbox', { name: 'Quantity', exact: true })
const saved = (page: Page) => page.getByText('Saved successfully.')

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Storerooms', 'Small Parts Store')
  await page.getByRole('button', { name: 'Add Part' }).click()
})

test('a new part is taken into a storeroom in one go, and then the next', async ({ page }) => {
  await choose(page, 'Part', 'Oil Filter, Light Duty')
  await quantity(page).fill('12')
  // GL Account is still empty here, so this save has to be refused and the later steps stay shut.
  await save(page)
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  await expect(step(page, 'Barcodes')).toBeDisabled()
  await choose(page, 'GL Account', '5190 Inventory Shrinkage')
  await page.getByRole('switch', { name: 'Monthly Stocking Levels' }).click()
  await save(page)
  await expect(saved(page)).toBeVisible()

  await step(page, 'Part Stocking Levels').click()
  await page.getByLabel('Minimum Quantity, March').fill('4')
  await page.getByLabel('Maximum Quantity, March').fill('9')

  await step(page, 'GL Specifications').click()
  await choose(page, 'Fund', '510 Fleet Services')
  // Listening starts before the save, since a quick answer could otherwise be missed. The levels
  // were typed on another tab, and must be sent although GL Specifications is the one in view.
  const levels = page.waitForResponse(/partrestocklevels\/setmonthly/)
  await save(page)
  expect((await levels).ok()).toBe(true)

  await step(page, 'Inventory Locations').click()
  for (const place of ['Shelf B', 'Bin 2']) {
    await page.getByRole('button', { name: 'Add Location' }).click()
    await choose(page, 'Location', place)
    await page.getByRole('tabpanel').getByRole('button', { name: 'Save' }).click()
    await expect(page.getByRole('listitem').filter({ hasText: place })).toBeVisible()
  }

  await step(page, 'Barcodes').click()
  await page.getByRole('button', { name: 'Add Identifier' }).click()
  await page.getByRole('textbox', { name: 'Value' }).fill('SPS-0412')
  await choose(page, 'Identifier', 'Shelf Barcode')
  await expect(page.getByRole('listitem').filter({ hasText: 'SPS-0412' })).toBeVisible()

  await step(page, 'Part Stocking Levels').click()
  // This change is left unsaved on purpose, so that Add Another has something to ask about.
  await page.getByLabel('Maximum Quantity, March').fill('10')
  await page.getByRole('button', { name: 'Add Another' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Stay' }).click()
  await expect(page.getByLabel('Maximum Quantity, March')).toHaveValue('10')
  await save(page)
  await expect(saved(page)).toBeVisible()
  // With nothing left unsaved, the same button now leads straight to an empty form, where the
  // quantity is 0 and Barcodes is shut again.
  await page.getByRole('button', { name: 'Add Another' }).click()
  await expect(quantity(page)).toHaveValue('0')
  await expect(quantity(page)).toBeEditable()
  await expect(step(page, 'Barcodes')).toBeDisabled()
})

test('after a failure it goes on with the same stock record and the same movement', async ({ page, client }) => {
  const created: string[] = []
  page.on('request', (request) => {
    // For a path ending in inventory/partinventories/create this takes out "partinventories".
    // Other paths give no match, and the empty array leaves resource undefined.
    const [, resource] = /inventory\/(\w+)\/create$/.exec(new URL(request.url()).pathname) ?? []
    if (resource && request.method() === 'POST') created.push(resource)
  })
  await choose(page, 'Part', 'Battery, Light Duty')
  await quantity(page).fill('3.5')
  await choose(page, 'GL Account', '5190 Inventory Shrinkage')
  await save(page)
  await expect(page.getByText('is counted in whole numbers.')).toBeVisible()
  // The stock record exists by now, though the quantity of 3.5 was refused: the later steps are
  // open.
  await expect(step(page, 'Barcodes')).toBeEnabled()

  await quantity(page).fill('3')
  await client.behave({ delay: 300 })
  await page.getByRole('button', { name: 'Save' }).dblclick()
  await expect(saved(page)).toBeVisible()
  await client.behave()
  // This covers both saves and the double click: one stock record, then one movement. A retry that
  // began anew would list partinventories twice.
  expect(created).toEqual(['partinventories', 'inventorytransactionheaders'])

  await openRecord(page, 'Quantities on Hand', 'Battery, Light Duty', /Small Parts Store/)
  await expect(quantity(page)).toHaveValue('3')
})
