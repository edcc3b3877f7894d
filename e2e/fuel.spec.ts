/*
 * Tests of fuel and fluid usages entered one at a time: a driver records a fill-up and corrects
 * it, adds purchases made on the road, and a manager corrects and deletes usages beside their
 * list. All of them work on asset 2203, which is reached from a list of assets or found as a row
 * among the usages. Fuel from the own storeroom gets its cost worked out, while a purchase from a
 * vendor has its total typed in.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, save, saveRecord, showBlock, test } from './client'

const openAsset = async (page: Page) => {
  await openFromMenu(page, 'My Assets')
  await page.getByRole('list', { name: 'My Assets' }).getByRole('link', { name: '2203' }).click()
}

async function addFromRow(page: Page, kind: 'FUEL' | 'FLUID', vendorStore: string, part: string) {
  // Works only on a screen that lists the assets, so a caller has to be back there before using it
  // again.
  const row = page.getByRole('listitem').filter({ hasText: '2203' })
  await row.getByRole('button', { name: 'Add Fuel' }).click()
  await page.getByRole('button', { name: kind, exact: true }).click()
  await page.getByRole('switch', { name: 'In House' }).click()
  await choose(page, 'Vendor Store', vendorStore)
  await choose(page, 'Part', part)
  await page.getByLabel('Quantity').fill('2')
  await page.getByLabel('Total Cost').fill('35.50')
  // Does not wait for a success, because one caller expects the save to be refused.
  await save(page)
}

test('a driver fills up her truck, reads its meter, and corrects the quantity afterwards', async ({
  page,
  client,
  isMobile,
}) => {
  await page.goto('/')
  await client.signIn('Dana')
  await openAsset(page)
  const fuel = await showBlock(page, 'Fuel Usage')
  await fuel.getByRole('button', { name: 'Add' }).click()
  // On phones the focus is not checked, as the form need not take it there.
  if (!isMobile) await expect(page.getByLabel('Date', { exact: true })).toBeFocused()
  await choose(page, 'Storeroom', 'Fuel Island North Depot')
  await choose(page, 'Part', 'Diesel, In House')
  await page.getByLabel('Quantity').fill('40')
  // Worked out from the quantity: 40 at $3.08 each.
  await expect(page.getByLabel('Total Cost')).toHaveValue('$123.20')
  await page.getByLabel('Update Meter Reading').fill('200000')
  await saveRecord(page)

  // The word boundaries keep 140 or 400 from passing as 40.
  const used = (await showBlock(page, 'Fuel Usage')).getByRole('link', { name: /D-10.*\b40\b.*Gallon/ })
  await used.click()
  const reading = page.getByRole('region', { name: 'Odometer Reading' })
  // The reading was entered together with the usage, and has to come up again in the usage's own
  // record.
  await expect(reading.getByLabel('Reading', { exact: true })).toHaveValue('200000')
  await page.getByLabel('Quantity').fill('42.5')
  await saveRecord(page)
  await expect((await showBlock(page, 'Fuel Usage')).getByRole('link', { name: /D-10.*42\.5.*Gallon/ })).toBeVisible()
})

test('she adds what she has bought on the road, each fluid in its own list and measure', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/my-assets')
  await client.signIn('Dana')
  await addFromRow(page, 'FUEL', 'Tollgate Highway 61', 'Diesel, In House')
  await expect(page.getByText('Stocked part Diesel, In House may not be used on an On-Road Fuel Usage.')).toBeVisible()
  // The refused form still holds input, so leaving it has to be confirmed. Without this the list
  // with the asset's row would not be in reach for the next purchase.
  await page.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Leave' }).click()

  await addFromRow(page, 'FLUID', 'Tollgate Highway 61', 'Engine Oil')
  await expect(page.getByText('Saved Successfully')).toBeVisible()
  await page.getByRole('list', { name: 'My Assets' }).getByRole('link', { name: '2203' }).click()
  const fluids = (await showBlock(page, 'Fluid Usage')).getByRole('link')
  // Exactly two fluids, each with its own unit. Counting the fuels as well shows if the oil or the
  // refused diesel had landed there.
  await expect(fluids).toHaveText([/EO-.*2.*Gallon/, /EF-10.*20.*Liter/])
  await expect((await showBlock(page, 'Fuel Usage')).getByRole('link')).toHaveCount(3)
})

test('a manager corrects usages beside their list, and deletes one', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Phones open a row as a screen of its own.')
  await page.goto('/#/mobile/cards/fluid-usage-list')
  await client.signIn('Maya')
  // Usages of earlier weeks are out of sight.
  const row = page.getByRole('row').filter({ hasText: /2203.*Diesel, In House/ })
  // The locator names vehicle and part but no quantity, so it still finds this row after each
  // correction and can show later that it is gone.
  await row.click()
  await expect(page.getByRole('region', { name: 'Odometer Reading' })).toBeVisible()
  // Two rounds on the same open record, so the second save has to build on the first. The costs
  // follow the quantity at $3.08 each: 50 gives $154.00 and 60 gives $184.80.
  for (const [quantity, cost] of [
    ['50', '$154.00'],
    ['60', '$184.80'],
  ]) {
    await page.getByLabel('Quantity').fill(quantity)
    await expect(page.getByLabel('Total Cost')).toHaveValue(cost)
    await saveRecord(page)
    await expect(row).toContainText(quantity)
  }
  const commands = page.getByRole('navigation', { name: 'Commands' })
  await commands.getByRole('button', { name: 'Delete' }).click()
  // The confirmation has a Delete button of its own, so the search is limited to the dialog.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Please click on an item from the list to the left.')).toBeVisible()
  await expect(row).toBeHidden()

  await page.getByRole('row').filter({ hasText: 'Exhaust Fluid' }).first().click()
  await expect(page.getByText('This information is not editable.')).toBeVisible()
  // A usage that cannot be edited offers no commands at all, neither saving nor deleting.
  await expect(commands).toBeHidden()
})
